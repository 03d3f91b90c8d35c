interface Upload extends RequestInit {
  headers: Record<string, string>;
}

/**
 * As `fetch`, for a long text: it tells each time that more of it has left. `fetch` is silent until the answer comes,
 * and a poor connection can't be told from a dead one.
 */
export const upload = (
  url: string,
  { method = 'POST', headers, body, signal, credentials }: Upload,
  left: (bytes: number, all: number) => void,
) =>
  new Promise<Response>((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open(method, url);
    if (credentials === 'omit') request.withCredentials = false;
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = ({ loaded, total }) => left(loaded, total);
    request.onload = () => resolve(new Response(request.responseText));
    request.onerror = reject;
    request.onabort = reject;
    signal?.addEventListener('abort', () => request.abort());
    request.send(body as string);
  });
