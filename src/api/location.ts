/*
 * Fetches the cantons of a province and the districts of a canton as lists of choices.
 */
import type { Choice } from './reference';
import { request } from './request';
import { RouteNames } from './routes';

export const getCantons = request<Choice[], [province_id: number]>(RouteNames.GET_CANTONS, ['province_id']);
export const getDistricts = request<Choice[], [canton_id: number]>(RouteNames.GET_DISTRICT, ['canton_id']);
