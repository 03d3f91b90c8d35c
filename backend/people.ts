/*
 * Supplies fixed sample companies and a user, whose companies are given by id and whose
 * permissions are slugs in one text.
 */
import type { Company } from '../src/api/session';
import type { User } from './shop';

/**
 * Each call builds new objects, so changing one result leaves the next untouched.
 */
export const companiesOf = (_edition: number): Company[] => [
  {
    id: 1,
    name: 'Comercial La Sabana',
    ced_juridical: '3-101-456789',
    country_id: 47,
    currency: '₡',
    photo_url: 'comercial-sabana.png',
  },
  {
    id: 2,
    name: 'Comercial La Sabana, Heredia',
    ced_juridical: '3-101-456789',
    country_id: 47,
    currency: '₡',
    photo_url: null,
  },
];

/**
 * Exactly one space has to part two slugs; a second would add an empty one.
 */
const slugs = (text: string) => text.split(' ').map((slug) => ({ slug }));

export const usersOf = (_edition: number): User[] => [
  {
    id: 1,
    name: 'Ana Mora Jiménez',
    email: 'admin@tarvelo.cr',
    password: 'admin123',
    pin: '1234',
    identification: '1-1111-1111',
    phone: '8888-1111',
    photo_url: 'ana-mora.png',
    type_id: 'administrador',
    token: 'admin-token',
    companies: [1],
    permission: slugs('seepossale possalepayment seecash'),
  },
];
