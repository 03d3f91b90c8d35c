/*
 * Lets one level of an address be chosen, with the options loaded for the place chosen one level
 * above. The outer component renders nothing without a level and keys the inner one by it, so
 * moving from province to canton mounts a fresh picker with its own Load.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { asList, whole } from '../api/answers';
import { getCanton, getCountry, getDistrict, getProvince } from '../api/customer';
import type { Choice } from '../api/reference';
import { Load } from '../core/Load';
import { SearchPicker } from '../ui/SearchPicker';

export type Level = 'country' | 'province' | 'canton' | 'district';

/** What has been chosen of an address so far. */
export type Places = Record<Level, Choice | null>;

const LEVELS: Record<Level, { title: string; load: (places: Places) => Promise<Choice[]> }> = {
  country: { title: 'Paises', load: getCountry },
  province: { title: 'Provincias', load: ({ country }) => getProvince(idOf(country)) },
  canton: { title: 'Cantones', load: ({ province }) => getCanton(idOf(province)) },
  district: { title: 'Distritos', load: ({ canton }) => getDistrict(idOf(canton)) },
};

/**
 * Zero stands for a level above that is still empty: without a province, cantons are asked for
 * with id 0; with a province of id 3, with 3.
 */
const idOf = (place: Choice | null): number => place?.id ?? 0;

interface Props {
  /** Null while nothing is being chosen. */
  level: Level | null;
  places: Places;
  onSelect: (level: Level, place: Choice) => void;
  onClose: () => void;
}

/** Chooses one step of an address, each within the one above. Put it last in the screen. */
export const LocationPicker = ({ level, ...props }: Props) =>
  level && <OpenPicker key={level} level={level} {...props} />;

const OpenPicker = observer(function OpenPicker({ level, places, onSelect, onClose }: Props & { level: Level }) {
  const { title, load } = LEVELS[level];
  // Keeps the places of the first render, so a retry asks for the same list again.
  const [list] = useState(() => new Load(async () => asList<Choice>(await load(places))));
  useEffect(() => void list.start(), [list]);
  return (
    <SearchPicker
      visible
      title={title}
      items={list.value}
      failed={list.failed}
      onRetry={() => void list.start()}
      isSelected={({ id }) => whole(id) === whole(places[level]?.id)}
      onSelect={(place) => onSelect(level, place)}
      onClose={onClose}
    />
  );
});
