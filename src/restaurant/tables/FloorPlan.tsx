/*
 * Draws a restaurant's room with its tables at their stored positions, and lets the user take a
 * table or open its menu. FloorPlan measures its area and derives one scale from the height; every
 * position and size is multiplied by it. Room scrolls the plan, remembers the offset in lists.view
 * and shows arrows towards tables out of sight. Taps go to restaurant.selectTable, while the small
 * button sets the table whose menu is shown.
 */
import { observer } from 'mobx-react-lite';
import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { decimal, isSet } from '../../api/answers';
import type { Value } from '../../api/pos';
import type { RestaurantTable } from '../../api/table';
import { getPermission } from '../../core/session';
import type { Sale } from '../../sale/Sale';
import { tableName } from '../../sale/tableName';
import { DialogCard } from '../../ui/DialogCard';
import { EmptyState } from '../../ui/EmptyState';
import { Icon, type IconName } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { Portal } from '../../ui/Portal';
import { Ink, Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { CommonStyles } from '../../ui/styles';
import type { Restaurant } from '../Restaurant';
import type { OpenOrders } from './OpenOrders';
import { TableCard } from './TableCard';
import { dimensionsOf, TableShape } from './TableShape';

/** The room in units of the plan. */
const WIDTH = 1400;
/**
 * The scale comes from this side alone. An area 750 high gives 1.5, so the plan is 2100 wide and
 * scrolls sideways.
 */
const HEIGHT = 500;

/** On a phone held sideways the plan scrolls up and down too: drawn smaller, no thumb would hit the right table. */
const SMALLEST = 0.9;

interface Props {
  restaurant: Restaurant;
  sale: Sale;
}

/** The tables of one room where they stand. A tap takes a table; its small button tells more. */
export const FloorPlan = observer(function FloorPlan({ restaurant, sale }: Props) {
  // Zero until the first layout. Room waits for a height, because it works out its starting offset
  // only once, from the scale at that time.
  const [{ width, height }, setArea] = useState({ width: 0, height: 0 });
  const [shown, setShown] = useState<RestaurantTable | null>(null);
  const { lists } = restaurant;
  const { tables, tableRows, showsUsed } = lists;
  // Occupied tables are left out unless showsUsed is set. While nothing is loaded the list is
  // empty.
  const placed = tableRows?.filter(({ has_order }) => showsUsed || !isSet(has_order)) ?? [];
  // An area 320 high would give 0.64, so 0.9 is used and the plan becomes 450 high.
  const scale = Math.max(SMALLEST, height / HEIGHT);
  // A tap brings lines above the plan. Where they take room from it, it scrolls, and its tables stay as they are.
  const measure = (area: { width: number; height: number }) => {
    // A smaller height at the same width is ignored: going from 400 by 600 to 400 by 520 keeps the
    // scale of 1.2. A new width, as when the phone is turned, or a greater height is taken over.
    if (area.width !== width || area.height > height) setArea(area);
  };
  return (
    <View style={styles.area} onLayout={({ nativeEvent }) => measure(nativeEvent.layout)}>
      {!tableRows && <LoadingOrFailed failed={tables.failed} onRetry={tables.restart} />}
      {tableRows?.length === 0 && <EmptyState icon="table-furniture" text="No hay mesas para mostrar" />}
      {tableRows && tableRows.length > 0 && height > 0 && (
        <Room
          scale={scale}
          view={lists.view}
          found={tables.shown ? tableRows[0] : undefined}
          end={endOf(placed, scale)}
        >
          {placed.map((table) => (
            <PlacedTable key={table.id} table={table} scale={scale} restaurant={restaurant} onMenu={setShown} />
          ))}
        </Room>
      )}
      <Portal>
        <TableMenu table={shown} restaurant={restaurant} sale={sale} onClose={() => setShown(null)} />
      </Portal>
    </View>
  );
});

interface RoomProps {
  scale: number;
  /** How far it is scrolled, kept for the next time. */
  view: OpenOrders['view'];
  /** The first of the tables that were searched for: it would stand out of sight, and the room look empty. */
  found?: RestaurantTable;
  /** Where the last tables stand. */
  end: { x: number; y: number };
  children: ReactNode;
}

/** Wider than a phone, and on one held sideways higher too. It is drawn anew for each search. */
function Room({ scale, view, found, end, children }: RoomProps) {
  const down = useRef<ScrollView>(null);
  const across = useRef<ScrollView>(null);
  // Copied from view, because scrolling writes into that same object. Kept in state, so the
  // starting point doesn't move with later renders.
  const [start] = useState(
    found ? { x: place(found.left_position, scale), y: place(found.top_position, scale) } : { ...view },
  );
  // Both scroll views are set once per mount, without animation, so the room appears where it was
  // left or at the table found.
  useEffect(() => {
    down.current?.scrollTo({ y: start.y, animated: false });
    across.current?.scrollTo({ x: start.x, animated: false });
  }, [start]);
  // A ref, as a new size needs no redraw by itself; look() decides whether the arrows change.
  const area = useRef({ width: 0, height: 0 });
  const [more, setMore] = useState({ beside: false, below: false });
  // A phone may show a few tables as if they were all.
  const look = () => {
    // With the last table at 900, an offset of 0 and a width of 400, the arrow shows. At an offset
    // of 520 the right edge is at 920, and it goes away.
    const beside = end.x > view.x + area.current.width;
    const below = end.y > view.y + area.current.height;
    // State is set only when an arrow changes. As look runs after each render, setting it every
    // time would never come to rest.
    if (beside !== more.beside || below !== more.below) setMore({ beside, below });
  };
  // Without a list of dependencies, because tables may come, go or move with any render.
  useEffect(look);
  // The outer view scrolls up and down and is the one measured; the inner one scrolls sideways.
  // Each writes its own offset into view, so one direction never overwrites the other. An arrow
  // moves on by half the visible size, which keeps some of the tables just seen in sight.
  return (
    <>
      <ScrollView
        ref={down}
        scrollEventThrottle={100}
        onLayout={({ nativeEvent }) => {
          area.current = nativeEvent.layout;
          look();
        }}
        onScroll={({ nativeEvent }) => {
          view.y = nativeEvent.contentOffset.y;
          look();
        }}
      >
        <ScrollView
          ref={across}
          horizontal
          scrollEventThrottle={100}
          onScroll={({ nativeEvent }) => {
            view.x = nativeEvent.contentOffset.x;
            look();
          }}
        >
          <View style={{ width: WIDTH * scale, height: HEIGHT * scale }}>{children}</View>
        </ScrollView>
      </ScrollView>
      {more.beside && (
        <Further
          label="Ver las mesas de la derecha"
          icon="chevron-right"
          style={styles.beside}
          onPress={() => across.current?.scrollTo({ x: view.x + area.current.width / 2 })}
        />
      )}
      {more.below && (
        <Further
          label="Ver las mesas de abajo"
          icon="chevron-down"
          style={styles.below}
          onPress={() => down.current?.scrollTo({ y: view.y + area.current.height / 2 })}
        />
      )}
    </>
  );
}

interface FurtherProps {
  label: string;
  icon: IconName;
  style: ViewStyle;
  onPress: () => void;
}

/** Tells of tables that are out of sight, and leads to them. */
const Further = ({ label, icon, style, onPress }: FurtherProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.further, style, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={32} color="white" />
  </Pressable>
);

/** The middle of the tables that stand furthest to the right and furthest down. */
const endOf = (tables: readonly RestaurantTable[], scale: number): RoomProps['end'] => {
  // Middles are used because a table turned about its centre keeps its middle, while its edges
  // move. A table seen by more than half also needs no arrow.
  const middles = tables.map(({ type, left_position, top_position }) => {
    const { width, height } = dimensionsOf(type, scale);
    return { x: at(left_position, scale) + width / 2, y: at(top_position, scale) + height / 2 };
  });
  // With no tables placed, Math.max gives -Infinity, which lies beyond no edge, so no arrow
  // appears.
  return { x: Math.max(...middles.map(({ x }) => x)), y: Math.max(...middles.map(({ y }) => y)) };
};

/** A table without a position stands in the corner. */
const at = (position: Value, scale: number): number => (decimal(position) || 0) * scale;

/** With some room before it. */
const place = (position: Value, scale: number): number => Math.max(0, at(position, scale) - 40);

interface PlacedProps {
  table: RestaurantTable;
  scale: number;
  restaurant: Restaurant;
  onMenu: (table: RestaurantTable) => void;
}

/**
 * Asks for each table whether it is the handled one, and passes the answer on as a plain boolean.
 * When the choice moves, the drawing below is repeated only for tables whose frame changes.
 */
const PlacedTable = observer(function PlacedTable({ table, scale, restaurant, onMenu }: PlacedProps) {
  return (
    <Placed
      table={table}
      scale={scale}
      framed={restaurant.isHandled(table)}
      onPress={restaurant.selectTable}
      onMenu={onMenu}
    />
  );
});

interface PlaceProps extends Omit<PlacedProps, 'restaurant'> {
  framed: boolean;
  onPress: (table: RestaurantTable) => void;
}

/**
 * memo compares the props one by one, so it depends on onPress and onMenu staying the same
 * functions between renders.
 */
const Placed = memo(function Placed({ table, scale, framed, onPress, onMenu }: PlaceProps) {
  const { width, height, label } = dimensionsOf(table.type, scale);
  const name = tableName(table);
  // The whole box is turned, with its label and menu button. The label reaches past the table by
  // half of the extra width on each side, so a long name fits a small table. The menu button comes
  // after the table's own button and beside it, not inside, so it lies on top and its tap doesn't
  // take the table. A name that differs from table.name is set in italics.
  return (
    <View
      style={{
        position: 'absolute',
        left: at(table.left_position, scale),
        top: at(table.top_position, scale),
        width,
        height,
        transform: [{ rotate: `${decimal(table.rotate) || 0}deg` }],
      }}
    >
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={spoken(name, isSet(table.has_order) ? 'Ocupada' : 'Disponible')}
        onPress={() => onPress(table)}
        style={({ pressed }) => [StyleSheet.absoluteFill, pressed && CommonStyles.pressed]}
      >
        <TableShape table={table} scale={scale} framed={framed} />
        <View style={[styles.label, { left: -label / 2, right: -label / 2 }]}>
          <Text style={[styles.name, lettersAt(scale), name !== table.name && styles.passing]} numberOfLines={2}>
            {name}
          </Text>
        </View>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Opciones de ${name}`}
        onPress={() => onMenu(table)}
        hitSlop={MENU_SLOP}
        style={({ pressed }) => [styles.menu, pressed && CommonStyles.pressed]}
      >
        <Icon name="menu" size={16} color="white" />
      </Pressable>
    </View>
  );
});

/** They grow with the tables, and stay readable on a phone. */
function lettersAt(scale: number) {
  // Scale 0.9 gives 9.9 and is raised to 13; scale 1.5 gives 16.5, rounded to 17; anything above
  // 22 is cut to 22.
  const fontSize = Math.round(Math.min(22, Math.max(13, 11 * scale)));
  return { fontSize, lineHeight: fontSize + 2 };
}

interface MenuProps extends Props {
  table: RestaurantTable | null;
  onClose: () => void;
}

const TableMenu = observer(function TableMenu({ table, restaurant, sale, onClose }: MenuProps) {
  // Closes the menu before the action, so that whatever the action opens doesn't meet the menu
  // still up. The table is the one from this render, so closing doesn't lose it.
  const then = (action: (table: RestaurantTable) => unknown) => () => {
    onClose();
    if (table) void action(table);
  };
  const select = then(restaurant.selectTable);
  // While assigning, undefined takes the new name away from both the card and the entries.
  const rename = restaurant.assigning ? undefined : then(restaurant.rename);
  const remove = then(({ order_id }) => restaurant.remove('¿Está seguro de eliminar la orden?', order_id));
  // Renaming and cancelling concern the order, so both entries need an occupied table.
  const occupied = isSet(table?.has_order);
  // The dialog stays mounted and is visible as long as a table is set. Cancelling an order also
  // needs the user's permission.
  return (
    <DialogCard visible={table !== null} title={table?.name ?? ''} onClose={onClose}>
      {table && <TableCard table={table} money={sale.money} onSelect={select} onRename={rename} />}
      <Entry label="Seleccionar mesa" icon="gesture-tap" onPress={select} />
      {occupied && rename && <Entry label="Editar nombre" icon="note-edit-outline" onPress={rename} />}
      {occupied && getPermission('deleterestorderstotable') && (
        <Entry label="Anular orden" icon="room-service-outline" color={Ink.stop} onPress={remove} />
      )}
    </DialogCard>
  );
});

interface EntryProps {
  label: string;
  icon: IconName;
  color?: string;
  onPress: () => void;
}

/**
 * One line of the menu. Icon and text share the colour, so an entry in Ink.stop stands out as a
 * whole.
 */
const Entry = ({ label, icon, color = Ink.soft, onPress }: EntryProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    onPress={onPress}
    style={({ pressed }) => [styles.entry, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={26} color={color} />
    <Text style={[CommonStyles.text, { color }]}>{label}</Text>
  </Pressable>
);

/** The button lies on the table: its target must not reach into the middle. */
const MENU_SLOP = { top: 10, right: 10, bottom: 2, left: 2 };

/**
 * An arrow is 44 across, 32 for its icon and 6 of padding on each side; the margin of -22
 * therefore centres it on its edge, and the radius of 22 makes it round. The menu button is 26
 * across and sticks out by 8 at the table's corner. With its slop it answers over 38, mostly
 * outwards.
 */
const styles = StyleSheet.create({
  area: { flex: 1, backgroundColor: Palette.background },
  further: { position: 'absolute', padding: 6, borderRadius: 22, backgroundColor: 'rgba(0, 0, 0, 0.55)' },
  beside: { right: 4, top: '50%', marginTop: -22 },
  below: { bottom: 4, left: '50%', marginLeft: -22 },
  label: { position: 'absolute', top: 0, bottom: 0, alignItems: 'center', justifyContent: 'center' },
  name: { fontWeight: '600', textAlign: 'center', color: 'black' },
  passing: { color: '#3d3d3d', fontStyle: 'italic' },
  menu: {
    position: 'absolute',
    top: -8,
    right: -8,
    width: 26,
    height: 26,
    borderRadius: 13,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.primary,
  },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: 54,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: Palette.divider,
  },
});
