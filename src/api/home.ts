/*
 * Loads the figures of a dashboard for one company, user and period in a single call, and
 * registers a notification token for a client's app. Both calls pair their arguments with the
 * listed field names by position, so tuple and list must change together.
 */
import { request } from './request';

/**
 * Convert before adding: when both amounts arrive as texts, `+` joins them, and "10" + "5" gives
 * "105".
 */
type Value = number | string;

export interface NamedTotal {
  name: string;
  total: Value;
}

export interface PopularItem extends NamedTotal {
  photo_url?: string | null;
}

export interface TenderTotals {
  cash: Value;
  card: Value;
  check: Value;
  transaction: Value;
}

export interface DashboardFigures {
  reservations: Value;
  active_clients: Value;
  orders: Value;
  credit_sales: Value;
  total_cash_sales: TenderTotals;
  total_credit_sales: TenderTotals & { pending: Value };
  popular_products: PopularItem[];
  popular_services: PopularItem[];
  best_sellers: NamedTotal[];
  sold_categories: NamedTotal[];
  sold_products: NamedTotal[];
}

export const getCharts = request<
  DashboardFigures,
  [company_id: number, company_type: number, start_date: string, end_date: string, user_id: number]
>('home/getCharts', ['company_id', 'company_type', 'start_date', 'end_date', 'user_id'], { slow: true });

export const addFirebaseNotificationToken = request<
  unknown,
  [platform_id: number, app_id: number, client_id: number, token_notification: string]
>('api/notification/add_notification_push', ['platform_id', 'app_id', 'client_id', 'token_notification'], {
  base: 'api_image',
});
