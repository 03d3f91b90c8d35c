/*
 * Checks on the rendered components that typed or chosen values survive what happens around them.
 * The first test types an amount and then applies a tax through the product's form, and the second
 * picks a district after a renewal of the form has read other values.
 */
import { expect, test } from '@jest/globals';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { SelectedTax } from '../src/api/pos';
import { AddProduct } from '../src/catalogue/product/AddProduct';
import { AmountInput } from '../src/catalogue/product/AmountInput';
import { applyIva, setProductPrice, setProductUtility } from '../src/catalogue/product/pricing';
import { Form } from '../src/core/Form';
import { PortalHost } from '../src/ui/Portal';
import { SearchPicker } from '../src/ui/SearchPicker';

/** Beside builds and a browser a window may take its time. */
const PATIENCE = { timeout: 60_000 };

const TAXES = [{ tax: { id: 1 }, tax_rate: { id: 8, percent: 13 } }] as SelectedTax[];

// A tax of 13 percent turns a price of 1000 into 1130, while the utility keeps its text. The
// trailing dot and zero, and the empty text, would be lost if the field showed the parsed number
// while typing.
test.each<[name: 'product_sale_price' | 'product_utility', rule: typeof setProductPrice, text: string, taxed: string]>([
  ['product_sale_price', setProductPrice, '1000.', '1130'],
  ['product_utility', setProductUtility, '1.50', '1.50'],
  ['product_utility', setProductUtility, '', ''],
])('while the cursor is in it, %s shows what is typed, and what a tax makes of that', (name, rule, text, taxed) => {
  const product = new AddProduct({ company_index: 0, product: null, service: 1 });
  render(<AmountInput product={product} name={name} rule={rule} label="Monto" />);
  // The field is looked up anew at each use, so the props read are those of the latest render.
  const field = () => screen.getByLabelText('Monto');
  fireEvent.changeText(field(), text);
  expect(field().props.value).toBe(text);
  act(() => product.change(applyIva(product.form.values, true, TAXES)));
  expect(field().props.value).toBe(taxed);
});

test('what is chosen of an address stands before a colleague’s one can', async () => {
  const form = new Form({ province: 1, district: 11 }, undefined, {
    read: async () => ({ province: 2, district: 21 }),
    together: [['province', 'district']],
  });
  // Touching the district before renewing is what holds it. The two fields are declared as
  // belonging together, so the province must stay 1 as well, or district 12 would end up beside
  // province 2.
  form.touch('district');
  await form.renew();
  render(
    <>
      <SearchPicker
        visible
        title="Distritos"
        items={[{ id: 12, name: 'Norte' }]}
        onSelect={({ id }) => form.set('district', id)}
        onClose={() => form.release('district')}
      />
      <PortalHost />
    </>,
  );
  // A window swallows taps while it opens.
  await waitFor(() => {
    // The press is repeated along with the check until the choice arrives, which does no harm
    // because choosing the same district again sets the same value.
    fireEvent.press(screen.getByRole('button', { name: 'Norte' }));
    expect(form.values).toEqual({ province: 1, district: 12 });
  }, PATIENCE);
});
