/*
 * Holds a few sample suppliers, from one with phones, bank account and agents to others that have
 * little more than a name and a legal number. A small builder supplies the defaults, so an entry
 * states only what sets it apart.
 */
import type { Provider } from '../../src/api/provider';

/**
 * The extra fields are spread last, so they win over the defaults, even with null for the photo.
 * The result type leaves out the id, which has to be given elsewhere.
 */
const provider = (company_name: string, ced_juridical: string, more: Partial<Provider> = {}): Omit<Provider, 'id'> => ({
  photo_url: `${company_name.replaceAll(' ', '-')}.png`,
  company_name,
  ced_juridical,
  social_reazon: company_name,
  is_credit: 1,
  address: null,
  observation: null,
  phone_list: [],
  account_list: [],
  email_list: [],
  agent_list: [],
  ...more,
});

/**
 * The first legal number is also that of the first firm among the taxpayers in the people seed.
 */
export const PROVIDERS = [
  provider('Distribuidora El Roble S.A.', '3101210345', {
    address: 'San José, Uruca, 300 metros al norte del puente',
    observation: 'Entrega los martes y viernes',
    phone_list: [
      { number: '2290-4455', ext: '102' },
      { number: '8812-7733', ext: '' },
    ],
    account_list: [{ banking_entity: 'Banco del Valle', account_number: 'CR05 0152 0200 1026 2840 66' }],
    email_list: [{ email: 'pedidos@elroble.cr' }],
    agent_list: [
      { photo_url: 'Carlos-Ureña.png', name: 'Carlos Ureña', email: 'carlos@elroble.cr', phone: '8812-7733' },
      { photo_url: null, name: 'Marta Solís', email: null, phone: '8390-1122' },
    ],
  }),
  provider('Lácteos La Pradera S.A.', '3101334455', { phone_list: [{ number: '2460-1100', ext: '' }] }),
  provider('Importadora Centroamericana S.A.', '3101887766', { photo_url: null, is_credit: 0 }),
  provider('Empaques del Norte S.R.L.', '3102556677', { phone_list: [{ number: '2401-8080', ext: '12' }] }),
];
