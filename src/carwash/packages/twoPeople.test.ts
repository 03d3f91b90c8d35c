/*
 * Describes three forms for twoPeople: a sub-service, the vehicles of a package, and the package
 * itself. A form says how it is opened and saved, what the one person changes and what the other,
 * and how the result is read from the bench. Under both stands the state that contains the two
 * changes together, so neither save may undo the other's.
 */
import { idle, testBackend } from '../../../backend/testing';
import { form, twoPeople } from '../../../backend/twoPeople';
import type { ServicePackage } from '../../api/workshop/records';
import { PackageEditor } from './PackageEditor';
import { PackageStyles } from './PackageStyles';
import { Packages } from './Packages';
import { SubServiceForm } from './SubServiceForm';

const bench = testBackend(16);

const TYPE = 4;
const NAME = 'Lavado completo';
/**
 * Compares only the beginning, so the package is still found after it is renamed with 2027 at the
 * end.
 */
const stored = () => bench.shop.garage.services.find(({ name }) => name.startsWith(NAME));

async function listed(): Promise<ServicePackage> {
  // A new list for each call, so two people who open the same package do not work on one shared
  // row.
  const packages = new Packages(TYPE);
  await packages.list.start();
  return packages.list.rows?.find(({ name }) => name.startsWith(NAME)) as ServicePackage;
}

const remove = () => {
  const { services } = bench.shop.garage;
  // Needs the package to be there: an index of -1 would make splice take the last service.
  services.splice(
    services.findIndex(({ name }) => name.startsWith(NAME)),
    1,
  );
};

async function openItem() {
  const editor = new PackageEditor(await listed(), 1, TYPE);
  await editor.items.start();
  const item = new SubServiceForm((editor.items.rows ?? [])[0], 1);
  await item.stored.start();
  return item;
}

twoPeople(bench, {
  'thing that is done in a package': form({
    open: openItem,
    save: (item) => item.save(),
    mine: ({ form }) => form.set('name', 'Lavado a mano'),
    // With the tax of 13% this gives a net price of 4000, the second number under both.
    theirs: ({ prices }) => prices[0].pair.typeGross('4520'),
    stored() {
      const { name, prices } = stored()?.items[0] ?? {};
      // Turned into numbers, so that a price stored as text equals the same price stored as a
      // number.
      return { name, prices: prices?.map(({ price, sut_total }) => [price, sut_total].map(Number)) };
    },
    both: { name: 'Lavado a mano', prices: [[4520, 4000]] },
    remove: () => stored()?.items.shift(),
  }),
  'list of its vehicles': form({
    async open() {
      const styles = new PackageStyles(await listed(), 1);
      await styles.list.start();
      return styles;
    },
    save: (styles) => styles.save(),
    mine: (styles) => styles.toggle((styles.list.rows ?? [])[0]),
    // Toggles the row of mine once more, which takes that change back.
    back: (styles) => styles.toggle((styles.list.rows ?? [])[0]),
    theirs: (styles) => styles.toggle((styles.list.rows ?? [])[2]),
    // The sedan goes, the off-road car comes.
    stored: () => [stored()?.styles.includes(1), stored()?.styles.includes(3)],
    both: [false, true],
  }),
  package: form({
    async open() {
      const editor = new PackageEditor(await listed(), 1, TYPE);
      editor.load();
      await idle();
      return editor;
    },
    save: (editor) => editor.save(),
    mine: ({ form }) => form.set('name', `${NAME} 2027`),
    // It has nothing else.
    theirs: () => undefined,
    // Null stands for a package that has been removed.
    stored: () => stored() ?? null,
    both: { name: `${NAME} 2027` },
    remove,
  }),
});
