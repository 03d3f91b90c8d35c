/*
 * Draws the reception page on which the client is attached and the packages are ticked. Its parts
 * share the order and one PackageChoice, passed as page: Client opens the picker through
 * show_customer, ClientPicker closes it, and Packages gives each WashPackage of the current load
 * its own card. A tap goes to the toggle of that package, which queues the change for the order,
 * so what is chosen lives in the model and not in this view. The button at the foot calls next,
 * which carwashReception points at the signature.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { UploadPaths } from '../api/paths';
import { currencyFormat } from '../core/money';
import { CustomerPicker } from '../customers/CustomerPicker';
import { Avatar } from '../ui/Avatar';
import { Button } from '../ui/Button';
import { EmptyState } from '../ui/EmptyState';
import { Icon } from '../ui/Icon';
import { Loaded } from '../ui/Loaded';
import { Picture } from '../ui/Picture';
import { Portal } from '../ui/Portal';
import { Ink, Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { spoken } from '../ui/spoken';
import { CommonStyles } from '../ui/styles';
import { Tick } from '../ui/Tick';
import { ClientContact } from '../workshop/ClientContact';
import type { PageProps } from '../workshop/reception/ReceptionFrame';
import type { PackageChoice } from './PackageChoice';
import type { WashPackage } from './WashPackage';

type Props = PageProps<PackageChoice>;

/**
 * The foot stands outside the ScrollView, so the button stays in reach however long the list of
 * packages is. Passing next bare is sound, since it is a plain function given to PackageChoice and
 * needs no receiver.
 */
export const PackagesStep = (props: Props) => (
  <>
    <ScrollView contentContainerStyle={styles.page}>
      <Client {...props} />
      <Text style={styles.title}>Seleccionar paquete</Text>
      <Packages {...props} />
    </ScrollView>
    <View style={styles.foot}>
      <Button label="Siguiente" icon="arrow-right" onPress={props.page.next} />
    </View>
    <ClientPicker {...props} />
  </>
);

/**
 * Has three layouts. Without a client there is the title with "Agregar", even on a low screen, as
 * that button is the way to the picker. With a client the title carries the pencil and the contact
 * follows below. On a low screen with a client the title row goes, and the pencil moves beside the
 * contact.
 */
const Client = observer(function Client({ order, page }: Props) {
  const { low } = useShape();
  // A missing id and an id of 0 both count as no client.
  const { id, name, photo_url } = order.client;
  const pick = () => page.showCustomer(true);
  // Built once for two places, of which one at most is drawn: the title row when not tight, the
  // person's row when tight.
  const pencil = (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Cambiar cliente"
      onPress={pick}
      style={({ pressed }) => [styles.pencil, pressed && CommonStyles.pressed]}
    >
      <Icon name="pencil" size={22} color="white" />
    </Pressable>
  );
  // The packages must stay in sight on a phone held sideways.
  const tight = low && !!id;
  return (
    <View style={[CommonStyles.card, styles.client, low && styles.tight]}>
      {!tight && (
        <View style={CommonStyles.spread}>
          <Text style={styles.title}>Seleccionar cliente</Text>
          {id ? pencil : <Button label="Agregar" icon="plus" kind="outline" onPress={pick} />}
        </View>
      )}
      {!!id && (
        <View style={styles.person}>
          <Avatar folder={UploadPaths.CUSTOMER_URL} file={photo_url} name={name ?? ''} size={48} round />
          <View style={CommonStyles.fill}>
            <ClientContact order={order} tight={tight} />
          </View>
          {tight && pencil}
        </View>
      )}
    </View>
  );
});

/**
 * Stays mounted and is shown or hidden by show_customer. Choosing a customer hides it before
 * attachClient is called, so the picker does not wait for the answer. It starts with no customer,
 * even when the order has one, and its delete callback does nothing.
 */
const ClientPicker = observer(function ClientPicker({ page }: Props) {
  return (
    <Portal>
      <CustomerPicker
        visible={page.show_customer}
        update={false}
        add
        company={page.company}
        customer={null}
        selectCustomer={(customer) => void page.selectCustomer(customer)}
        deleteCustomer={() => undefined}
        close={() => page.showCustomer(false)}
      />
    </Portal>
  );
});

/**
 * PackageChoice puts a new Load in packages when the body changes, and reading that field here is
 * what redraws the list. The offer ids can serve as keys because a package kept from the body
 * before is dropped when the new offers contain it: with 3 and 5 chosen before and 5 and 6 offered
 * now, the list is 3, 5, 6.
 */
const Packages = observer(function Packages({ page: { packages } }: Props) {
  const { wide } = useShape();
  // There is no load until shown has been called on the page.
  if (!packages) return null;
  return (
    <Loaded of={packages}>
      {(all) =>
        all.length ? (
          <View style={styles.grid}>
            {all.map((offered) => (
              <View key={offered.offer.id} style={{ width: wide ? '50%' : '100%' }}>
                <PackageCard offered={offered} />
              </View>
            ))}
          </View>
        ) : (
          <EmptyState icon="car-wash" text="No hay servicios que mostrar" />
        )
      }
    </Loaded>
  );
});

/**
 * Being an observer itself, a card follows its own chosen value. The price was summed from the
 * service items when the WashPackage was made, with an unreadable price counted as 0, so items of
 * 1500 and 2000.50 show 3500.50.
 */
const PackageCard = observer(function PackageCard({ offered }: { offered: WashPackage }) {
  const { offer, chosen, price } = offered;
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={spoken(offer.name, currencyFormat(price))}
      aria-checked={chosen.value}
      onPress={() => offered.toggle()}
      style={({ pressed }) => [
        CommonStyles.card,
        styles.card,
        chosen.value && styles.chosen,
        pressed && CommonStyles.pressed,
      ]}
    >
      <View style={styles.head}>
        <Tick on={chosen.value} />
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{offer.name}</Text>
        <Picture folder="" file={offer.photo_url} fallback="car-wash" size={48} style={styles.picture} />
      </View>
      <Text style={styles.caption}>Lista de servicios</Text>
      <View style={styles.items}>
        {offer.service_item_list?.map(({ name }, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two may have one name, and they keep no state
          <Text key={position} style={styles.item} numberOfLines={1}>
            {name}
          </Text>
        ))}
      </View>
      <Text style={styles.price}>Precio: {currencyFormat(price)}</Text>
    </Pressable>
  );
});

/**
 * Unchosen cards have a white border as wide as the coloured one, so a tick does not shift the
 * content. The automatic top margin of price pushes it to the bottom of a stretched card.
 */
const styles = StyleSheet.create({
  page: { padding: 8, gap: 4 },
  client: { margin: 4, padding: 12, gap: 8 },
  tight: { paddingVertical: 4 },
  title: { flexShrink: 1, margin: 4, fontSize: 17, fontWeight: 'bold', color: Palette.primary_text },
  pencil: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.main,
  },
  person: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  card: { flexGrow: 1, margin: 4, padding: 12, gap: 6, borderWidth: 2, borderColor: 'white' },
  chosen: { backgroundColor: Palette.alert_success, borderColor: Ink.go },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  picture: { borderRadius: 8 },
  caption: { fontSize: 14, color: Ink.faint },
  items: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  item: {
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 8,
    overflow: 'hidden',
    fontSize: 14,
    color: Palette.primary_text,
    backgroundColor: Palette.light,
  },
  price: { marginTop: 'auto', textAlign: 'right', fontSize: 18, fontWeight: 'bold', color: Palette.primary_text },
  foot: { padding: 10, backgroundColor: 'white', borderTopWidth: 1, borderTopColor: Palette.divider },
});
