/*
 * Answers which cantons a province has and which districts a canton has, from plain lists of
 * names. No id is stored: each is computed from the parent's id and the place in the list, so a
 * canton's id contains its province and a district's id its canton. The order of the names is
 * therefore part of the data, and moving one changes ids that other seeds write as numbers, such
 * as canton 101 and district 10108 of the customers.
 */
import type { Choice } from '../../src/api/reference';

/** The provinces with their cantons in the official order. */
const CANTONS: Record<string, string> = {
  'San José': `San José, Escazú, Desamparados, Puriscal, Tarrazú, Aserrí, Mora, Goicoechea, Santa Ana, Alajuelita,
   Vázquez de Coronado, Acosta, Tibás, Moravia, Montes de Oca, Turrubares, Dota, Curridabat, Pérez Zeledón,
   León Cortés Castro`,
  Alajuela: `Alajuela, San Ramón, Grecia, San Mateo, Atenas, Naranjo, Palmares, Poás, Orotina, San Carlos, Zarcero,
   Sarchí, Upala, Los Chiles, Guatuso, Río Cuarto`,
  Cartago: 'Cartago, Paraíso, La Unión, Jiménez, Turrialba, Alvarado, Oreamuno, El Guarco',
  Heredia: `Heredia, Barva, Santo Domingo, Santa Bárbara, San Rafael, San Isidro, Belén, Flores, San Pablo,
   Sarapiquí`,
  Guanacaste: `Liberia, Nicoya, Santa Cruz, Bagaces, Carrillo, Cañas, Abangares, Tilarán, Nandayure, La Cruz,
   Hojancha`,
  Puntarenas: `Puntarenas, Esparza, Buenos Aires, Montes de Oro, Osa, Quepos, Golfito, Coto Brus, Parrita,
   Corredores, Garabito, Monteverde, Puerto Jiménez`,
  Limón: 'Limón, Pococí, Siquirres, Talamanca, Matina, Guácimo',
};

/** Where a canton is not listed, its first district bears its name. */
const DISTRICTS: Record<string, string> = {
  'San José': `Carmen, Merced, Hospital, Catedral, Zapote, San Francisco de Dos Ríos, Uruca, Mata Redonda, Pavas,
   Hatillo, San Sebastián`,
  Escazú: 'Escazú, San Antonio, San Rafael',
  'Santa Ana': 'Santa Ana, Salitral, Pozos, Uruca, Piedades, Brasil',
  Heredia: 'Heredia, Mercedes, San Francisco, Ulloa, Varablanca',
  Alajuela: 'Alajuela, San José, Carrizal, San Antonio, Guácima, San Isidro, Sabanilla, San Rafael, Río Segundo',
  Cartago: 'Oriental, Occidental, Carmen, San Nicolás, Aguacaliente, Guadalupe, Corralillo, Tierra Blanca',
};

/**
 * Numbers the names without gaps from the first id: with 101 the third name gets 103.
 */
const listed = (text: string, first: number): Choice[] =>
  text.split(/,\s+/).map((name, position) => ({ id: first + position, name }));

export const COUNTRIES: Choice[] = [
  { id: 47, name: 'Costa Rica' },
  { id: 52, name: 'Panamá' },
  { id: 53, name: 'Nicaragua' },
  { id: 60, name: 'Estados Unidos' },
  { id: 61, name: 'México' },
];

/**
 * Object.keys keeps the order in which these names were written, so San José is 1 and Limón is 7.
 */
export const PROVINCES = Object.keys(CANTONS).map((name, position) => ({ id: position + 1, name }));

/**
 * Two digits are left for the place, so the second canton of province 1 is 102. An unknown
 * province gives an empty list.
 */
export const cantonsOf = (province: number): Choice[] => {
  const name = PROVINCES.find(({ id }) => id === province)?.name;
  return name ? listed(CANTONS[name], province * 100 + 1) : [];
};

/**
 * District 10108 is the eighth of canton 101, Mata Redonda.
 */
export function districtsOf(canton: number): Choice[] {
  // Dividing by 100 recovers the province, 104 giving 1, and the search then confirms that the
  // canton exists there.
  const name = cantonsOf(Math.trunc(canton / 100)).find(({ id }) => id === canton)?.name;
  // Canton 104, Puriscal, has no list of its own, so its name becomes the single district 10401.
  // An unknown canton gives an empty list.
  return name ? listed(DISTRICTS[name] ?? name, canton * 100 + 1) : [];
}
