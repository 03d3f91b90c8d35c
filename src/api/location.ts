import { request } from './request';

/** A country, province, canton or district. */
export interface Place {
  id: number;
  name: string;
}

export const getCountries = request<Place[]>('customer/getCountries');
export const getProvinces = request<Place[], [country_id: number]>('customer/getProvinces', ['country_id']);
export const getCantons = request<Place[], [province_id: number]>('customer/getCantons', ['province_id']);
export const getDistricts = request<Place[], [canton_id: number]>('customer/getDistricts', ['canton_id']);
