import { UploadPaths } from '../../api/paths';
import type { ProviderAgent } from '../../api/provider';
import { Form } from '../../core/Form';
import { pictureAddress } from '../../core/installation';
import { Photo } from '../../core/Photo';
import { isSameText } from '../../core/text';
import { toast } from '../../platform/dialogs';

/** An agent as the form sends it, but for the `key`. */
export interface AgentRow {
  /** The back end gives an agent no id: here it has one, whatever is corrected. */
  key: number;
  /** 0 for a new one, else the place in the list, from 1 on; of an untouched one the place that it was loaded from. */
  index: number;
  image: '' | { uri: string };
  /** A new picture. */
  photo_url?: string;
  old_photo: string;
  name: string;
  email: string | null;
  phone: string | null;
}

let made = 0;

const shares = (one: AgentRow, other: AgentRow, ...fields: ('name' | 'email' | 'phone' | 'old_photo')[]): boolean =>
  fields.some((field) => !!one[field] && isSameText(one[field], other[field]));

/** The agents as they are stored. One who was `known` already keeps his key, by his name or else by a way to reach him. */
export function agentRows(agents: readonly ProviderAgent[], known: readonly AgentRow[] = []): AgentRow[] {
  const rows = agents.map(({ photo_url, old_photo, name, email, phone }, index) => ({
    key: 0,
    index,
    image: photo_url ? { uri: pictureAddress(UploadPaths.CUSTOMER_URL, photo_url) } : ('' as const),
    photo_url: '',
    old_photo: old_photo || photo_url || '',
    name,
    email,
    phone,
  }));
  for (const fields of [['name'], ['email', 'phone', 'old_photo']] as const) {
    for (const row of rows.filter(({ key }) => !key)) {
      const free = known.filter(({ key }) => !rows.some((other) => other.key === key));
      row.key = free.find((other) => shares(row, other, ...fields))?.key ?? 0;
    }
  }
  for (const row of rows) row.key ||= ++made;
  return rows;
}

/** Writes one agent in a dialog of its own; the list hears of it only at the end. */
export class AgentEditor {
  readonly form: Form<{ name: string; email: string; phone: string }>;
  readonly photo: Photo;

  constructor(
    private readonly agent: AgentRow | null,
    /** Place in the list, null for a new one. */
    readonly position: number | null,
  ) {
    const { name = '', email, phone, old_photo, photo_url, image } = agent ?? {};
    this.form = new Form({ name, email: email ?? '', phone: phone ?? '' }, (values) => ({ name: values.name === '' }));
    this.photo = new Photo(old_photo);
    if (photo_url && image) this.photo.take({ uri: image.uri, base64: JSON.parse(photo_url) });
  }

  /** The row to keep, or nothing while it has no name. */
  result(): AgentRow | undefined {
    if (!this.form.passes()) {
      toast.warning('¡Debe de escribir un nombre!', '', 2000);
      return undefined;
    }
    const { picked, quoted, old_photo } = this.photo;
    return {
      key: this.agent?.key ?? ++made,
      index: this.position === null ? 0 : this.position + 1,
      image: picked ? { uri: picked.uri } : (this.agent?.image ?? ''),
      ...(quoted && { photo_url: quoted }),
      old_photo,
      ...this.form.values,
    };
  }
}
