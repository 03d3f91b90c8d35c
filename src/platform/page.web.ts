import { hasUnsavedWork } from './unsavedWork';

/**
 * Whether the server has another version of the app than this page, whose own code can't be had there any more. The
 * page is loaded anew then, unless something unsent would be lost with it.
 */
export async function renewPage(): Promise<boolean> {
  const answer = await fetch(location.pathname, { cache: 'no-store' }).catch(() => undefined);
  if (!answer?.ok) return false;
  const page = await answer.text();
  const scripts = [...document.body.querySelectorAll('script[src]')];
  if (scripts.every((script) => page.includes(script.getAttribute('src') ?? ''))) return false;
  if (!hasUnsavedWork()) location.reload();
  return true;
}

/** Browsers keep files and open cameras only for pages that came over a safe connection, or from the same machine. */
export const isSafePage: boolean = globalThis.isSecureContext !== false;
