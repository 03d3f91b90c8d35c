import { whole } from '../../api/answers';
import { addOfflineClients, type ClientUpload } from '../../api/offline';
import { namesIn } from '../../core/text';
import type { Statements } from '../../platform/database';
import { toast } from '../../platform/dialogs';
import { preferences } from '../../platform/preferences';
import { mayArrive, noteSent, Refused } from '../transfer/Transfer';
import { isOwn, own, rowsOf } from './download';
import { insert, store } from './store';
import type { Row } from './tables';

/** `is_new` of a client made on this device, until the back end's own row takes his place. */
const NEW = 1;
/** The same once the back end has taken him. */
const SENT = 2;

type Person = { identification_type?: unknown; identification?: unknown; name?: unknown };

/** Some write the hyphens and blanks of a number, some don't. Who has none is known by name. */
const numberOf = ({ identification, name }: Person): string =>
  String(identification ?? '').replace(/[\s-]/g, '') || String(name ?? '');

export const identity = (person: Person): string => `${whole(person.identification_type)} ${numberOf(person)}`;

/** The company's client who is the same person: the back end's own row first, the newest of several. */
export const samePerson = (
  from: Statements,
  company_id: number | null,
  person: Person,
): Promise<Row<'client'> | undefined> =>
  from.first(
    `SELECT c.* FROM client c JOIN client_company cc ON cc.client_id = c.id WHERE cc.company_id = ?
     AND c.identification_type = ?
     AND coalesce(nullif(replace(replace(c.identification, '-', ''), ' ', ''), ''), c.name) = ?
     ORDER BY c.is_new, c.id DESC`,
    [company_id, whole(person.identification_type), numberOf(person)],
  );

/** By company: what one knows of a customer, another may not. */
async function knownClients(): Promise<Set<string>> {
  const clients = new Map((await rowsOf('client')).map((client) => [whole(client.id), identity(client)]));
  const links = await rowsOf('client_company');
  return new Set(links.map(({ company_id, client_id }) => `${whole(company_id)} ${clients.get(whole(client_id))}`));
}

const madeHere = async (): Promise<ClientUpload[]> =>
  (
    await store.all<ClientUpload>(
      `SELECT DISTINCT c.id, c.name, c.identification_type, c.identification, c.email, c.created_by, c.created_at,
         c.whatsapp_number, c.agent_id, c.type_id, cc.company_id
       FROM client c JOIN client_company cc ON cc.client_id = c.id WHERE c.is_new = ? ORDER BY c.id, cc.company_id`,
      [NEW],
    )
  ).filter(isOwn);

/** An earlier try may have brought some of them up already. */
async function unknown(clients: readonly ClientUpload[]): Promise<ClientUpload[]> {
  if (clients.length === 0) return [];
  const known = await knownClients();
  return clients.filter((client) => {
    const key = `${client.company_id} ${identity(client)}`;
    const isNew = !known.has(key);
    // Who was typed in twice goes up once.
    known.add(key);
    return isNew;
  });
}

/** When new clients were sent, until it is known what became of them. */
const SENT_AT = 'clients_sent_at';

const REFUSED = '¡Error al sincronizar los clientes!';

/** Whether the back end took them. Only a plain answer says what became of them. */
async function send(clients: ClientUpload[]): Promise<boolean> {
  preferences.set({ [SENT_AT]: noteSent(SENT_AT) });
  const answer = whole(await addOfflineClients(clients));
  if (Number.isNaN(answer)) throw new Refused(REFUSED);
  if (answer === 1) {
    for (const { id } of clients) await store.run('UPDATE client SET is_new = ? WHERE id = ?', [SENT, id]);
  }
  preferences.remove(SENT_AT);
  return answer === 1;
}

/** One whom the back end refuses holds up nobody else: he stays here, and so do his sales. */
export async function uploadClients(): Promise<void> {
  const made = await madeHere();
  const clients = await unknown(made);
  if (clients.length === 0) {
    preferences.remove(SENT_AT);
    return;
  }
  // The earlier try may still be on its way.
  if (clientsAreSent() && mayArrive(SENT_AT, preferences.get<number>(SENT_AT) ?? 0)) {
    throw new Refused('¡Los clientes nuevos están por confirmar!', 'Intente de nuevo en dos minutos');
  }
  if (await send(clients)) return;
  const refused = clients.length === 1 ? clients : [];
  // It may have taken a part of the list.
  for (const client of clients.length === 1 ? [] : await unknown(await madeHere())) {
    if (!(await send([client]))) refused.push(client);
  }
  if (refused.length === 0) return;
  const text = `Corrija o elimine en la lista de clientes: ${namesIn(refused.map(({ name }) => name))}`;
  toast.danger(REFUSED, text, 6000);
}

/** Until it is known what became of the new clients nothing of them may change, or one would be there twice. */
export const clientsAreSent = (): boolean => preferences.get(SENT_AT) !== undefined;

const DOCUMENTS = ['sales', 'proform'] as const;

async function moveDocuments(to: Statements, from_id: number, client_id: number | null): Promise<void> {
  for (const table of DOCUMENTS) {
    await to.run(`UPDATE ${table} SET client_id = ? WHERE client_id = ?`, [client_id, from_id]);
  }
}

/** One whom only this device has. His documents keep the name. */
export const removeClient = (id: number): Promise<void> =>
  store.transaction(async (to) => {
    await moveDocuments(to, id, null);
    await to.run('DELETE FROM client_company WHERE client_id = ?', [id]);
    await to.run('DELETE FROM client WHERE id = ?', [id]);
  });

/** Somebody has to owe a sale on credit. */
export const owes = async (to: Statements, client_id: number): Promise<boolean> =>
  !!(await to.first(
    'SELECT 1 FROM sales WHERE client_id = ? AND payment_type_id = 2 AND is_active = 1 AND is_sync = 0',
    [client_id],
  ));

/** Whoever is named by a document that is still to be sent or billed. */
const NAMED = `SELECT client_id FROM sales WHERE is_active = 1 AND is_sync = 0
  UNION SELECT client_id FROM proform WHERE is_active = 1 AND is_paid = 0`;

/**
 * Documents for clients that were made on the device follow them to their new ids. Who isn't among the back end's
 * clients stays, unless it has taken him: then his documents keep the name, and only what he owes waits for him. So it
 * is with a client whom somebody has deleted there, but who owes is to be registered again.
 */
export async function followClients(to: Statements, replace: () => Promise<void>): Promise<void> {
  const known = `is_new <> 0 OR id IN (${NAMED})`;
  const clients = await to.all<Row<'client'>>(`SELECT * FROM client WHERE ${known}`);
  const links = await to.all<Row<'client_company'>>(
    `SELECT * FROM client_company WHERE client_id IN (SELECT id FROM client WHERE ${known}) ORDER BY company_id ${own()} DESC`,
  );
  const made = clients.filter(({ is_new }) => is_new);
  // Set apart first: a new id may be the one that the device gave to somebody else.
  for (const { id } of made) await moveDocuments(to, id, -id);
  await replace();
  const gone: Row<'client'>[] = [];
  for (const client of clients.filter(({ is_new }) => !is_new)) {
    if (await to.first('SELECT 1 FROM client WHERE id = ?', [client.id])) continue;
    gone.push({ ...client, is_new: SENT });
    await moveDocuments(to, client.id, -client.id);
  }
  for (const client of [...made, ...gone]) {
    const apart = -client.id;
    const link = links.find(({ client_id }) => client_id === client.id);
    const same = link && (await samePerson(to, link.company_id, client));
    if (link && !same && (client.is_new === NEW || (await owes(to, apart)))) {
      const client_id = await insert(to, 'client', gone.includes(client) ? { ...client, is_new: NEW } : client);
      await insert(to, 'client_company', { ...link, client_id });
      await moveDocuments(to, apart, client_id);
    } else await moveDocuments(to, apart, same?.id ?? null);
  }
}

/** The sales that wait until the back end knows who bought, by number. */
export async function waitingForClient(): Promise<Set<number>> {
  const sales = await store.all<{ id: number }>(
    `SELECT s.id FROM sales s LEFT JOIN client c ON c.id = s.client_id
     WHERE s.is_sync = 0 AND (c.is_new <> 0 OR (s.payment_type_id = 2 AND s.client_id IS NULL))`,
  );
  return new Set(sales.map(({ id }) => id));
}
