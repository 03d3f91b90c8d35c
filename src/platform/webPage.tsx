import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';

export interface WebPageProps {
  address: string;
  onLoaded: () => void;
  onFailed: () => void;
}

/** Up to the path: what the page may lead to. Other addresses open in the device's own browser. */
const hostOf = (address: string): string => /^[a-z]+:\/\/[^/?#]+/i.exec(address)?.[0] ?? address;

/** A page of the company's own back end, which sees nothing of the device. */
export const WebPage = ({ address, onLoaded, onFailed }: WebPageProps) => (
  <WebView
    source={{ uri: address }}
    originWhitelist={[hostOf(address)]}
    allowFileAccess={false}
    // Its address holds the sign-in: no copy of it stays on the device.
    incognito
    setSupportMultipleWindows={false}
    onLoad={onLoaded}
    onError={onFailed}
    // What failed is told by the screen, in the app's own language.
    renderError={() => <></>}
    style={StyleSheet.absoluteFill}
  />
);
