import { decimal, whole } from '../../api/answers';
import type { Subscriber, ZoneOfSubscribers } from '../../api/water';
import { getDate, getTime } from '../../core/dates';
import { store } from '../../core/deviceStore';
import type { Statements } from '../../platform/database';
import type { Bound } from '../../platform/engine';

/** What became of a reading at the back end. */
export const Sync = { WAITS: 0, REFUSED: -1, SAVED: 1, EXISTS: 2, ZERO: 3 } as const;

export interface ZoneRow {
  id: number;
  zone_id: number;
  name: string;
  /** Readings that are still to be sent. */
  waiting: number;
}

export interface CustomerRow {
  id: number;
  meter_number: string | null;
  name: string | null;
  identification: string | null;
  address: string | null;
  last_measurement_date: string | null;
  /** Cubic metres. */
  last_mether_cubic: number | null;
  nise: string | null;
}

export interface ReadingRow {
  id: number;
  zone_id: number;
  zone_name: string;
  customer_id: number;
  customer_name: string | null;
  customer_identification: string | null;
  customer_address: string | null;
  last_measurement_date: string | null;
  last_mether_cubic: number | null;
  nise: string | null;
  meter_number: string;
  measure: number;
  date: string;
  observation: string | null;
  is_sync: number;
}

const ID = 'id INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL';

const TABLES = {
  zone: `${ID}, zone_id INTEGER NULL, name VARCHAR(100) NULL`,
  customer: `${ID}, meter_number VARCHAR(45) NULL, name VARCHAR(100) NULL, identification VARCHAR(45) NULL,
    address VARCHAR(500) NULL, last_measurement_date VARCHAR(45) NULL, last_mether_cubic DECIMAL(18,8) NULL,
    nise VARCHAR(45) NULL, zone_id INTEGER NULL`,
  register_measurement: `${ID}, zone_id INTEGER NULL, customer_id INTEGER NULL, meter_number VARCHAR(45) NULL,
    measure DECIMAL(18,8) NULL, date VARCHAR(45) NULL, observation VARCHAR(500) NULL, is_sync INTEGER DEFAULT 0,
    FOREIGN KEY (customer_id) REFERENCES customer (id)`,
  /** Every reading of a round that went out without a clear answer: the back end may hold any of them. */
  unanswered_reading: `zone_id INTEGER, meter_number VARCHAR(45), date VARCHAR(45), measure DECIMAL(18,8),
    observation VARCHAR(500), PRIMARY KEY (zone_id, meter_number, date, measure, observation)`,
};

const INDEXES = {
  customer_meter: 'customer (zone_id, meter_number)',
  customer_name: 'customer (zone_id, name)',
  register_measurement_meter: 'register_measurement (zone_id, meter_number)',
  register_measurement_customer: 'register_measurement (customer_id)',
};

/** All that a new start of the readings begins afresh. */
export const METER_TABLES: ReadonlySet<string> = new Set(Object.keys(TABLES));

export async function createTable(to: Statements = store): Promise<void> {
  for (const [name, columns] of Object.entries(TABLES)) await to.run(`CREATE TABLE IF NOT EXISTS ${name} (${columns})`);
  for (const [name, columns] of Object.entries(INDEXES))
    await to.run(`CREATE INDEX IF NOT EXISTS ${name} ON ${columns}`);
}

/** A house is read once in so many days. A round may begin late or early, and go on over the end of a month. */
const ROUND = 15;
const DAY = 24 * 60 * 60 * 1000;

export const isSameRound = (one: string, other: string): boolean =>
  Math.abs(Date.parse(one.slice(0, 10)) - Date.parse(other.slice(0, 10))) < ROUND * DAY;

/** The same between two columns or values of a statement. */
const sameRound = (one: string, other: string) => `abs(julianday(date(${one})) - julianday(date(${other}))) < ${ROUND}`;

export const getZoneRows = (): Promise<ZoneRow[]> =>
  store.all(
    `SELECT id, zone_id, name,
       (SELECT count(*) FROM register_measurement r WHERE r.zone_id = z.zone_id AND r.is_sync <= 0) AS waiting
     FROM zone z ORDER BY id`,
  );

const CUSTOMER = 'id, meter_number, name, identification, address, last_measurement_date, last_mether_cubic, nise';

export const getCustomerRows = (zone_id: number): Promise<CustomerRow[]> =>
  store.all(`SELECT ${CUSTOMER} FROM customer WHERE zone_id = ? ORDER BY name, id`, [zone_id]);

/** The newest first. */
export const getReadingRows = (zone_id: number): Promise<ReadingRow[]> =>
  store.all(
    `SELECT r.id, z.zone_id, z.name AS zone_name, c.id AS customer_id, c.name AS customer_name,
       c.identification AS customer_identification, c.address AS customer_address, c.last_measurement_date,
       c.last_mether_cubic, c.nise, r.meter_number, r.measure, r.date, r.observation, r.is_sync
     FROM register_measurement r JOIN customer c ON c.id = r.customer_id JOIN zone z ON z.zone_id = r.zone_id
     WHERE r.zone_id = ? ORDER BY r.id DESC`,
    [zone_id],
  );

/** The back end has a reading of that round. */
const TAKEN = `is_sync IN (${Sync.SAVED}, ${Sync.EXISTS})`;

type State = { id: number; is_sync: number } | undefined;

/** Nothing when it was deleted. */
export const getReading = (id: number): Promise<State> =>
  store.first('SELECT id, is_sync FROM register_measurement WHERE id = ?', [id]);

/** This round's reading of a meter. */
export const validateMeasure = (zone_id: number, meter_number: string): Promise<State> =>
  store.first(
    `SELECT id, is_sync FROM register_measurement WHERE zone_id = ? AND meter_number = ? AND ${sameRound('date', '?')}
     ORDER BY id DESC`,
    [zone_id, meter_number, getDate()],
  );

/** False when the meter has been read in this round. One statement does both: the next house waits for it. */
export async function insertMeasure(
  zone_id: number,
  { id, meter_number }: CustomerRow,
  measure: number,
  observation: string,
): Promise<boolean> {
  const { changes } = await store.run(
    `INSERT INTO register_measurement (zone_id, customer_id, meter_number, measure, date, observation)
     SELECT ?1, ?2, ?3, ?4, ?5, ?6
     WHERE NOT EXISTS (
       SELECT 1 FROM register_measurement WHERE zone_id = ?1 AND meter_number = ?3 AND ${sameRound('date', '?5')}
     )`,
    [zone_id, id, meter_number, measure, `${getDate()} ${getTime()}`, observation],
  );
  return changes > 0;
}

/** What was corrected is to be sent, whatever was answered before. Without a new observation the stored one stays. */
export const updateMeasure = (id: number, measure: number, observation: string | null) =>
  store.run(
    'UPDATE register_measurement SET measure = ?, observation = coalesce(?, observation), is_sync = 0 WHERE id = ?',
    [measure, observation, id],
  );

export const deleteMeasureData = (id: number) => store.run('DELETE FROM register_measurement WHERE id = ?', [id]);

const UNANSWERED = `FROM unanswered_reading WHERE zone_id = ?1 AND meter_number = ?2 AND ${sameRound('date', '?3')}`;

/**
 * Before a reading goes out: its answer may never arrive. True when it goes out so for the first time. One that was
 * refused because it had arrived otherwise can't be what is there.
 */
export async function noteSending(reading: ReadingRow): Promise<boolean> {
  const { zone_id, meter_number, date, measure, observation, is_sync } = reading;
  const { changes } = await store.run(
    `INSERT INTO unanswered_reading (zone_id, meter_number, date, measure, observation)
     SELECT ?1, ?2, ?3, ?4, ?5
     WHERE NOT EXISTS (SELECT 1 ${UNANSWERED} AND (?6 = ${Sync.REFUSED} OR measure = ?4 AND observation = ?5))`,
    [zone_id, meter_number, date, measure, observation ?? '', is_sync],
  );
  return changes > 0;
}

/** A house's reading of another round in the same month: some back ends take one a month. */
const SAME_MONTH = `SELECT 1 FROM (
    SELECT date FROM register_measurement WHERE customer_id = ?1 AND ${TAKEN}
    UNION ALL SELECT last_measurement_date FROM customer WHERE id = ?1
  ) WHERE substr(date, 1, 7) = substr(?2, 1, 7) AND NOT ${sameRound('date', '?2')}`;

/**
 * Writes down what the back end has answered, and tells it. There may be a reading already because this one has
 * arrived unheard as it was before, or because of the one of the same month: then this one has not been saved. It stays
 * refused until it is corrected, or a download shows it.
 */
export const updateSync = (reading: ReadingRow, answered: number, isFirst: boolean): Promise<number> =>
  store.transaction(async (to) => {
    const { id, customer_id, zone_id, meter_number, date, measure, observation } = reading;
    const round = [zone_id, meter_number, date];
    const own = [...round, measure, observation ?? ''];
    const other =
      reading.is_sync === Sync.REFUSED ||
      (await to.first(`SELECT 1 ${UNANSWERED} AND NOT (measure = ?4 AND observation = ?5)`, own)) ||
      (await to.first(SAME_MONTH, [customer_id, date]));
    const is_sync = answered === Sync.EXISTS && other ? Sync.REFUSED : answered;
    // Surely it isn't this one that was there: whoever types the other one again has it saved.
    if (is_sync === Sync.REFUSED && isFirst)
      await to.run(`DELETE ${UNANSWERED} AND measure = ?4 AND observation = ?5`, own);
    if (is_sync === Sync.SAVED || is_sync === Sync.EXISTS) await to.run(`DELETE ${UNANSWERED}`, round);
    await to.run('UPDATE register_measurement SET is_sync = ? WHERE id = ? AND measure = ?', [is_sync, id, measure]);
    return is_sync;
  });

const text = (value: unknown): Bound => (value === null || value === undefined ? null : String(value));

/** Many rows travel as one text: a statement for each takes many times as long. */
async function insertAll(to: Statements, table: string, columns: string[], rows: Bound[][]): Promise<void> {
  const cells = columns.map((_column, position) => `json_extract(value, '$[${position}]')`);
  await to.run(`INSERT INTO ${table} (${columns.join(', ')}) SELECT ${cells.join(', ')} FROM json_each(?)`, [
    JSON.stringify(rows),
  ]);
}

const COLUMNS = [...CUSTOMER.split(', ').slice(1), 'zone_id'];

function cellsOf(subscriber: Subscriber, zone_id: number): Bound[] {
  const { meter_number, name, identification, address, created_at, mether_cubic_actuality, nise } = subscriber;
  const last = decimal(mether_cubic_actuality);
  return [
    ...[meter_number, name, identification, address, created_at].map(text),
    Number.isFinite(last) ? last : null,
    text(nise),
    zone_id,
  ];
}

const sameMeter = (one: string, other: string) =>
  `${one}.zone_id = ${other}.zone_id AND ${one}.meter_number = ${other}.meter_number`;

/** Ties this round's readings, and those that the back end doesn't have, to the new subscribers; drops the others. */
async function followReadings(to: Statements): Promise<void> {
  // The office may have put a house into another zone: what was refused in the old one is to be sent again.
  const moved = `zone_id = c.zone_id
    FROM old_customer o JOIN customer c ON c.meter_number = o.meter_number AND c.nise = o.nise
    WHERE ${sameMeter('o', 'r')} AND NOT EXISTS (SELECT 1 FROM customer s WHERE ${sameMeter('s', 'r')})`;
  await to.run(`UPDATE unanswered_reading AS r SET ${moved}`);
  await to.run(`UPDATE register_measurement AS r SET is_sync = max(is_sync, ${Sync.WAITS}), ${moved}`);
  // Their answer may have been lost: what the back end shows as the reading of that round has arrived.
  await to.run(
    `UPDATE register_measurement AS r SET is_sync = ${Sync.SAVED}, observation = s.observation
     FROM unanswered_reading s JOIN customer c ON ${sameMeter('c', 's')} AND c.last_mether_cubic = s.measure
     WHERE ${sameMeter('s', 'r')} AND s.measure = r.measure
       AND ${sameRound('s.date', 'r.date')} AND ${sameRound('s.date', 'c.last_measurement_date')}`,
  );
  // A subscriber who stays only because of an older reading has been read since.
  await to.run(
    `UPDATE old_customer SET last_measurement_date = r.date, last_mether_cubic = r.measure
     FROM register_measurement r WHERE r.customer_id = old_customer.id AND r.is_sync = ${Sync.SAVED}`,
  );
  // Whoever was read in this round isn't to be read again, as long as the back end says so too; its value counts.
  const read = `${sameMeter('c', 'r')} AND ${sameRound('c.last_measurement_date', '?1')}`;
  await to.run(
    `DELETE FROM register_measurement AS r WHERE (${TAKEN} OR is_sync = ${Sync.ZERO}) AND NOT ${sameRound('date', '?1')}
       OR ${TAKEN} AND NOT EXISTS (SELECT 1 FROM customer c WHERE ${read})`,
    [getDate()],
  );
  await to.run(
    `UPDATE register_measurement AS r SET measure = coalesce(c.last_mether_cubic, r.measure)
     FROM customer c WHERE r.${TAKEN} AND ${read}`,
    [getDate()],
  );

  // Somebody else may have downloaded other zones, or a meter may be gone: its reading must stay in sight.
  await to.run(
    `INSERT INTO zone (zone_id, name)
     SELECT DISTINCT r.zone_id, o.name FROM register_measurement r LEFT JOIN old_zone o ON o.zone_id = r.zone_id
     WHERE NOT EXISTS (SELECT 1 FROM zone z WHERE z.zone_id = r.zone_id)`,
  );
  const [meter, ...rest] = COLUMNS.slice(0, -1);
  await to.run(
    `INSERT INTO customer (${COLUMNS.join(', ')})
     SELECT DISTINCT r.${meter}, ${rest.map((column) => `o.${column}`).join(', ')}, r.zone_id
     FROM register_measurement r LEFT JOIN old_customer o ON o.id = r.customer_id
     WHERE NOT EXISTS (SELECT 1 FROM customer c WHERE ${sameMeter('c', 'r')})`,
  );
  await to.run(
    `UPDATE register_measurement AS r SET customer_id = (
       SELECT c.id FROM customer c WHERE ${sameMeter('c', 'r')} ORDER BY c.id LIMIT 1
     )`,
  );
}

const PORTION = 1000;

/**
 * Puts the zones and subscribers of a download in the place of the former ones: all of it or nothing. Readings that the
 * back end doesn't have stay, with their subscriber and zone, even where those belong to somebody else by now.
 */
export const replaceSubscribers = (zones: readonly ZoneOfSubscribers[], tell: (share: number) => void) =>
  store.transaction(async (to) => {
    await to.run('CREATE TEMP TABLE old_zone AS SELECT * FROM zone');
    await to.run(
      'CREATE TEMP TABLE old_customer AS SELECT * FROM customer WHERE id IN (SELECT customer_id FROM register_measurement)',
    );
    for (const table of ['zone', 'customer']) await to.run(`DROP TABLE ${table}`);
    await createTable(to);

    await insertAll(
      to,
      'zone',
      ['zone_id', 'name'],
      zones.map(({ id, name }) => [whole(id), text(name)]),
    );
    const rows = zones.flatMap(({ id, clients }) => (clients ?? []).map((one) => cellsOf(one, whole(id))));
    for (let from = 0; from < rows.length; from += PORTION) {
      await insertAll(to, 'customer', COLUMNS, rows.slice(from, from + PORTION));
      tell(Math.min(1, (from + PORTION) / rows.length));
    }
    await followReadings(to);
    for (const table of ['old_customer', 'old_zone']) await to.run(`DROP TABLE ${table}`);
  });
