import type { PageProps } from './ReceptionFrame';

export const SignatureStep = (_props: PageProps) => null;
