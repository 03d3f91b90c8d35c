/*
 * Fixes the offer of `ItemPicker` to `services` and passes `selectService` on as its `onSelect`;
 * loading, code checks and picking happen there.
 */
import type { ComponentProps } from 'react';
import type { Product } from '../../api/pos';
import { ItemPicker } from './ItemPicker';
import { services } from './offers';

interface Props extends Omit<ComponentProps<typeof ItemPicker>, 'offer' | 'onSelect'> {
  selectService: (service: Product) => void;
}

/** Picks one of a company's services. */
export const ServicePicker = ({ selectService, ...props }: Props) => (
  <ItemPicker {...props} offer={services} onSelect={selectService} />
);
