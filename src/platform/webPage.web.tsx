import { createElement } from 'react';
import type { WebPageProps } from './webPage';

/** A page of the company's own back end, which can neither read nor leave the app around it. */
export const WebPage = ({ address, onLoaded }: WebPageProps) =>
  createElement('iframe', {
    src: address,
    title: 'Reporte',
    sandbox: 'allow-scripts allow-downloads',
    // The app is isolated for its database; a page of another host may only stand in it without any cookies.
    credentialless: '',
    onLoad: onLoaded,
    style: { position: 'absolute', inset: 0, width: '100%', height: '100%', border: 0, background: 'white' },
  });
