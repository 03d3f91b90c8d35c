import { reaction } from 'mobx';
import { draftPlace, keptDrafts } from '../core/drafts';
import type { PickedPhoto } from '../platform/photos';
import { FieldReport, type Sent } from './FieldReport';

/** A report that somebody is writing, or that is to be sent. */
interface Draft {
  report: FieldReport;
  /** Somebody wanted to send it, and the back end may not have it. */
  waits: boolean;
}

interface Content<About> {
  about: About;
  note: string;
  photos: PickedPhoto[];
  sent?: Sent;
  /** The camera is open. */
  taking?: boolean;
}

/** From now on the device has what stands in the draft, through any end of the app, until it is empty and waits no more. */
export function keepReport(kind: string, id: string | number, draft: Draft, about: () => object): void {
  const keep = draftPlace(kind, id);
  // Without room on the device it serves until the app ends.
  const save = () => void keep(contentOf(draft, about()), draft.waits).catch(() => undefined);
  reaction(
    () => [draft.report.photos.photos, draft.report.photos.taking, draft.report.sent, draft.waits, about()],
    save,
  );
  reaction(() => draft.report.note, save, { delay: 1000 });
}

function contentOf({ report, waits }: Draft, about: object): Content<object> | undefined {
  const { note, photos, sent, isEmpty } = report;
  if (isEmpty && !photos.taking && !waits) return undefined;
  return { about, note, photos: [...photos.photos], sent, taking: photos.taking };
}

/** What earlier runs of the app have left of whoever is signed in. */
export async function keptReports<Kind extends string, About>(
  ...kinds: Kind[]
): Promise<(Draft & { kind: Kind; id: string; about: About })[]> {
  const drafts = await keptDrafts<Kind, Content<About>>(...kinds);
  const kept: (Draft & { kind: Kind; id: string; about: About })[] = [];
  for (const { kind, id, waits, content } of drafts) {
    const { about, note, photos, sent, taking } = content;
    const report = new FieldReport();
    report.write(note);
    report.sent = sent;
    for (const photo of photos) report.photos.put(photo);
    const draft = { kind, id, waits, report, about };
    if (taking) {
      await report.photos.resume();
      await draftPlace(kind, id)(contentOf(draft, about as object), waits).catch(() => undefined);
    }
    if (waits || !report.isEmpty) kept.push(draft);
  }
  return kept;
}
