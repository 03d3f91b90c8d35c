import type { PageProps } from './ReceptionFrame';

export const RepairStep = (_props: PageProps) => null;
