import type { PageProps } from './ReceptionFrame';

export const DamageStep = (_props: PageProps) => null;
