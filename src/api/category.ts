/*
 * Lists, saves and deletes a company's categories and their sub-categories. Both saves build their
 * body through `fields`, which decides whether the picture travels, and every change is typed to
 * answer with the categories.
 */
import type { Category } from './pos';
import { request, send } from './request';

export interface CategoriesAnswer {
  state: unknown;
  categories: Category[];
}

/** A category or sub-category under edit. A new picture stands in `photo_url` as base64 text. */
export interface CategoryForm {
  id: number;
  name: string;
  photo_url: string | null;
  /** File name of the current picture. */
  old_photo: string | null;
}

/**
 * Leaves `photo_url` out while it equals `old_photo`, so an unchanged file name is not sent where
 * base64 text is expected. With 'a.png' in both, the body has id, name and old_photo; with null
 * against 'a.png', photo_url travels as null.
 */
const fields = ({ id, name, photo_url, old_photo }: CategoryForm) =>
  photo_url === old_photo ? { id, name, old_photo } : { id, name, photo_url, old_photo };

export const getCategories = request<Category[], [company_id: number, search: string]>('category/getCategories', [
  'company_id',
  'search',
]);
export const addCategory = (category: CategoryForm & { company_id: number }) =>
  send<CategoriesAnswer>('category/addCategory', { ...fields(category), company_id: category.company_id });
export const addSubCategory = (subCategory: CategoryForm, company_id: number, category_id: number) =>
  send<CategoriesAnswer>('category/addSubCategory', { ...fields(subCategory), company_id, category_id });
export const deleteCategory = request<
  CategoriesAnswer,
  [category_id: number, photo_url: string | null, company_id: number]
>('category/deleteCategory', ['category_id', 'photo_url', 'company_id']);
export const deleteSubCategory = request<
  CategoriesAnswer,
  [sub_category_id: number, photo_url: string | null, company_id: number]
>('category/deleteSubCategory', ['sub_category_id', 'photo_url', 'company_id']);
