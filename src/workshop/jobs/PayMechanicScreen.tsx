/*
 * Shows what a job's labour costs, without changing any of it. A LabourPayment is created once and
 * its labour Load is started after mounting; when the value is there, Loaded passes the costs and
 * the mechanics to the function inside it. That function draws one card with the repair price and
 * the labour total, then a card for each mechanic. The only thing a user can change is which cost
 * a card displays, and that choice stays within the card.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { JobCost, ServiceItemMechanicStatus } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { amountText } from '../../core/shown';
import { useBackButton } from '../../platform/backButton';
import { Avatar } from '../../ui/Avatar';
import { inkOnWhite } from '../../ui/contrast';
import { renderCompanyDropdownRow } from '../../ui/DropdownRenderers';
import { EmptyState } from '../../ui/EmptyState';
import { Field } from '../../ui/Field';
import { HeaderBar } from '../../ui/HeaderBar';
import { Loaded } from '../../ui/Loaded';
import { leave } from '../../ui/leave';
import { Palette } from '../../ui/palette';
import { SelectField } from '../../ui/SelectField';
import { CommonStyles } from '../../ui/styles';
import { LabourPayment } from './LabourPayment';

/**
 * Serves as the header's title and also as label and placeholder of each mechanic's payment field.
 */
const TITLE = 'Pago de mano de obra';

export default observer(function PayMechanicScreen({ service_item, order }: SceneInputs['payMechanic']) {
  // Built from the first props only: a later change of job or order doesn't reach it without a new
  // mount.
  const [payment] = useState(() => new LabourPayment(service_item, order));
  // The repair sums are at hand from the payment itself, while costs and mechanics exist only
  // inside the function given to Loaded.
  const { labour, repair } = payment;
  const { bottom } = useSafeAreaInsets();
  // An effect may return only a cleanup function or nothing, so void drops what start() gives
  // back.
  useEffect(() => void labour.start(), [labour]);
  // Header and back button leave directly, since the cards hold no input that could be lost.
  useBackButton(leave);
  // With no mechanics the sums still show, with the empty notice below them. The key is the id of
  // the mechanic's entry, so a chosen cost stays with its mechanic if the list changes order.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={TITLE} onBack={leave} twoLines />
      <Loaded of={labour}>
        {({ costs, mechanics }) => (
          <ScrollView contentContainerStyle={[styles.page, { paddingBottom: 16 + bottom }]}>
            <View style={[CommonStyles.card, styles.sums]}>
              <View style={styles.sum}>
                <Text style={CommonStyles.textBold}>Precio de reparación</Text>
                <Amount label="Sub-total" amount={repair.subtotal} color={Palette.success} />
                <Amount label="Impuesto" amount={repair.tax} color={Palette.warning} />
                <Amount label="Total" amount={repair.total} color={Palette.danger} />
              </View>
              <View style={styles.sum}>
                <Text style={CommonStyles.textBold}>Total de mano de obra</Text>
                <Amount label="Total" amount={payment.total} color={Palette.danger} />
              </View>
            </View>
            {mechanics.length === 0 && <EmptyState icon="account-off" text="No hay mecánicos que mostrar" />}
            {mechanics.map((mechanic) => (
              <Mechanic key={mechanic.repair_order_mechanic_id} mechanic={mechanic} costs={costs} />
            ))}
          </ScrollView>
        )}
      </Loaded>
    </View>
  );
});

/**
 * The colour goes through inkOnWhite because it is used for letters here and has to stay readable.
 */
const Amount = ({ label, amount, color }: { label: string; amount: number; color: string }) => (
  <Text style={[styles.amount, { color: inkOnWhite(color) }]}>{`${label}: ${amountText(amount)}`}</Text>
);

function Mechanic({ mechanic, costs }: { mechanic: ServiceItemMechanicStatus; costs: readonly JobCost[] }) {
  // A position in costs, not an id, starting at the first entry. The picker appears only from two
  // costs on, so with none or one this stays 0.
  const [cost, setCost] = useState(0);
  // Despite its name, quantity is money here: it is the payment, shown through amountText. Zero or
  // nothing leaves the field empty, so that the placeholder shows.
  const { name, photo_url, quantity } = mechanic;
  // Inside buttonText, cost is the money of the chosen entry and hides the state variable of the
  // same name, which is only its position.
  return (
    <View role="group" aria-label={name} style={[CommonStyles.card, styles.mechanic]}>
      <View style={styles.head}>
        <Avatar folder="" file={photo_url} name={name} size={48} round />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{name}</Text>
      </View>
      <View style={styles.fields}>
        {costs.length > 1 && (
          <View style={styles.field}>
            <SelectField
              label="Costo"
              icon="store"
              items={costs.map((entry) => ({ ...entry, photo_url: null }))}
              index={cost}
              onSelect={setCost}
              buttonText={({ cost }) => amountText(cost)}
              renderRow={renderCompanyDropdownRow}
            />
          </View>
        )}
        <View style={styles.field}>
          {/* Nothing stores another payment than the one that the back end has. */}
          <Field
            label={TITLE}
            placeholder={TITLE}
            icon="card-account-details"
            value={quantity ? amountText(quantity) : ''}
            editable={false}
          />
        </View>
      </View>
    </View>
  );
}

/**
 * Columns wrap by their basis: two sums of 260 with a gap of 16 need 536 of inner width, and below
 * that the second moves under the first.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1, padding: 8, gap: 10 },
  sums: { flexDirection: 'row', flexWrap: 'wrap', gap: 16, padding: 12 },
  sum: { flexGrow: 1, flexBasis: 260, gap: 4 },
  amount: { fontSize: 16, fontWeight: '600' },
  mechanic: { padding: 12, gap: 10 },
  fields: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16 },
  field: { flexGrow: 1, flexBasis: 260 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
});
