/** Node has no browser storage; every test file starts with an empty one. */
function emptyStorage(): Storage {
  const kept = new Map<string, string>();
  return {
    // Null for a missing key, as in a browser; a stored empty string stays an empty string.
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
    removeItem: (key: string) => void kept.delete(key),
    clear: () => kept.clear(),
    key: (position: number) => [...kept.keys()][position] ?? null,
    get length() {
      return kept.size;
    },
  };
}

globalThis.localStorage = emptyStorage();
globalThis.sessionStorage = emptyStorage();

/** As much of the browser's older request as uploads need. */
class OlderRequest {
  withCredentials = true;
  responseText = '';
  readonly upload: { onprogress?: (event: { loaded: number; total: number }) => void } = {};
  onload?: () => void;
  onerror?: (error: unknown) => void;
  onabort?: () => void;
  private readonly headers: Record<string, string> = {};
  /**
   * Its signal goes to fetch, so abort can end a request under way. An instance serves one
   * request, as an aborted signal stays aborted.
   */
  private readonly end = new AbortController();
  private address = '';

  open(_method: string, address: string): void {
    this.address = address;
  }

  setRequestHeader(name: string, value: string): void {
    this.headers[name] = value;
  }

  abort(): void {
    this.end.abort();
    // Told at once; a fetch still under way then rejects, so onerror follows.
    this.onabort?.();
  }

  async send(body: string): Promise<void> {
    const { address, headers, end, withCredentials } = this;
    const credentials = withCredentials ? 'same-origin' : 'omit';
    // Within one machine all of it has left at once.
    this.upload.onprogress?.({ loaded: body.length, total: body.length });
    try {
      // fetch rejects when no answer comes, not for an error status, so a 500 ends in onload too.
      // The status isn't kept.
      const answer = await fetch(address, { method: 'POST', headers, body, credentials, signal: end.signal });
      this.responseText = await answer.text();
      this.onload?.();
    } catch (error) {
      this.onerror?.(error);
    }
  }
}

// The cast is needed because the class has just a part of the real interface.
globalThis.XMLHttpRequest = OlderRequest as unknown as typeof XMLHttpRequest;
