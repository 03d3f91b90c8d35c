import { UploadPaths } from '../../api/paths';
import type { ProviderAgent } from '../../api/provider';
import { Form } from '../../core/Form';
import { pictureAddress } from '../../core/installation';
import { Photo } from '../../core/Photo';
import { toast } from '../../platform/dialogs';

/** An agent as the form sends it. */
export interface AgentRow {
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

export const agentRows = (agents: readonly ProviderAgent[]): AgentRow[] =>
  agents.map(({ photo_url, old_photo, name, email, phone }, index) => ({
    index,
    image: photo_url ? { uri: pictureAddress(UploadPaths.CUSTOMER_URL, photo_url) } : '',
    photo_url: '',
    old_photo: old_photo || photo_url || '',
    name,
    email,
    phone,
  }));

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
      index: this.position === null ? 0 : this.position + 1,
      image: picked ? { uri: picked.uri } : (this.agent?.image ?? ''),
      ...(quoted && { photo_url: quoted }),
      old_photo,
      ...this.form.values,
    };
  }
}
