import type { PageProps } from './ReceptionFrame';

export const PartsChecklist = (_props: PageProps) => null;
