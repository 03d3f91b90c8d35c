import type { PageProps } from './ReceptionFrame';

export const DetailsStep = (_props: PageProps) => null;
