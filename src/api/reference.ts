/*
 * Asks the back end for lists to choose from, with no parameters.
 */
import { request } from './request';

export interface IdentificationType {
  id: number;
  code: string;
  name: string;
}

export interface Choice {
  id: number;
  name: string;
}

export const getIdentificationType = request<IdentificationType[]>('data/getIdentificationType');
export const getCompanyType = request<Choice[]>('data/getCompanyType');
/**
 * A refund sends positions in these lists, not ids, so keep their order.
 */
export const getRefundSale = request<{ reason_list: Choice[]; refund_type: Choice[] }>('data/getRefundSale');
