import type { PageProps } from './ReceptionFrame';

export const PhotosStep = (_props: PageProps) => null;
