/*
 * Replaces the native modules under the app with versions in memory or on Node, before a test
 * loads the app. Since doMock affects only later requires, and fetch takes its native classes from
 * the registry, the order of these statements matters. Requests leave through Node's http and
 * really reach a server. The file system and the document picker share one map of contents, while
 * what is printed lands in a global array that a test can read.
 */
import { EventEmitter } from 'node:events';
import { request } from 'node:http';
import { jest } from '@jest/globals';
import type * as React from 'react';
import type * as ReactNative from 'react-native';

/** The native halves that no phone is there for: files, keys, requests and a printer. All else is the phone's own code. */

type Headers = [string, string][];

const { SharedObject, modules } = globalThis.expo;

interface Answer {
  url: string;
  status: number;
  headers: Headers;
  body: Uint8Array<ArrayBuffer>;
}

class NativeResponse extends SharedObject {
  /**
   * Undefined until NativeRequest.start has filled it in, and so are status, url and headers
   * before that.
   */
  answer?: Answer;
  bodyUsed = false;
  redirected = false;
  statusText = '';
  get status() {
    return this.answer?.status;
  }
  get url() {
    return this.answer?.url;
  }
  get _rawHeaders() {
    return this.answer?.headers;
  }
  startStreaming = async () => this.answer?.body;
  cancelStreaming(): void {}
  arrayBuffer = async () => this.answer?.body.buffer;
  text = async () => new TextDecoder().decode(this.answer?.body);
}

class NativeRequest extends SharedObject {
  private running?: ReturnType<typeof request>;

  constructor(private readonly response: NativeResponse) {
    super();
  }

  /**
   * Resolves only once the whole body has arrived: answer is set before resolve, so whoever waits
   * for start can read status and body at once. A connection that fails rejects.
   */
  start(url: string, { method, headers }: { method: string; headers: Headers }, body: Uint8Array | null) {
    return new Promise<void>((resolve, reject) => {
      this.running = request(url, { method, headers: Object.fromEntries(headers) }, async (answer) => {
        const chunks: Buffer[] = [];
        for await (const chunk of answer) chunks.push(chunk);
        const { statusCode: status = 0, headers: received } = answer;
        // Node gives set-cookie as an array; String joins it with commas, so that each name keeps
        // a single pair.
        const own = Object.entries(received).map(([name, value]): [string, string] => [name, String(value)]);
        // Buffer.concat may take its memory from a shared pool. The copy owns a buffer of exactly
        // the body's length, which arrayBuffer needs because it hands out the whole buffer.
        this.response.answer = { url, status, headers: own, body: new Uint8Array(Buffer.concat(chunks)) };
        resolve();
      });
      this.running.on('error', reject);
      this.running.end(body ?? undefined);
    });
  }

  cancel(): void {
    this.running?.destroy();
  }
}

// Must be registered before expo's fetch is required below, which looks for its native module as
// it loads.
Object.assign(modules, { ExpoFetchModule: { NativeRequest, NativeResponse } });
globalThis.FormData = jest.requireActual<{ default: typeof FormData }>(
  'react-native/Libraries/Network/FormData',
).default;
jest
  .requireActual<{ installFormDataPatch: (form: typeof FormData) => void }>('expo/src/winter/FormData')
  .installFormDataPatch(globalThis.FormData);
globalThis.fetch = jest.requireActual<{ fetch: typeof fetch }>('expo/src/winter/fetch').fetch;

jest.doMock('expo-file-system', () => {
  const contents = new Map<string, Uint8Array>();
  class File {
    readonly uri: string;
    constructor(...path: string[]) {
      // new File('cache', 'a') and new File('cache/a') get the same uri and so the same contents:
      // a picked file is found again by its uri alone.
      this.uri = path.join('/');
    }
    get exists() {
      return contents.has(this.uri);
    }
    write(text: string | Uint8Array) {
      contents.set(this.uri, typeof text === 'string' ? new TextEncoder().encode(text) : text);
    }
    textSync = () => new TextDecoder().decode(contents.get(this.uri));
    bytes = async () => contents.get(this.uri);
    /**
     * A source that doesn't exist leaves an empty file at the target.
     */
    moveSync(target: File) {
      target.write(contents.get(this.uri) ?? '');
      this.delete();
    }
    delete() {
      contents.delete(this.uri);
    }
  }
  return { File, Paths: { document: 'document', cache: 'cache' } };
});

jest.doMock('expo-secure-store', () => {
  const keys = new Map<string, string>();
  return {
    getItem: (key: string) => keys.get(key) ?? null,
    setItem: (key: string, value: string) => void keys.set(key, value),
    deleteItemAsync: async (key: string) => void keys.delete(key),
  };
});

/** A printer in the house that is ready, and keeps what it was sent. */
const printed: Uint8Array[] = [];
Object.assign(globalThis, { printed });

class Printer extends EventEmitter {
  constructor() {
    super();
    // A moment later, so that the caller can first add its listeners to the socket it gets.
    setTimeout(() => this.emit('connect'), 1);
  }
  write(bytes: Uint8Array, _encoding?: undefined, done?: () => void) {
    // Exactly three bytes count as a question: one byte comes back and nothing is kept. Thus
    // printed[0] is the first piece of another length, where the test looks for the receipt.
    if (bytes.length === 3) setTimeout(() => this.emit('data', Uint8Array.from([0x12])), 1);
    else printed.push(bytes);
    done?.();
  }
  end = () => void setTimeout(() => this.emit('close'), 1);
  destroy(): void {}
}

jest.doMock('react-native-tcp-socket', () => ({
  __esModule: true,
  default: { createConnection: () => new Printer() },
}));

jest.doMock(
  'react-native-safe-area-context',
  () => jest.requireActual<{ default: object }>('react-native-safe-area-context/jest/mock').default,
);

jest.doMock('expo-splash-screen', () => ({ preventAutoHideAsync: async () => true, hideAsync: async () => undefined }));

jest.requireActual<typeof ReactNative>('react-native').Image.prefetch = async () => true;

jest.doMock('expo-network', () => ({
  addNetworkStateListener: () => ({ remove: () => undefined }),
  getNetworkStateAsync: async () => ({ isInternetReachable: true }),
}));

jest.doMock('expo-notifications', () => ({
  AndroidImportance: {},
  requestPermissionsAsync: async () => ({ granted: false }),
}));

jest.doMock('expo-audio', () => ({
  createAudioPlayer: () => ({ seekTo: async () => undefined, play: () => undefined }),
  setAudioModeAsync: async () => undefined,
}));
jest.doMock('@react-native-community/datetimepicker', () => () => null);

/** Somebody always picks the same file. */
jest.doMock('expo-document-picker', () => ({
  getDocumentAsync: async () => {
    // The mocked module has the map that the app reads too, so the uri returned below leads to
    // these bytes. The size of 6 is the length of 'secret'.
    const { File } = jest.requireMock<{
      File: new (folder: string, name: string) => { write: (text: string) => void };
    }>('expo-file-system');
    const name = 'llave (1) ñ.p12';
    new File('cache', name).write('secret');
    return { canceled: false, assets: [{ uri: `cache/${name}`, name, mimeType: 'application/x-pkcs12', size: 6 }] };
  },
}));

/** Rows are measured by the phone; here the first ones are drawn as they come. */
jest.doMock('@shopify/flash-list', () => {
  const { createElement } = jest.requireActual<typeof React>('react');
  const { FlatList } = jest.requireActual<typeof ReactNative>('react-native');
  return {
    FlashList: (props: ReactNative.FlatListProps<unknown>) =>
      createElement(FlatList, { ...props, initialNumToRender: 20 }),
  };
});
