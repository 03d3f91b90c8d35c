import { getCompany } from '../api/company';
import { preferences } from '../platform/preferences';
import { AppConfig } from './config';

const VERSION_FOLDER = '/api/v3';

/** The back end that this build talks to: the one it was built for, or the one that served the page. */
const configuredAddress = (): string | undefined =>
  process.env.EXPO_PUBLIC_API_URL || (globalThis.location && `${globalThis.location.origin}${VERSION_FOLDER}/`);

const withSlash = (address: string): string => (address.endsWith('/') ? address : `${address}/`);

/** Keeps the back end's address with the two that follow from it. They change only together. */
export function storeAddress(address: string): void {
  const api = withSlash(address);
  preferences.set({ api, api_image: api.replace(VERSION_FOLDER, ''), api_ta: api.replace('/v3', '/v1') });
}

/** Before the first request of every start. */
export function installAddresses(): void {
  const address = configuredAddress();
  if (address && address !== preferences.get('api')) storeAddress(address);
  void fetchTenant();
}

/** The tenant's name and logo for the sign-in screens; without a connection the stored ones stay. */
async function fetchTenant(): Promise<void> {
  try {
    const { name, photo_url } = await getCompany(0);
    if (name) preferences.set({ company_name: name, logo: photo_url ?? '' });
  } catch {
    // They are asked for again at the next start.
  }
}

/** The host of an outside service; a build without one of its own asks the back end's host. */
export const serviceAddress = (service: 'GET_UPDATE' | 'TAXPAYER_SERVICE' | 'INSTALLATION_SERVICE'): string =>
  withSlash(AppConfig[service] || (preferences.get<string>('api_image') ?? ''));

/** Where an uploaded picture lies; `folder` is one of the upload folders. Some records hold the whole address. */
export const pictureAddress = (folder: string, file: string): string =>
  /^\w+:/.test(file) ? file : `${preferences.get<string>('api_image') ?? ''}${folder}${file}`;
