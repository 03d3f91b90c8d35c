/*
 * Lays out one booked service with its picture, name and note, keeping no state of its own. For a
 * company in Costa Rica the note opens with a line for the CABYS code, where a blank code gives
 * way to a coloured "No definido". The country goes through `Number` first, so an id that comes as
 * text matches too.
 */
import { Text } from 'react-native';
import type { ServiceLine } from '../../api/reservation';
import type { Company } from '../../api/session';
import { COSTA_RICA } from '../../core/config';
import { textOf } from '../../core/shown';
import { Picture } from '../../ui/Picture';
import { Ink } from '../../ui/palette';
import { ChosenRow } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { pictureOf } from '../views/itemView';

interface Props {
  line: ServiceLine;
  /** Costa Rica's show their CABYS code. */
  company: Pick<Company, 'country_id'>;
  /**
   * Handed to `ChosenRow` as it is, even when left out; taking the service off the booking is up
   * to the caller.
   */
  onRemove?: () => void;
  /** Its quantity, price and what else there is to say. */
  note: string;
}

/** A booked service. */
export const ServiceRow = ({ line, company, onRemove, note }: Props) => (
  <ChosenRow
    name={line.name?.trim() ?? ''}
    before={<Picture {...pictureOf(line)} size={52} style={CommonStyles.imageContainer} />}
    onRemove={onRemove}
    note={
      <>
        {Number(company.country_id) === COSTA_RICA && (
          <Text>
            Cabys: {textOf(line.cabys_code).trim() || <Text style={{ color: Ink.stop }}>No definido</Text>}
            {'\n'}
          </Text>
        )}
        {note}
      </>
    }
  />
);
