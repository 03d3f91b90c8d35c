import type { Choice } from './reference';
import { request } from './request';

export const getCantons = request<Choice[], [province_id: number]>('customer/getCantons', ['province_id']);
export const getDistricts = request<Choice[], [canton_id: number]>('customer/getDistricts', ['canton_id']);
