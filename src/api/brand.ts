/*
 * Reads and changes a company's brands and the models under them. Adding or deleting either is
 * typed to answer with a `state` and the brands with their models, so a caller can show the new
 * list without asking for it again.
 */
import { request } from './request';

export interface BrandModel {
  id: number;
  name: string;
}

export interface Brand extends BrandModel {
  models: BrandModel[];
}

export interface BrandsAnswer {
  state: unknown;
  brands: Brand[];
}

const saveBrand = request<BrandsAnswer, [id: number, name: string, company_id: number]>('brand/addBrand', [
  'id',
  'name',
  'company_id',
]);
const saveModel = request<BrandsAnswer, [id: number, name: string, company_id: number, brand_id: number]>(
  'brand/addModel',
  ['id', 'name', 'company_id', 'brand_id'],
);

export const getBrands = request<Brand[], [company_id: number, search: string]>('brand/getBrands', [
  'company_id',
  'search',
]);
export const addBrand = ({ id, name }: BrandModel, company_id: number) => saveBrand(id, name, company_id);
/**
 * The last two arguments are both plain numbers, so swapping them still compiles: the company
 * comes first here, while `deleteBrand` takes the brand first.
 */
export const addModel = ({ id, name }: BrandModel, company_id: number, brand_id: number) =>
  saveModel(id, name, company_id, brand_id);
export const deleteBrand = request<BrandsAnswer, [brand_id: number, company_id: number]>('brand/deleteBrand', [
  'brand_id',
  'company_id',
]);
export const deleteModel = request<BrandsAnswer, [model_id: number, company_id: number]>('brand/deleteModel', [
  'model_id',
  'company_id',
]);
