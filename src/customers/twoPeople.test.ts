/*
 * Describes three forms to `twoPeople`, which plays two users working on the same record: the
 * customer form, its short version and the provider form. Each entry says how to open and save the
 * form, what either person changes, how to read the stored record and what it must hold when both
 * changes survive. The two mostly write different fields; the provider also has both adding
 * accounts and correcting the same agent. All entries share one test back end.
 */
import { expect } from 'vitest';
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import { deleteCustomer, getCustomers } from '../api/customer';
import { deleteProvider, getProviderPage } from '../api/provider';
import { storedCompanies } from '../core/session';
import { withRecord } from '../sale/customerRecord';
import { AddCustomer } from './AddCustomer';
import { AddProvider } from './providers/AddProvider';
import { QuickCustomer } from './QuickCustomer';

const bench = testBackend();

/**
 * Asks the back end on every call, so it can serve both to open a form and to see the result after
 * saving.
 */
const customer = async () => (await getCustomers('', 1, 0))[0];
const provider = async () => (await getProviderPage('', 1, 0))[0];
const removeCustomer = async () => {
  const { id } = await customer();
  await deleteCustomer(id, null, '', 1, 0);
};

/**
 * Takes the same three steps as the dialog. With a null position the field has to be `name`, since
 * an agent without one is not kept.
 */
function writeAgent(screen: AddProvider, position: number | null, field: 'name' | 'phone', text: string): void {
  screen.editAgent(position);
  screen.editor?.form.set(field, text);
  screen.keepAgent();
}

twoPeople(
  bench,
  {
    customer: form({
      async open() {
        const screen = new AddCustomer(await customer());
        // The lists are awaited before the screen is handed over, so the changes start from a
        // loaded form.
        await screen.lists.start();
        return screen;
      },
      save: (screen) => screen.saveCustomer(),
      mine({ form }) {
        form.set('phone', '8888-1111');
        form.set('name', 'Ana Mora');
        form.set('identification', '109990111');
      },
      theirs({ form }) {
        form.set('is_exempt', 0);
        form.set('address', 'Frente al parque');
      },
      stored: customer,
      both: { name: 'Ana Mora', phone: '8888-1111', is_exempt: 0, address: 'Frente al parque' },
      remove: removeCustomer,
    }),
    'customer in the short form': form({
      async open() {
        // The callback does nothing, because the result is read from the back end instead.
        const screen = new QuickCustomer(storedCompanies()[0], () => undefined);
        await screen.correct(withRecord(await customer()));
        return screen;
      },
      save: (screen) => screen.saveCustomer(),
      mine({ form }) {
        form.set('phone', '8888-2222');
        form.set('name', 'Ana Mora');
        form.set('identification', '109990111');
      },
      theirs: ({ form }) => form.set('email', 'nuevo@correo.cr'),
      stored: customer,
      both: { name: 'Ana Mora', identification: '109990111', phone: '8888-2222', email: 'nuevo@correo.cr' },
      remove: removeCustomer,
    }),
    provider: form({
      // With a single company `save` sends at once; with more it would stop to let the user
      // choose.
      open: async () => new AddProvider(await provider(), storedCompanies().slice(0, 1)),
      save: (screen) => screen.save(),
      mine: (screen) => {
        // A new row goes in at the front, so position 0 below is the one just added and no
        // existing account is overwritten.
        screen.addRow('accounts');
        screen.setRow('accounts', 0, { banking_entity: 'Banco Azul', account_number: 'CR01' });
        // Both people correct the agent at position 0, here the phone and in `theirs` the name.
        // The expected result is one agent with both changes, not two agents.
        writeAgent(screen, 0, 'phone', '8888-3333');
        writeAgent(screen, null, 'name', 'Rosa Vega ');
      },
      theirs: (screen) => {
        screen.addRow('accounts');
        screen.setRow('accounts', 0, { banking_entity: 'Banco Rojo', account_number: 'CR02' });
        screen.form.set('observation', 'Entrega los martes');
        writeAgent(screen, 0, 'name', 'Mario Solís Rojas');
      },
      stored: async () => {
        // The fallback to an empty object gives undefined fields when no provider is left.
        // Accounts are cut down to their numbers and agents to name and phone, so keys and
        // pictures play no part. The new agent's phone is empty text, as the editor starts with
        // that.
        const { observation, account_list, agent_list } = (await provider()) ?? {};
        const agents = agent_list?.map(({ name, phone }) => [name, phone]);
        return { observation, accounts: account_list?.map(({ account_number }) => account_number), agents };
      },
      both: {
        observation: 'Entrega los martes',
        accounts: expect.arrayContaining(['CR01', 'CR02']),
        agents: [
          ['Mario Solís Rojas', '8888-3333'],
          ['Marta Solís', '8390-1122'],
          ['Rosa Vega ', ''],
        ],
      },
      async remove() {
        const { id } = await provider();
        await deleteProvider(id, '');
      },
    }),
  },
  'gerencia@tarvelo.cr',
);
