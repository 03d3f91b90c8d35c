/*
 * Describes three editing screens to twoPeople, all on one test backend. Each entry tells how to
 * open and save its screen, which change is mine and which is theirs, and how to read the record
 * back; both lists the stored values expected once the two changes are combined. Every open builds
 * a new screen object, so two people can hold separate ones.
 */
import { testBackend } from '../../backend/testing';
import { form, twoPeople } from '../../backend/twoPeople';
import {
  addPrinter,
  deletePrinter,
  deletePrinterCommand,
  getPrinterSetting,
  getPrinters,
  getPrintersCommand,
  indexPrinter,
} from '../api/printer';
import { AddPrinter } from './AddPrinter';
import { AddPrinterCommand } from './AddPrinterCommand';
import { Templates } from './Templates';

const bench = testBackend(7);

const named = async <Row extends { name: unknown }>(rows: Promise<Row[]>, name: RegExp) =>
  (await rows).find((row) => name.test(String(row.name)));
/**
 * The pattern is not anchored, so the record is still found once its name is "Caja 2".
 */
const receipts = () => named(getPrinters(), /Caja/);
/**
 * Taken by position, not by name, because one of the changes below renames it.
 */
const kitchen = async () => (await getPrintersCommand(1))[0];

const WITH = {
  printer_id: 0,
  printer_size_id: 2,
  printer_type_id: 2,
  bluetooth_printer_name: '',
  ethernet_printer_ip: '10.0.0.8',
  printer_length: '48',
};

twoPeople(
  bench,
  {
    'receipt printer': form({
      async open() {
        const brand = { bluetooth_printer_brand: 1, bluetooth_printer_address: '', bluetooth_printer_logo: 0 } as const;
        // Added only when none is found, so a second open gets the same record instead of another
        // "Caja".
        if (!(await receipts())) await addPrinter({ ...WITH, ...brand, name: 'Caja' });
        return new AddPrinter((await receipts()) ?? null, await indexPrinter());
      },
      save: ({ draft }) => draft.save(),
      // The keyboard's suggestions bring a blank.
      mine: ({ form }) => form.set('name', 'Caja 2 '),
      theirs: ({ form }) => form.set('ethernet_printer_ip', '10.0.0.9'),
      stored: receipts,
      both: { name: 'Caja 2', ethernet_printer_ip: '10.0.0.9' },
      remove: async () => deletePrinter((await receipts())?.id ?? 0),
    }),
    'kitchen printer': form({
      async open() {
        const { printer_size } = await indexPrinter();
        const screen = new AddPrinterCommand(await kitchen(), printer_size, 0);
        await screen.categories.start();
        return screen;
      },
      save: ({ draft }) => draft.save(),
      mine: (screen) => screen.selectCategory(screen.choices[0].id),
      // Both people pick a category, so one list is changed from two sides; the name changes only
      // here.
      theirs(screen) {
        screen.selectCategory(screen.choices[1].id);
        screen.form.set('name', 'Barra larga');
      },
      stored: kitchen,
      both: { name: 'Barra larga', categories: [{ id: 103 }, { id: 105 }, { id: 0 }] },
      remove: async () => deletePrinterCommand((await kitchen()).id, 1),
    }),
    'template of the receipts': form({
      async open() {
        const screen = new Templates(1);
        await screen.records.start();
        return screen;
      },
      save: (screen) => screen.addPrinterSetting(),
      mine: (screen) => screen.change('show_company_name', false),
      back: (screen) => screen.change('show_company_name', true),
      theirs: (screen) => screen.setText('show_company_phone', 'company_main_phone', '2222-0001'),
      // The screen is given false, but the stored switch is expected as the number 0.
      stored: () => getPrinterSetting(1, 1),
      both: { show_company_name: 0, company_main_phone: '2222-0001' },
    }),
  },
  'gerencia@tarvelo.cr',
);
