/*
 * Describes brands and their models as a two-level kind that Groups can load, save and delete. A
 * load gives a plain list, while a save or a delete gives a state together with a list. Groups
 * judges the state and, when it is done, shows that list in place of its rows, so a successful
 * change needs no load after it.
 */
import { asList, asRecord, isDone } from '../api/answers';
import { addBrand, addModel, type Brand, type BrandsAnswer, deleteBrand, deleteModel, getBrands } from '../api/brand';
import type { Kind } from './groups/Groups';

/**
 * After a refusal the list is empty, but Groups looks at the state first and then leaves its own
 * rows alone.
 */
function listOf(answer: BrandsAnswer) {
  const { state, brands } = asRecord<BrandsAnswer>(answer, 'state');
  return { state, list: isDone(state) ? asList<Brand>(brands) : [] };
}

export const brands: Kind<Brand> = {
  title: 'Marcas',
  words: {
    group: {
      placeholder: 'Nombre de la marca',
      add: 'Agregar',
      edit: 'Editar marca',
      remove: 'Eliminar marca',
      saving: 'Guardando marca',
      saved: '¡Marca guardada correctamente!',
      notSaved: '¡Error al guardar la marca!',
      removing: 'Eliminando marca',
      removed: '¡Marca eliminada correctamente!',
      notRemoved: '¡Error al eliminar la marca!',
      sure: '¿Está seguro de eliminar esta marca?',
      warning: 'Al eliminar esta marca también se eliminarán sus modelos',
      oneAtATime: '¡No puede agregar mas marcas!',
      pending: 'Debes de guardar o cancelar la marca agregada',
    },
    member: {
      placeholder: 'Nombre del modelo',
      add: 'Agregar modelo',
      edit: 'Editar modelo',
      remove: 'Eliminar modelo',
      saving: 'Guardando modelo',
      saved: '¡Modelo guardado correctamente!',
      notSaved: '¡Error al guardar el modelo!',
      removing: 'Eliminando modelo',
      removed: '¡Modelo eliminado correctamente!',
      notRemoved: '¡Error al eliminar el modelo!',
      sure: '¿Está seguro de eliminar este modelo?',
      oneAtATime: '¡No puede agregar mas modelos!',
      pending: 'Aun no ha guardado el modelo agregado en',
    },
  },
  empty: 'No hay marcas registradas',
  emptyGroup: '¡No hay modelos agregados!',
  pictures: false,
  refresh: { refresh_brand: 1 },
  // Groups and its screen map over the result unchecked, so a brand without models must give an
  // empty array.
  membersOf: ({ models }) => models ?? [],
  load: async (company_id, search) => asList<Brand>(await getBrands(company_id, search)),
  // A null parent means a brand; for a model it is the id of its brand. Edited rows come this way
  // too.
  save: async (entry, company_id, parent) =>
    listOf(await (parent === null ? addBrand(entry, company_id) : addModel(entry, company_id, parent))),
  remove: async (level, { id }, company_id) =>
    listOf(await (level === 'group' ? deleteBrand : deleteModel)(id, company_id)),
};
