/*
 * Draws an order's services as cards with a badge of progress, the people on them, a state and a
 * total. OrderServices holds the list; pressing a card has it open the jobs of that service, and
 * onSaved calls its reload to fetch the figures anew. The badge and the state are both worked out
 * from the service's counts, by separate functions that have to agree on what finished means.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { decimal, whole } from '../../api/answers';
import { WorkshopConstants as Is } from '../../api/workshop/constants';
import type { OrderService, RepairOrder } from '../../api/workshop/records';
import { currencyFormat } from '../../core/money';
import { Avatar } from '../../ui/Avatar';
import { inkOnWhite } from '../../ui/contrast';
import { ListScreen } from '../../ui/ListScreen';
import { Ink, Palette } from '../../ui/palette';
import { spoken } from '../../ui/spoken';
import { CommonStyles, linesFor } from '../../ui/styles';
import { orderTitle } from '../order';
import { OrderServices } from './OrderServices';
import { StateLine } from './StateLine';
import { FINISHED, NAMELESS, PENDING, type State, WORKING } from './state';
import { peopleWord, type Trade } from './trade';

/** The services that an order can have, each with what is done of it. */
export function OrderServicesScreen({ order, trade }: { order: RepairOrder; trade: Trade }) {
  // Kept for the life of the screen, along with the services already fetched; redrawing doesn't
  // ask for them again.
  const [services] = useState(() => new OrderServices(order, trade));
  return (
    <ListScreen
      title={orderTitle(order)}
      search
      cards
      list={services.list}
      onSaved={services.reload}
      returns={{ refresh: 1, action: Is.ACTION_SERVICE_ITEM }}
      keyOf={({ id }) => id}
      icon="car-wrench"
      empty="No hay servicios que mostrar"
      renderRow={(service) => <Card service={service} services={services} />}
    />
  );
}

/** How many of its jobs are done, or how many were only looked at. */
function badgeOf(service: OrderService): { text: string; color: string } | undefined {
  // Missing or unreadable counts become 0, so the comparisons below work on plain numbers.
  const [repairs, done, reviews, observations] = [
    service.total_to_repair,
    service.total_end,
    service.total_review,
    service.total_observations,
  ].map((amount) => whole(amount) || 0);
  // Repairs take precedence over things merely looked at. With 3 to repair, 1 done shows "1 / 3"
  // in the danger colour and 3 done shows "3" in the success colour.
  if (repairs > 0) {
    return done === repairs
      ? { text: `${done}`, color: Palette.success }
      : { text: `${done} / ${repairs}`, color: Palette.danger };
  }
  // Observations count only when there are no reviews; the two are not added up. Reviews 0 and
  // observations 2 show "2", while zero in both gives no badge.
  const seen = reviews > 0 ? reviews : observations;
  return seen > 0 ? { text: `${seen}`, color: Palette.warning } : undefined;
}

/**
 * Undefined means that there is no state to show. For repairs and done, 3 and 0 give PENDING, 3
 * and 1 WORKING, 3 and 3 FINISHED, and 0 and 0 nothing.
 */
function stateOfService(service: OrderService): State | undefined {
  const repairs = whole(service.total_to_repair) || 0;
  const done = whole(service.total_end) || 0;
  // Comes before the test for zero repairs, so 0 to repair with 2 done still counts as WORKING.
  if (repairs !== done && done > 0) return WORKING;
  if (repairs === 0) return undefined;
  return repairs === done ? FINISHED : PENDING;
}

/**
 * Unlike the cards of the jobs, this is no observer: new figures arrive with a reloaded list, not
 * by changing a service in place.
 */
function Card({ service, services }: { service: OrderService; services: OrderServices }) {
  const { name, list_mechanic, total_price } = service;
  const people = list_mechanic ?? [];
  const badge = badgeOf(service);
  const state = stateOfService(service);
  // Compared with 0 where it is used, and not tested by itself: a bare 0 in a condition would be
  // rendered as text outside a Text, which React Native refuses.
  const total = decimal(total_price) || 0;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spoken(name || NAMELESS, badge?.text, total !== 0 && currencyFormat(total))}
      onPress={() => services.open(service)}
      style={({ pressed }) => [CommonStyles.card, styles.card, pressed && CommonStyles.pressed]}
    >
      <View style={styles.line}>
        <Text style={[CommonStyles.textBold, CommonStyles.fill]}>{name || NAMELESS}</Text>
        {badge && <Text style={[styles.badge, { backgroundColor: inkOnWhite(badge.color) }]}>{badge.text}</Text>}
      </View>
      {people.length > 0 && (
        <>
          <Text style={styles.heading}>{peopleWord(services.trade, people.length)}</Text>
          <View style={styles.people}>
            {people.map((person, position) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two may have one name, and they keep no state
              <View key={position} style={styles.person}>
                <Avatar folder="" file={person.photo_url} name={person.name} size={40} round />
                <Text style={styles.personName} numberOfLines={linesFor(2)}>
                  {person.name}
                </Text>
              </View>
            ))}
          </View>
        </>
      )}
      {(state || total !== 0) && (
        <View style={[styles.line, styles.foot]}>
          <View style={styles.state}>{state && <StateLine state={state} />}</View>
          {total !== 0 && <Text style={CommonStyles.textBold}>Total: {currencyFormat(total)}</Text>}
        </View>
      )}
    </Pressable>
  );
}

/**
 * In the foot, the state's box grows and is drawn even when empty, which keeps the total at the
 * right edge when a service has a price but no state.
 */
const styles = StyleSheet.create({
  card: { flex: 1, minHeight: 64, marginTop: 10, marginHorizontal: 8, padding: 12, gap: 8, justifyContent: 'center' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  // A large total goes below the state.
  foot: { flexWrap: 'wrap', rowGap: 4 },
  state: { flexGrow: 1 },
  badge: {
    minWidth: 30,
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: 15,
    overflow: 'hidden',
    textAlign: 'center',
    fontSize: 15,
    fontWeight: 'bold',
    color: 'white',
  },
  heading: { fontSize: 15, color: Ink.faint },
  people: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  person: { width: 92, alignItems: 'center', gap: 2 },
  personName: { fontSize: 13, textAlign: 'center', color: Ink.soft },
});
