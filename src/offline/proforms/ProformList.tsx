/*
 * Lists the proformas of one company with two filters above and a menu on each row. Proforms holds
 * the paged list, the filter and the actions; the components here only draw them and pass taps on.
 * Choosing a row goes to the caller through onSelect, while viewing, voiding and printing go to
 * Proforms, which reloads the list after voiding.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { currencyFormat } from '../../core/money';
import { CheckBox } from '../../ui/CheckBox';
import { ListView } from '../../ui/ListView';
import { Ink } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { DocumentCard, type Stamp } from '../DocumentCard';
import { type Proform, Proforms } from './Proforms';

interface Props {
  company_id: number;
  /** The proforma that is being billed: its row is marked. */
  chosen: number | undefined;
  /** A tap on a row; voided ones are handed over too. */
  onSelect: (proform: Proform) => void;
  /**
   * Told the id once a proforma has really been voided, so that a caller who is billing it can
   * react.
   */
  onVoided?: (id: number) => void;
  columns?: number;
}

/** The proformas of this device, to look at, print, void or bill. */
export function ProformList({ company_id, chosen, onSelect, onVoided, columns }: Props) {
  // Made on the first render and kept, together with the company_id and onVoided of that render. A
  // callback must therefore not rely on values from a later one.
  const [proforms] = useState(() => new Proforms(company_id, onVoided));
  // Loads the first rows after mounting.
  useEffect(() => void proforms.list.start(), [proforms]);
  return (
    <View style={CommonStyles.fill}>
      <Filters proforms={proforms} />
      <ListView
        list={proforms.list}
        keyOf={({ id }) => id}
        columns={columns}
        renderRow={(proform) => (
          <ProformRow proform={proform} proforms={proforms} marked={proform.id === chosen} onSelect={onSelect} />
        )}
        icon="file-document-remove-outline"
        empty="No hay proformas para mostrar"
      />
    </View>
  );
}

const Filters = observer(function Filters({ proforms: { list } }: { proforms: Proforms }) {
  const { wide } = useShape();
  // Both flags widen the list: with both off, only active proformas that are not yet billed
  // appear. Each box hands over just its own flag.
  const { show_payed, show_deleted } = list.filter;
  return (
    <View style={[styles.filters, wide && styles.wide]}>
      <CheckBox
        label="Mostrar proformas facturadas"
        checked={show_payed}
        onPress={() => void list.choose({ show_payed: !show_payed })}
      />
      <CheckBox
        label="Mostrar proformas anuladas"
        checked={show_deleted}
        onPress={() => void list.choose({ show_deleted: !show_deleted })}
      />
    </View>
  );
});

/**
 * Voided is tested first, so a proforma with is_active 0 and is_paid 1 is stamped 'Anulada', not
 * 'Facturada'. One that is still open has no stamp.
 */
function stampOf({ is_active, is_paid }: Proform): Stamp | undefined {
  if (!is_active) return { text: 'Anulada', color: Ink.stop };
  return is_paid ? { text: 'Facturada', color: Ink.go } : undefined;
}

interface RowProps {
  proform: Proform;
  proforms: Proforms;
  marked: boolean;
  onSelect: (proform: Proform) => void;
}

function ProformRow({ proform, proforms, marked, onSelect }: RowProps) {
  const title = `Proforma #${proform.id}`;
  // Only an open proforma can be voided. For others this is false, which then stands in the menu's
  // entries in place of 'Anular'.
  const open = proform.is_active === 1 && proform.is_paid === 0;
  return (
    <DocumentCard
      title={title}
      date={proform.creation_date ?? ''}
      client_name={proform.client_name}
      nobody="No Definido"
      notes={[`Vendedor: ${proform.user_name ?? ''}`]}
      amounts={[]}
      total={`${proform.currency_symbol ?? ''} ${currencyFormat(proform.total ?? 0)}`}
      stamp={stampOf(proform)}
      marked={marked}
      onPress={() => onSelect(proform)}
      menu={
        <RowMenu
          title={title}
          entries={[
            { label: 'Ver detalles', icon: 'file-document-outline', onPress: () => proforms.view(proform) },
            open && { label: 'Anular', icon: 'cancel', danger: true, onPress: () => void proforms.void(proform) },
            { label: 'Imprimir', icon: 'printer-outline', onPress: () => proforms.print(proform) },
          ]}
        />
      }
    />
  );
}

const styles = StyleSheet.create({
  filters: { backgroundColor: 'white', paddingHorizontal: 12, paddingVertical: 4 },
  wide: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 20 },
});
