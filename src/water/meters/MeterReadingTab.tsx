import { EmptyState } from '../../ui/EmptyState';

export const MeterReadingTab = (_props: { company_id: number }) => (
  <EmptyState icon="water-pump" text="Esta pantalla aún no está disponible" />
);
