/** Phones print on paper. */
export const PaperHost = () => null;
