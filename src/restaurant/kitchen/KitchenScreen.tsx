/*
 * Shows the orders a kitchen has to make as columns in a row that scrolls sideways, and lets the
 * cook mark dishes or a whole order by touch. One Kitchen, made with the screen, holds the orders,
 * the time and the category settings; taps on an order go back to it, so nothing here changes an
 * order itself. Orders has columnsOf cut kitchen.blocks into columns, and Piece draws each block
 * as a header, a dish or a foot. The first cut rests on expected heights; those that onLayout
 * reports then feed the next cut. Clocks and dish colours follow kitchen.now.
 */
import { computed, observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isSet, whole } from '../../api/answers';
import type { KitchenItem, KitchenOrder } from '../../api/kitchen';
import { UploadPaths } from '../../api/paths';
import { quantityText, textOf } from '../../core/shown';
import { useBackButton } from '../../platform/backButton';
import { Button } from '../../ui/Button';
import { CheckBox } from '../../ui/CheckBox';
import { CompanyBar } from '../../ui/CompanyBar';
import { EmptyState } from '../../ui/EmptyState';
import { HeaderBar, HeaderButton, headerColor, headerInk } from '../../ui/HeaderBar';
import { Icon } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { leave } from '../../ui/leave';
import { useMoreBelow } from '../../ui/MoreBelow';
import { Overlay } from '../../ui/Overlay';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, linesFor } from '../../ui/styles';
import { type Block, columnsOf, HEIGHTS, keyOf } from './columns';
import { clock, elapsed } from './elapsed';
import { Kitchen } from './Kitchen';

/** Read from two steps away, and touched with wet hands. */
export default observer(function KitchenScreen() {
  // The initializer runs for the first render only, so later renders keep the same Kitchen with
  // its orders. Called without the arrow, the constructor would run again at every redraw.
  const [kitchen] = useState(() => new Kitchen());
  useEffect(() => {
    kitchen.start();
    // stop is handed over as a bare function, and so are openSetting and retry further down: they
    // are called without their kitchen in front, so they must stay bound to it. As kitchen is the
    // effect's only dependency and keeps its identity, a redraw neither stops nor restarts it.
    return kitchen.stop;
  }, [kitchen]);
  useBackButton(leave);
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title="Cocina" onBack={leave}>
        <HeaderButton label="Config" icon="cog" onPress={kitchen.openSetting} />
      </HeaderBar>
      <CompanyBar index={kitchen.company_index} onSelect={(position) => void kitchen.selectCompany(position)} />
      <Orders kitchen={kitchen} />
      <CategoryPanel kitchen={kitchen} />
    </View>
  );
});

/**
 * Upper limit for a column, and also the measure by which Orders counts how many columns fit.
 */
const WIDTH = 400;
/** So much of the next column is always in sight: an order may go on there. */
const NEXT = 30;

/**
 * The pieces come as one flat list and are cut by height, so a long order runs on into the next
 * column. A column is keyed by its first piece: when a new cut puts another piece on top, React
 * builds that column anew and it starts unscrolled. Loading is tested before emptiness, so that a
 * list not yet fetched isn't announced as having no orders.
 */
const Orders = observer(function Orders({ kitchen }: { kitchen: Kitchen }) {
  // Room for a column, as the horizontal scroller reports it, so the bars above are already taken
  // off. It is 0 until the first layout, and no column is drawn before that: there would be
  // nothing to cut by.
  const [height, setHeight] = useState(0);
  // Measured heights by keyOf. columnsOf reads the map during render, so MobX draws Orders again
  // when a height differs from the one stored; the same height written twice causes nothing, which
  // lets the layout come to rest. Until a piece is measured its expected height counts: a dish
  // with a note of 40 letters and two modifiers is taken as 84 + 3 × 26 + 26 + 2 × 34 = 256.
  const [drawn] = useState(() => observable.map<string, number>());
  // Stands above the early returns below, as hooks have to run in the same order at each render.
  const { width } = useShape();
  if (kitchen.loading) return <LoadingOrFailed failed={kitchen.failed} onRetry={kitchen.retry} />;
  if (kitchen.orders.length === 0) return <EmptyState icon="chef-hat" text="No hay ordenes para mostrar" />;
  // Counts the columns that fit, at least one, and shares out the width less NEXT. At 800 wide,
  // floor(830 / 400) gives 2 columns of 770 / 2 = 385, and 30 remain for the next one. At 360 the
  // count would be 0, so it is raised to 1 and the column gets 330. At 760 one column would get
  // 730; the limit makes it 400, and more of the next one shows.
  const column = { width: Math.min(WIDTH, (width - NEXT) / Math.max(1, Math.floor((width + NEXT) / WIDTH))) };
  return (
    <ScrollView horizontal onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      {height > 0 &&
        columnsOf(kitchen.blocks, height, drawn).map((blocks) => (
          <Column key={keyOf(blocks[0])} style={column}>
            {blocks.map((block) => (
              <View
                key={keyOf(block)}
                onLayout={({ nativeEvent }) => runInAction(() => drawn.set(keyOf(block), nativeEvent.layout.height))}
              >
                <Piece kitchen={kitchen} block={block} />
              </View>
            ))}
          </Column>
        ))}
    </ScrollView>
  );
});

/**
 * It scrolls only where a single dish is higher than the screen, and says so: what is out of sight may be the allergy
 * that a note ends with.
 */
function Column({ style, children }: { style: ViewStyle; children: ReactNode }) {
  const scroll = useRef<ScrollView>(null);
  // list goes onto the scroller so that the hook can follow it, more decides whether the button is
  // there, and next is asked only at the tap, for the position to scroll to.
  const { more, list, next } = useMoreBelow();
  return (
    <View style={[styles.column, style]}>
      <ScrollView ref={scroll} {...list}>
        {children}
      </ScrollView>
      {more && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Ver lo que sigue"
          onPress={() => scroll.current?.scrollTo({ y: next() })}
          style={({ pressed }) => [styles.more, pressed && CommonStyles.pressed]}
        >
          <Icon name="chevron-down" size={36} color="white" />
        </Pressable>
      )}
    </View>
  );
}

/**
 * Plain, not an observer: it never reads kitchen.now, it only passes the kitchen on. Were the time
 * read here or in Header, it would not be followed; Clock and Item do that for themselves.
 */
const Piece = ({ kitchen, block }: { kitchen: Kitchen; block: Block }) => {
  const { order } = block;
  if (block.kind === 'header') return <Header kitchen={kitchen} order={order} />;
  if (block.kind === 'item') return <Item kitchen={kitchen} order={order} item={block.item} />;
  // Only the foot is left once the two other kinds have returned. Its line has the colour of the
  // header and closes the frame that the dishes draw at their sides.
  return <View style={[styles.foot, { borderTopColor: colorOf(order).backgroundColor }]} />;
};

/**
 * Orders with table id 0 are grey, those at a table have the colours of the header bar. Header,
 * the sides of the dishes and the foot all ask here, so an order keeps one colour even where it is
 * split between columns.
 */
const colorOf = ({ res_table_id }: KitchenOrder) =>
  whole(res_table_id) === 0
    ? { backgroundColor: Ink.faint, color: 'white' }
    : { backgroundColor: headerColor, color: headerInk };

interface OrderProps {
  kitchen: Kitchen;
  order: KitchenOrder;
}

/**
 * Tapping the right side, check mark and clock together, finishes the whole order, while a tap on
 * a dish advances that dish alone. Client and seller take a line only when they are filled in, so
 * the height varies and is measured.
 */
const Header = ({ kitchen, order }: OrderProps) => {
  const { backgroundColor, color } = colorOf(order);
  return (
    <View style={[styles.header, { backgroundColor }]}>
      <View style={styles.who}>
        <Picture
          folder={UploadPaths.TABLE_URL}
          file={order.table_photo_url}
          fallback={whole(order.res_table_id) === 0 ? 'shopping-outline' : 'table-furniture'}
          size={48}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          <Text style={[styles.order, { color }]}>
            Orden #{order.order_id} - {order.res_table_name}
          </Text>
          {!!order.client_name && (
            <Text style={[styles.person, { color }]} numberOfLines={linesFor(1)}>
              Cliente: {order.client_name}
            </Text>
          )}
          {!!order.seller_name && (
            <Text style={[styles.person, { color }]} numberOfLines={linesFor(1)}>
              Salonero: {order.seller_name}
            </Text>
          )}
        </View>
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Finalizar orden ${order.order_id}`}
        onPress={() => void kitchen.finish(order)}
        style={({ pressed }) => [styles.finish, pressed && CommonStyles.pressed]}
      >
        <Icon name="check-bold" size={40} color={color} />
        <Clock kitchen={kitchen} order={order} color={color} />
      </Pressable>
    </View>
  );
};

/** Alone, so that each second redraws the digits and nothing else. */
const Clock = observer(function Clock({ kitchen, order, color }: OrderProps & { color: string }) {
  // From 12:00:00 to 13:02:05 are 3725 seconds, shown as 01:02:05. A chronometer that can't be
  // read gives 00:00:00.
  return <Text style={[styles.clock, { color }]}>{clock(elapsed(order.chronometer, kitchen.now))}</Text>;
});

/** White, after a quarter of an hour yellow, after twenty minutes red; green when it is done. */
function tintOf({ state_id, chronometer }: KitchenItem, now: string): string {
  // Comes before any look at the time: a dish that is done stays green however long ago it was
  // ordered.
  if (whole(state_id) === 2) return Palette.alert_success;
  const minutes = elapsed(chronometer, now) / 60;
  // Minutes keep their fraction, so the limits fall on the exact second: 899 seconds are still
  // white, 900 are yellow, 1200 are red. An unreadable time counts as 0 and stays white.
  if (minutes < 15) return 'white';
  return minutes < 20 ? Palette.alert_warning : Palette.alert_danger;
}

interface ItemProps extends OrderProps {
  item: KitchenItem;
}

/**
 * Each dish observes for itself, so a change of its colour redraws this dish and not the column.
 * The tap only passes the item to kitchen.advance; which state comes next is decided there.
 */
const Item = observer(function Item({ kitchen, order, item }: ItemProps) {
  // The same state that tintOf paints green. It also sets the check mark and the spoken label, so
  // that colour is not the only sign.
  const done = whole(item.state_id) === 2;
  // Without a list of modifiers an empty one stands in, so that length and map below need no test;
  // the expected height in columns.ts is reckoned the same way.
  const { observation, modifiers = [] } = item;
  // Worked out apart: the dish is drawn again when its colour changes, and not every second.
  const backgroundColor = computed(() => tintOf(item, kitchen.now)).get();
  // The style gives this border a width at the left and right only, so dishes that follow each
  // other form one unbroken frame.
  const frame = { backgroundColor, borderColor: colorOf(order).backgroundColor };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${textOf(item.name)}, ${done ? 'lista' : 'pendiente'}`}
      onPress={() => void kitchen.advance(item)}
      style={[styles.item, frame]}
    >
      <View style={styles.main}>
        <Picture
          folder={UploadPaths.PRODUCT_URL}
          file={item.product_photo_url}
          fallback="silverware-fork-knife"
          size={48}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          <Text style={styles.name}>{item.name}</Text>
          <Text style={styles.quantity}>
            Cantidad: <Text style={styles.bold}>{quantityText(item.quantity)}</Text>
          </Text>
        </View>
        {done && <Icon name="check-circle" size={34} color={Ink.go} />}
      </View>
      {!!observation && (
        <Text style={styles.note}>
          <Text style={styles.bold}>** Observaciones: </Text>
          {observation}
        </Text>
      )}
      {modifiers.length > 0 && <Text style={[styles.note, styles.bold]}>** Aditivos: </Text>}
      {modifiers.map(({ name, quantity, modifier_color }, position) => (
        <View key={`${name} ${String(position)}`} style={styles.modifier}>
          <View style={[styles.dot, { backgroundColor: modifier_color }]} />
          <Text style={styles.addOn}>
            {quantityText(quantity)} {name}
          </Text>
        </View>
      ))}
    </Pressable>
  );
});

/**
 * Whether the panel shows depends on kitchen.setting_modal alone: close asks the kitchen, and
 * nothing here hides it directly. selectCategory is given a position, so the boxes have to be
 * listed in the order of setting, with none left out. setting_error puts a border around the list
 * and the refusal under it.
 */
const CategoryPanel = observer(function CategoryPanel({ kitchen }: { kitchen: Kitchen }) {
  const { top, bottom } = useSafeAreaInsets();
  // Two thirds of a wide screen, 800 of 1200, or four fifths of a narrow one, 320 of 400. The
  // strip left over is where a touch outside can land.
  const { wide, width } = useShape();
  const close = () => void kitchen.closeSetting();
  const { setting, setting_error } = kitchen;
  return (
    <Overlay visible={kitchen.setting_modal} side="right" onClose={close} closesOutside>
      <View style={[styles.panel, { paddingTop: top, width: wide ? (width * 2) / 3 : width * 0.8 }]}>
        <View style={styles.panelHeader}>
          <HeaderButton label="Atras" icon="arrow-right" onPress={close} />
          <Text style={styles.panelTitle}>Configuración</Text>
        </View>
        {setting.length > 0 ? (
          <>
            <View style={styles.hint}>
              <Icon name="alert" color={Palette.warning} />
              <Text style={styles.hintText}>Seleccione la(s) categoría(s) de los productos a mostrar en cocina</Text>
            </View>
            <ScrollView style={[CommonStyles.fill, setting_error && styles.wrong]} contentContainerStyle={styles.list}>
              {setting.map(({ id, name, selected }, position) => (
                <CheckBox
                  key={id}
                  label={name}
                  checked={isSet(selected)}
                  onPress={() => kitchen.selectCategory(position)}
                />
              ))}
            </ScrollView>
            {setting_error && <Text style={styles.refusal}>Debe seleccionar la(s) categoría(s) a mostrar</Text>}
          </>
        ) : (
          <EmptyState icon="shape-outline" text="No hay categorias para seleccionar" />
        )}
        <View style={[styles.buttons, { paddingBottom: 12 + bottom }]}>
          <Button label="Cancelar" kind="outline" color={Ink.faint} onPress={close} style={CommonStyles.fill} />
          <Button label="Guardar" onPress={close} style={CommonStyles.fill} />
        </View>
      </View>
    </Overlay>
  );
});

/**
 * Heights shared with columns.ts are mostly minimums: larger letters may stretch a piece, and
 * onLayout reports the true height. Changing paddings or line heights here moves the first cut
 * away from the measured one unless HEIGHTS follows. In the header, who grows a thousand times as
 * fast as finish, so the button takes hardly any spare width beside it but fills the row once it
 * wraps below.
 */
const styles = StyleSheet.create({
  column: { height: '100%' },
  more: {
    position: 'absolute',
    alignSelf: 'center',
    bottom: 8,
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Ink.soft,
  },
  header: {
    minHeight: HEIGHTS.header,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
  },
  // With large letters the button stands below it.
  who: {
    flexGrow: 1000,
    flexShrink: 1,
    flexBasis: '60%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 10,
  },
  order: { fontSize: 20, lineHeight: 24, fontWeight: 'bold' },
  person: { fontSize: 15, lineHeight: 19 },
  finish: { flexGrow: 1, minWidth: 96, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  clock: { fontSize: 17, fontWeight: 'bold', fontVariant: ['tabular-nums'] },
  item: { paddingBottom: 4, borderLeftWidth: 2, borderRightWidth: 2 },
  main: {
    minHeight: HEIGHTS.item,
    paddingVertical: 6,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 10,
    borderTopWidth: 1,
    borderTopColor: Palette.divider,
  },
  name: { fontSize: 21, lineHeight: 25, fontWeight: 'bold', color: Palette.primary_text },
  quantity: { fontSize: 19, lineHeight: 24, color: Palette.primary_text },
  note: { paddingHorizontal: 12, fontSize: 19, lineHeight: HEIGHTS.note, color: Palette.primary_text },
  bold: { fontWeight: 'bold' },
  modifier: {
    minHeight: HEIGHTS.modifier,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
  },
  dot: { width: 20, height: 20, borderRadius: 10 },
  addOn: { flex: 1, fontSize: 19, color: Palette.primary_text },
  foot: { height: HEIGHTS.foot, borderTopWidth: 2 },
  panel: { height: '100%', backgroundColor: 'white' },
  panelHeader: { flexDirection: 'row', alignItems: 'center', backgroundColor: headerColor },
  panelTitle: { flex: 1, fontSize: 18, fontWeight: 'bold', color: headerInk, marginLeft: 8 },
  hint: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12, backgroundColor: Palette.footer },
  hintText: { flex: 1, fontSize: 16, color: 'white' },
  list: { padding: 16, gap: 6 },
  wrong: { borderWidth: 2, borderColor: Palette.danger },
  refusal: { padding: 12, fontSize: 16, color: 'white', backgroundColor: Ink.stop },
  buttons: { flexDirection: 'row', gap: 12, padding: 12 },
});
