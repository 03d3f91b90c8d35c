/*
 * Builds readers that fetch packages, sub-services and styles one page at a time, and lets a
 * searched list be read through the same kind of reader.
 */
import { asRecord } from '../../api/answers';
import type { Choice } from '../../api/reference';
import { getService, getServiceItem, getServiceStyle } from '../../api/workshop/packages';
import type { PackageStyle, ServicePackage, SubService } from '../../api/workshop/records';
import { ITEM_PER_PAGE, namedList, type Page } from '../../api/workshop/request';
import { everyPage } from '../../core/everyPage';
import { compareString, strip } from '../../core/text';
import { toast } from '../../platform/dialogs';

/**
 * The ids are bound beforehand, so searchedPage needs no more than a page number, counted from 0,
 * whichever list it reads.
 */
type Pages<Row> = (page: number) => Promise<Row[]>;

/**
 * For packages and sub-services the rows lie under result; the answer for styles goes to namedList
 * as it is.
 */
const rowsOf = <Row extends Choice>(answer: unknown): Row[] =>
  namedList<Row>(asRecord<Page<Row>>(answer, 'result').result);

export const packagesOf =
  (company_id: number, service_type: number): Pages<ServicePackage> =>
  async (page) =>
    rowsOf(await getService(company_id, service_type, page));

export const subServicesOf =
  (company_id: number, service_id: number): Pages<SubService> =>
  async (page) =>
    rowsOf(await getServiceItem(company_id, service_id, page));

export const stylesOf =
  (company_id: number, service_id: number): Pages<PackageStyle> =>
  async (page) =>
    namedList(await getServiceStyle(service_id, company_id, page));

/** The back end can't search these lists: one that is searched is fetched whole, and its names are compared here. */
export async function searchedPage<Row extends Choice>(pages: Pages<Row>, search: string, page: number) {
  if (!search) return pages(page);
  // Page 0 brings the matches of the whole list at once, so a later page must be empty or it would
  // repeat them.
  return page ? [] : (await everyPage(pages, ITEM_PER_PAGE)).filter(({ name }) => compareString(name, strip(search)));
}

export const noMore = (): void => toast.note('¡No hay mas servicios que mostrar!');
