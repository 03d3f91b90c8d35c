import type { ConsultationRecord } from '../../api/medical';
import type { Joining } from '../../core/merged';
import type { OwnChanges } from '../../core/OwnChanges';
import { SIGNS } from './signTable';
import { bodyMass } from './VitalSigns';

export const JOINING: Joining = {
  together: [
    ['systolic', 'diastolic'],
    ['identification_type', 'identification'],
    ['birth_day', 'birth_month', 'birth_year'],
    ['is_selected', 'observation'],
    ['photo_url', 'old_photo', 'new_photo'],
  ],
  amounts: SIGNS.flatMap(({ field, and }) => (and ? [field, and] : [field])),
  keys: {
    medical_history: 'name',
    content: 'name',
    contacts: 'name',
    diagnostics: 'title',
    studies: 'title',
    prescriptions: 'name',
  },
};

const isMeasuredAlike = (one: ConsultationRecord, other: ConsultationRecord) =>
  (['height', 'weight'] as const).every((sign) => one.consultation[sign] === other.consultation[sign]);

/** A patient may be open on two devices: the record as it is `now`, with what was written here laid over it. */
export function joined(
  changes: OwnChanges<ConsultationRecord>,
  mine: ConsultationRecord,
  now: ConsultationRecord,
): ConsultationRecord {
  const record = changes.over(now, mine);
  // One may have taken the weight, and the other the height.
  const measured = [now, mine].find((other) => isMeasuredAlike(record, other));
  const { body_mass = bodyMass(record.consultation) } = measured?.consultation ?? {};
  record.consultation = { ...record.consultation, body_mass };
  // The picture to be replaced is the latest.
  if (record.customer.new_photo) record.customer = { ...record.customer, old_photo: now.customer.photo_url };
  return record;
}
