/*
 * Lists, saves and deletes a company's coupons. Deleting is typed to answer with a `state` and
 * coupons, but saving with `unknown`, so a caller has to check that answer before using it.
 */
import type { Value } from './pos';
import { form, request } from './request';

export interface Coupon {
  id: number;
  company_id: number;
  /** The business partner whose customers bring it. */
  partner_id: number;
  partner_name: string;
  color: string;
  name: string;
  value: Value;
  /** Stands before the value. */
  currency: string;
}

export const getCoupons = request<Coupon[], [company_id: number]>('coupon/getCoupons', ['company_id']);
/**
 * `partner_name` and `currency` come with the list but are not among the fields sent.
 */
export const addCoupon = form<
  { id: number; company_id: number; partner_id: number; color: string; name: string; value: Value },
  unknown
>('coupon/addCoupon')(['id', 'company_id', 'partner_id', 'color', 'name', 'value']);
export const deleteCoupon = request<{ state: unknown; coupons: Coupon[] }, [coupon_id: number, company_id: number]>(
  'coupon/deleteCoupon',
  ['coupon_id', 'company_id'],
);
