/*
 * Offers a company's suppliers in a dialog with two tabs: a searchable list that hands the tapped
 * row to `onSelect`, and a form for a new one. `Tabs` owns the list and the identification types,
 * because both come from the same first answer and the types are needed by the other tab. Keeping
 * them there also lets the loaded rows outlast a change of tab.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { asList, asRecord } from '../api/answers';
import { getProviderIndex, getProviders, type PurchaseProvider } from '../api/provider';
import type { Choice } from '../api/reference';
import { Form } from '../core/Form';
import { PagedList } from '../core/PagedList';
import { Button } from '../ui/Button';
import { DialogCard } from '../ui/DialogCard';
import { FormBody, FormField, FormSelect } from '../ui/FormScreen';
import { ListView } from '../ui/ListView';
import { Palette } from '../ui/palette';
import { SearchField } from '../ui/SearchField';
import { CommonStyles } from '../ui/styles';
import { TabStrip } from '../ui/TabStrip';

interface Props {
  visible: boolean;
  company_id: number;
  onSelect: (provider: PurchaseProvider) => void;
  onClose: () => void;
}

/**
 * The order counts: position 1 is the form, both in the check below and for the list's own add
 * button.
 */
const TABS = [
  { title: 'PROVEEDORES', icon: 'truck-outline' },
  { title: 'AGREGAR', icon: 'plus' },
] as const;

/** Chooses one of a company's suppliers. Put it last in the screen. */
export const ProviderPicker = ({ visible, onClose, ...props }: Props) => (
  <DialogCard visible={visible} title="Proveedores" scrolls={false} onClose={onClose}>
    <Tabs {...props} />
  </DialogCard>
);

function Tabs({ company_id, onSelect }: Pick<Props, 'company_id' | 'onSelect'>) {
  const [tab, setTab] = useState(0);
  const [types, setTypes] = useState<Choice[]>([]);
  // Built once, so `load` keeps the `company_id` of the first render; another company needs a
  // fresh mount.
  const [list] = useState(() => {
    // A plain variable of the closure, since no drawing depends on it.
    let known = false;
    return new PagedList<PurchaseProvider>({
      items: 30,
      load: async (search, page) => {
        // The first load without a search takes the index, which brings the types along with the
        // suppliers. Searches and later loads ask for suppliers alone. If a search comes first,
        // the types are still missing, so the next load without one goes to the index.
        if (known || search) return asList<PurchaseProvider>(await getProviders(search, company_id, page));
        const first = asRecord<Awaited<ReturnType<typeof getProviderIndex>>>(await getProviderIndex(company_id));
        // Set only after the answer has been read: if the request throws, the next attempt asks
        // for the index again.
        known = true;
        setTypes(first.identification_type ?? []);
        return asList<PurchaseProvider>(first.providers);
      },
    });
  });
  useEffect(() => void list.start(), [list]);
  return (
    <>
      <TabStrip index={tab} data={TABS} onSelect={setTab} />
      {tab === 1 ? (
        <NewProvider types={types} />
      ) : (
        <>
          <SearchField list={list} />
          <ListView
            list={list}
            columns={1}
            keyOf={({ id }) => id}
            icon="truck-outline"
            empty="No posee proveedores registrados"
            add={{ label: 'Agregar', onPress: () => setTab(1) }}
            renderRow={(provider) => (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={provider.provider_name}
                onPress={() => onSelect(provider)}
                style={({ pressed }) => [styles.row, pressed && CommonStyles.pressed]}
              >
                <Text style={CommonStyles.text}>{provider.provider_name}</Text>
                <Text style={CommonStyles.note}>{provider.phone_number}</Text>
              </Pressable>
            )}
          />
        </>
      )}
    </>
  );
}

/** It can't be saved yet. */
const NewProvider = observer(function NewProvider({ types }: { types: Choice[] }) {
  // The form lives in this component, so going back to the list tab discards what was typed.
  // `type_index` is a position in `types`, not an id, and may also be null.
  const [form] = useState(() => new Form({ name: '', type_index: 0 as number | null, identification: '', email: '' }));
  // Called as a function, not used as a component: a component defined in here would be a new one
  // at each render, and its field would lose the focus while typing.
  const text = (name: 'name' | 'identification' | 'email', label: string) => (
    <FormField
      form={form}
      name={name}
      label={label}
      placeholder={label}
      required
      inputMode={name === 'email' ? 'email' : 'text'}
      autoCapitalize={name === 'name' ? 'words' : 'none'}
    />
  );
  return (
    <View style={CommonStyles.fill}>
      <FormBody form={form} required>
        {text('name', 'Nombre completo')}
        <FormSelect form={form} name="type_index" label="Tipo de identificacion" required items={types} />
        {text('identification', 'Identificación')}
        {text('email', 'Correo electrónico')}
        <Button label="Guardar" color={Palette.footer} onPress={() => undefined} />
      </FormBody>
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: 56,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
});
