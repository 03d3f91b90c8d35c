import { createReadStream, existsSync, readFileSync, statSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { constants, gzip, gzipSync } from 'node:zlib';
import { pictureFile } from './pictures';
import { prorrataPage } from './prorrata';
import type { Shop } from './records';
import type { Body, FormFile } from './route';
import { routes } from './routes';
import { personOf } from './session';
import { createShop, type Size } from './shop';

/** How the next requests to a path misbehave, so that the app can be tried in trouble. */
export interface Trouble {
  /** Beginning of the paths it applies to; empty for all of them. */
  path: string;
  /** Milliseconds before the answer. */
  delay?: number;
  /**
   * "drop" breaks the connection and "lost" does the work first; "error", "html" and "empty" answer wrongly, and "garbled"
   * does the work and then answers with a page of errors.
   */
  answer?: 'drop' | 'lost' | 'error' | 'html' | 'empty' | 'garbled';
  /** How many requests; endless when absent. */
  times?: number;
}

export interface Backend {
  url: string;
  shop: Shop;
  trouble: Trouble[];
  readonly numbersAsTexts: boolean;
  /** Every request that reached a route, oldest first. */
  requests: { path: string; body: unknown }[];
  close: () => Promise<void>;
}

interface Options extends Size {
  edition?: number;
  port?: number;
  /** Who can reach it: this machine alone, unless another address is named. */
  host?: string;
  /** Folder of the built web app, served beside the requests. */
  app?: string;
  /** Numbers and flags are answered as decimal texts: the real back end does so in places. */
  numbersAsTexts?: boolean;
}

/** The companies are in Costa Rica, wherever this machine is: their records bear their own time. */
process.env.TZ = 'America/Costa_Rica';

const API = /^\/api\/v[13]\/(.*)$/;
const PRORRATA = '/ElectronicBilling/downloadProrrataD104Tarvelo';

export async function startBackend({
  edition = 0,
  port = 0,
  host = 'localhost',
  app,
  numbersAsTexts = false,
  ...size
}: Options = {}): Promise<Backend> {
  const backend: Omit<Backend, 'url' | 'close'> = {
    shop: createShop(edition, size),
    trouble: [],
    numbersAsTexts,
    requests: [],
  };
  const server = createServer((request, response) => {
    answer(backend, request, response, edition, app).catch((error: unknown) => {
      console.error(error);
      json(response, { error: 'server_error' }, 500);
    });
  });
  // After the usual five seconds whoever was busy goes on with a connection that is closed by then.
  server.keepAliveTimeout = 10 * 60_000;
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, resolve);
  });
  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  const close = () =>
    new Promise<void>((resolve) => {
      server.close(() => resolve());
      server.closeAllConnections();
    });
  return Object.assign(backend, { url, close });
}

async function answer(
  backend: Omit<Backend, 'url' | 'close'>,
  request: IncomingMessage,
  response: ServerResponse,
  edition: number,
  app?: string,
): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://localhost');
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Access-Control-Allow-Headers', '*');
  if (request.method === 'OPTIONS') return void response.end();
  if (url.pathname.startsWith('/upload/')) {
    const { content, type } = pictureFile(backend.shop, url.pathname);
    response.writeHead(200, { 'Content-Type': type, 'Content-Length': Buffer.byteLength(content) });
    return void response.end(content);
  }
  if (url.pathname === PRORRATA) return send(response, prorrataPage(backend.shop, url.searchParams), 'text/html');
  const path = API.exec(url.pathname)?.[1] ?? outsideService(url);
  if (path === undefined) return serveApp(request, response, url.pathname, edition, app);

  const content = await read(request);
  const type = request.headers['content-type'] ?? '';
  const body = type.startsWith('multipart/') ? await formOf(content, type) : parse(content.toString(), url);
  backend.requests.push({ path, body });
  const trouble = backend.trouble.find((entry) => path.startsWith(entry.path) && entry.times !== 0);
  if (trouble?.times) trouble.times -= 1;
  if (trouble?.delay) await new Promise((resolve) => setTimeout(resolve, trouble.delay));
  if (trouble?.answer === 'drop') return breakOff(response);
  if (trouble?.answer === 'error') return json(response, { error: 'server_error' }, 500);
  if (trouble?.answer === 'html') return pageOfErrors(response);
  if (trouble?.answer === 'empty') return json(response, {});
  backend.shop.address = `http://${request.headers.host}`;
  const asked = backend.numbersAsTexts && !type.startsWith('multipart/') ? withIds(body) : body;
  const result = run(backend.shop, path, asked, url.searchParams.get('token'));
  if (trouble?.answer === 'lost') return breakOff(response);
  if (trouble?.answer === 'garbled') return pageOfErrors(response);
  json(response, backend.numbersAsTexts ? withTexts(result) : result);
}

const withTexts = (result: unknown): unknown =>
  JSON.parse(JSON.stringify(result ?? null), (_key, value) =>
    typeof value === 'number' || typeof value === 'boolean' ? String(Number(value)) : value,
  );

/** Ids and flags come back as they went out. */
const withIds = (body: Body): Body =>
  JSON.parse(JSON.stringify(body), (key, value) =>
    /^id$|_id$|^is_|^apply_/.test(key) && /^\d+$/.test(value) ? Number(value) : value,
  );

const pageOfErrors = (response: ServerResponse): void =>
  send(response, '<html><body>502 Bad Gateway</body></html>', 'text/html', 502);

/** Breaks the connection within the answer: without a first byte of it a browser quietly sends the request again. */
function breakOff(response: ServerResponse): void {
  response.writeHead(200, { 'Content-Length': 100 });
  response.write(' ', () => response.destroy());
}

function run(shop: Shop, path: string, body: Body, token: string | null): unknown {
  const open = routes.open[path];
  const signedIn = routes.signedIn[path];
  const user = token ? personOf(shop, token) : undefined;
  if (open) return open(body, shop, user ?? shop.users[0], token ?? '');
  if (!user) return { error: 'token_invalid' };
  if (signedIn) return signedIn(body, shop, user, token ?? '');
  console.warn(`No answer to "${path}": it is missing in backend/routes.ts`);
  return { error: 'not_found' };
}

/** The version service, the push registration, the taxpayer lookup and the installation orders answer on this host too. */
function outsideService({ pathname }: URL): string | undefined {
  return /^\/(Nubrilo_app\/public\/api\/v2\/version\/|pos_apiMerontel\/public\/api\/|api\/|fe\/ae)/.test(pathname)
    ? pathname.slice(1)
    : undefined;
}

async function read(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

async function fieldOf(name: string, value: string | File): Promise<[string, string | FormFile]> {
  if (typeof value === 'string') return [name, value];
  return [name, { name: value.name, type: value.type, content: new Uint8Array(await value.arrayBuffer()) }];
}

async function formOf(content: Buffer, type: string): Promise<Body> {
  const form = await new Response(new Uint8Array(content), { headers: { 'Content-Type': type } }).formData();
  const fields = [...(form as unknown as Iterable<[string, string | File]>)];
  return Object.fromEntries(await Promise.all(fields.map(([name, value]) => fieldOf(name, value))));
}

function parse(text: string, url: URL): Body {
  if (text === '') return Object.fromEntries(url.searchParams);
  try {
    return JSON.parse(text) as Body;
  } catch {
    return {};
  }
}

const json = (response: ServerResponse, value: unknown, status = 200) =>
  send(response, JSON.stringify(value ?? null), 'application/json', status);

/** Shorter answers travel in one packet as they are. */
const PACKET = 1400;

function send(response: ServerResponse, text: string, type: string, status = 200): void {
  const headers = { 'Content-Type': `${type}; charset=utf-8` };
  if (text.length <= PACKET || !takesGzip(response.req)) {
    response.writeHead(status, headers);
    response.end(text);
    return;
  }
  gzip(text, { level: constants.Z_BEST_SPEED }, (_error, content) => {
    response.writeHead(status, { ...headers, 'Content-Encoding': 'gzip' });
    response.end(content);
  });
}

const takesGzip = ({ headers }: IncomingMessage): boolean => String(headers['accept-encoding']).includes('gzip');

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.ico': 'image/x-icon',
};

const packed = new Map<string, Buffer>();

function serveApp(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  edition: number,
  app?: string,
): void {
  if (!app) {
    json(response, { error: 'not_found' }, 404);
    return;
  }
  const asked = join(app, normalize(decodeURIComponent(path)));
  const file = asked.startsWith(app) && existsSync(asked) && statSync(asked).isFile() ? asked : join(app, 'index.html');
  response.setHeader('Content-Type', TYPES[extname(file)] ?? 'application/octet-stream');
  if (file.endsWith('index.html')) return void response.end(pageOf(file, edition));
  response.setHeader('Cache-Control', 'public, max-age=31536000, immutable');
  if (!/\.(js|ttf|wasm)$/.test(file) || !takesGzip(request)) {
    return void createReadStream(file).pipe(response);
  }
  response.setHeader('Content-Encoding', 'gzip');
  const content = packed.get(file) ?? gzipSync(readFileSync(file));
  packed.set(file, content);
  response.end(content);
}

/** One web build serves every edition: the page says which one it is. */
const pageOf = (file: string, edition: number): string =>
  readFileSync(file, 'utf8').replace('<head>', `<head><script>globalThis.COMPANY_TYPE_ID=${edition}</script>`);
