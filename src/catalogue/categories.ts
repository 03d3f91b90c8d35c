/*
 * Describes categories and their subcategories as a two-level kind that Groups can load, save and
 * delete, with pictures and with permissions for the row menus. A save or a delete comes back as a
 * state and a list, which Groups shows in place of its rows when the state is done.
 */
import { asList, asRecord, isDone } from '../api/answers';
import {
  addCategory,
  addSubCategory,
  type CategoriesAnswer,
  deleteCategory,
  deleteSubCategory,
  getCategories,
} from '../api/category';
import type { Category } from '../api/pos';
import type { Kind } from './groups/Groups';

/**
 * The empty list of a refusal is never shown, because Groups stops at the state.
 */
function listOf(answer: CategoriesAnswer) {
  const { state, categories } = asRecord<CategoriesAnswer>(answer, 'state');
  return { state, list: isDone(state) ? asList<Category>(categories) : [] };
}

/**
 * Spread into both levels, so these sentences say "categoría" for a subcategory too.
 */
const SAME = {
  saving: 'Guardando categoría',
  saved: '¡Categoría guardada correctamente!',
  notSaved: '¡Error al guardar la categoría!',
  removing: 'Eliminando categoría',
};

export const categories: Kind<Category> = {
  title: 'Categorías',
  words: {
    group: {
      ...SAME,
      placeholder: 'Nombre de la categoría',
      add: 'Agregar',
      edit: 'Editar categoría',
      remove: 'Eliminar categoría',
      removed: '¡Categoría eliminada correctamente!',
      notRemoved: '¡Error al eliminar la categoría!',
      sure: '¿Está seguro de eliminar esta categoría?',
      warning: 'Al eliminar esta categoría también se eliminarán sus subcategorías',
      oneAtATime: '¡No puede agregar mas categorías!',
      pending: 'Debes de guardar o cancelar la categoría agregada',
    },
    member: {
      ...SAME,
      placeholder: 'Nombre de la subcategoría',
      add: 'Agregar subcategoría',
      edit: 'Editar subcategoría',
      remove: 'Eliminar subcategoría',
      removed: '¡Subcategoría eliminada correctamente!',
      notRemoved: '¡Error al eliminar la subcategoría!',
      sure: '¿Está seguro de eliminar esta subcategoría?',
      oneAtATime: '¡No puede agregar mas subcategorías!',
      pending: 'Aun no ha guardado la subcategoría agregada en',
    },
  },
  empty: 'No hay categorías registradas',
  emptyGroup: '¡No hay sub categorías agregadas!',
  pictures: true,
  rights: { add: 'addcategory', edit: 'editcategory', remove: 'deletecategory' },
  refresh: { refresh_category: 1 },
  // The screen reads the length of this, so a missing list has to become an empty one.
  membersOf: ({ sub_categories }) => sub_categories ?? [],
  load: async (company_id, search) => asList<Category>(await getCategories(company_id, search)),
  // The company travels inside the entry for a category, but as an argument of its own for a
  // subcategory.
  save: async (entry, company_id, parent) =>
    listOf(await (parent === null ? addCategory({ ...entry, company_id }) : addSubCategory(entry, company_id, parent))),
  // The default turns a missing photo_url into null; a null that is already there passes
  // unchanged.
  remove: async (level, { id, photo_url = null }, company_id) =>
    listOf(await (level === 'group' ? deleteCategory : deleteSubCategory)(id, photo_url, company_id)),
};
