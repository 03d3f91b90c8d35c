import type { ConsultationRecord } from '../../api/medical';
import { draftPlace, keptDrafts } from '../../core/formDrafts';
import { type PickedPhoto, pendingPhoto, pickPhoto } from '../../platform/photos';

/** A record as it came, as it last went out, and as it stands here. */
interface Written {
  before: Partial<ConsultationRecord>;
  sent: Partial<ConsultationRecord>;
  mine: ConsultationRecord;
}

const KIND = 'consultation';
let taking = false;

/**
 * A photo of the patient. A phone may end the app behind its camera: for as long as that is open, and no longer, what
 * was written in the consultation is on the device.
 */
export async function takePatient(consultation: string, written: () => Written): Promise<PickedPhoto | undefined> {
  if (taking) return undefined;
  taking = true;
  const write = draftPlace(KIND, consultation);
  await write(written()).catch(() => undefined);
  const photo = await pickPhoto();
  await write(undefined).catch(() => undefined);
  taking = false;
  return photo;
}

/** What an earlier run of the app has left of a consultation, with the photo that it didn't live to see. */
export async function leftBehindCamera(consultation: string): Promise<(Written & { photo?: PickedPhoto }) | undefined> {
  const drafts = await keptDrafts<Written>(KIND).catch(() => []);
  const own = drafts.find(({ id }) => id === consultation);
  if (!own) return undefined;
  await draftPlace(KIND, consultation)(undefined).catch(() => undefined);
  return { ...own.content, photo: await pendingPhoto().catch(() => undefined) };
}
