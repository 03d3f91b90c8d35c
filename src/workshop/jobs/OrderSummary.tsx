/*
 * Lays out one repair order as a scrolling page and hands what is done on it to a single Summary
 * object. The page creates that Summary, starts it after mounting and shares it with the banner
 * and the contact block, so these read the same gallery and order. Parts, jobs and products go
 * through Section, which turns the state of a Load into a spinner, a retry or a row of cards.
 * Page, banner, contact block and sections are MobX observers and redraw when observable data that
 * they read changes.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whole } from '../../api/answers';
import { UploadPaths } from '../../api/paths';
import type { OrderPart, RepairOrder } from '../../api/workshop/records';
import { pictureAddress } from '../../core/installation';
import type { Load } from '../../core/Load';
import { amountText, quantityText } from '../../core/shown';
import { useBackButton } from '../../platform/backButton';
import { guardWork } from '../../platform/unsavedWork';
import { Avatar } from '../../ui/Avatar';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { Icon } from '../../ui/Icon';
import { Picture } from '../../ui/Picture';
import { Palette } from '../../ui/palette';
import { useReturned } from '../../ui/returned';
import { useShape } from '../../ui/shape';
import { CommonStyles } from '../../ui/styles';
import { ClientContact } from '../ClientContact';
import { CONDITIONS } from '../conditions';
import { orderTitle } from '../order';
import { type Tile, Tiles } from './InfoTile';
import { PhotoStrip } from './PhotoStrip';
import { StateLine } from './StateLine';
import { Block, Strip, StripAction, StripCard } from './Strip';
import { Summary } from './Summary';
import { stateOf } from './state';
import type { Trade } from './trade';

interface Props {
  /**
   * The Summary keeps the order of the first render, while the title, the tiles and the painting
   * are read from this prop on each render. To show another order the page has to be mounted anew,
   * or the two would disagree.
   */
  order: RepairOrder;
  /**
   * Its observation text is both the switch and the title of the extra section, and its picture is
   * the icon of a banner without a photo.
   */
  trade: Trade;
  /** What is told of the vehicle. */
  tiles: (order: RepairOrder) => readonly Tile[];
}

/** One order on one page: vehicle, client, pictures, parts, jobs and products. */
export const OrderSummary = observer(function OrderSummary({ order, trade, tiles }: Props) {
  // The initialiser function runs on mounting only, so the Summary and the lists it holds outlive
  // re-renders. Calling the constructor directly in the argument would build a new one on each
  // render.
  const [summary] = useState(() => new Summary(order, trade));
  const { wide } = useShape();
  const { bottom } = useSafeAreaInsets();
  // The result of start() goes back to React, which takes a function there as the cleanup. It must
  // therefore never become a promise.
  useEffect(() => summary.start(), [summary]);
  // The handler is passed as a bare function, as are openParts, openServices and openProducts
  // below, so they all have to work without being called on the summary.
  useReturned<'summary' | 'summaryCarwash'>(summary.returned);
  // The check is a function so that unsent is read when the question comes up; a value taken here
  // would stay as it was on mounting.
  useEffect(() => guardWork(() => summary.gallery.photos.unsent), [summary]);
  // Header and back button share this. The work is started but not awaited, because the button
  // needs its answer at once; in React Native's convention true means that the press has been
  // dealt with.
  const back = () => {
    void summary.back();
    return true;
  };
  useBackButton(back);
  // Null, undefined and an empty text all leave the block out. The double negation below matters,
  // because React Native refuses a bare text, even an empty one, outside a Text element.
  const painting = order.straightening_painting_url;
  // On a wide screen the banner stands beside vehicle and contact, otherwise above them. Services
  // and observations are two selections that both wait for the jobs Load, so they show their
  // spinner and their retry together. The bottom padding adds the safe area to 16: an inset of 34
  // gives 50.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={orderTitle(order)} onBack={back} twoLines>
        <HeaderButton label="Finalizar" icon="clipboard-check-outline" onPress={() => void summary.finish()} />
      </HeaderBar>
      <ScrollView contentContainerStyle={[styles.page, { paddingBottom: 16 + bottom }]}>
        <View style={wide ? styles.beside : styles.below}>
          <View style={wide && CommonStyles.fill}>
            <Banner summary={summary} />
          </View>
          <View style={[styles.below, wide && CommonStyles.fill]}>
            <Block title="Vehículo">
              <Tiles tiles={tiles(order)} />
            </Block>
            <Contact summary={summary} />
          </View>
        </View>
        <Block title="Fotos">
          <PhotoStrip gallery={summary.gallery} />
        </Block>
        {!!painting && (
          <Block title="Partes Dañadas">
            <Image
              source={{ uri: pictureAddress(UploadPaths.KORVESSA_STRAIGHTENING_PAINTING, painting) }}
              resizeMode="contain"
              accessibilityLabel="Partes Dañadas"
              style={[styles.painting, wide && styles.half]}
            />
          </Block>
        )}
        <Section title="Partes" of={summary.parts} onAdd={summary.openParts}>
          {summary.parts.value?.map((part) => (
            <StripCard
              key={part.order_asset_id}
              name={part.name}
              top={<ConditionLine part={part} />}
              notes={[`Cant: ${quantityText(part.quantity)}`]}
            />
          ))}
        </Section>
        <Section title="Servicios" of={summary.jobs} onAdd={summary.openServices}>
          {summary.services.map((job) => (
            <StripCard
              key={job.order_item_id}
              name={job.name}
              top={<StateLine state={stateOf(job.status)} />}
              notes={[`Cant: ${quantityText(job.quantity)}`, `Total: ${amountText(job.total)}`]}
              onPress={() => summary.openJob(job)}
            />
          ))}
        </Section>
        {trade.observation && (
          <Section title={trade.observation} of={summary.jobs} onAdd={summary.openServices}>
            {summary.observations.map((job) => (
              <StripCard key={job.order_item_id} name={job.name} lines={4} />
            ))}
          </Section>
        )}
        <Section title="Productos" of={summary.products} onAdd={summary.openProducts}>
          {summary.products.value?.map((line) => (
            <StripCard
              key={line.order_product_id}
              name={line.description ?? line.name}
              top={
                !!line.photo_url && (
                  <Picture
                    folder=""
                    file={line.photo_url}
                    fallback="package-variant"
                    size={36}
                    style={styles.product}
                  />
                )
              }
              notes={[`Cant: ${quantityText(line.quantity)}`, `Total: ${amountText(line.total)}`]}
              onPress={() => summary.openProduct(line)}
            />
          ))}
        </Section>
      </ScrollView>
    </View>
  );
});

interface SectionProps {
  title: string;
  /**
   * Only value, failed and start() are used, so the kind of content doesn't matter; the caller
   * draws the rows.
   */
  of: Load<unknown>;
  onAdd: () => void;
  /**
   * The caller builds these even while the spinner shows, so it has to cope with a value of null
   * itself, hence the optional calls to map.
   */
  children: ReactNode;
}

/** What did not come can be asked for again; adding goes on without it. */
const Section = observer(function Section({ title, of, onAdd, children }: SectionProps) {
  // The test is for null and not for an empty list: an order without parts has loaded and gets its
  // add button. If failed is set while older rows are still there, the retry stands beside them.
  return (
    <Block title={title}>
      {of.value === null && !of.failed ? (
        <ActivityIndicator size="large" color={Palette.main} style={styles.waiting} />
      ) : (
        <Strip>
          <StripAction label="Agregar" of={title} icon="plus" onPress={onAdd} />
          {of.failed && <StripAction label="Reintentar" of={title} icon="reload" onPress={() => void of.start()} />}
          {children}
        </Strip>
      )}
    </Block>
  );
});

/** The chosen picture, with the client before it. */
const Banner = observer(function Banner({ summary }: { summary: Summary }) {
  // The client object is expected on every order; one without an id counts as no client, here and
  // in the contact block.
  const { client } = summary.order;
  const { banner, photos } = summary.gallery;
  const { stored } = photos;
  // Once the pictures have come or failed, a missing banner means that there is none to show, and
  // the trade's icon replaces the spinner.
  const waiting = stored.value === null && !stored.failed;
  // The picture comes before the client in the tree, so that avatar and name are painted over it.
  // Without a picture, a margin of 110 lifts the icon clear of the client, and the icon shrinks
  // from 140 to 110.
  return (
    <View style={[CommonStyles.card, styles.banner]}>
      {!banner && (
        <View style={!!client.id && styles.above}>
          {waiting ? (
            <ActivityIndicator size="large" color={Palette.main} />
          ) : (
            <Icon name={summary.trade.picture} size={client.id ? 110 : 140} color={Palette.divider} />
          )}
        </View>
      )}
      {!!banner && <Image source={{ uri: banner }} resizeMode="cover" style={StyleSheet.absoluteFill} aria-hidden />}
      {!!client.id && (
        <View style={styles.client}>
          <View style={styles.ring}>
            <Avatar
              folder={UploadPaths.CUSTOMER_URL}
              file={client.photo_url}
              name={client.name ?? ''}
              size={72}
              round
            />
          </View>
          <View style={styles.nameplate}>
            <Text style={styles.clientName} numberOfLines={2}>
              {client.name}
            </Text>
          </View>
        </View>
      )}
    </View>
  );
});

const Contact = observer(function Contact({ summary: { order } }: { summary: Summary }) {
  return (
    <Block title="Contacto">
      {order.client.id ? (
        <View style={styles.contact}>
          <ClientContact order={order} />
        </View>
      ) : (
        <Text style={styles.nobody}>No hay cliente</Text>
      )}
    </Block>
  );
});

const ConditionLine = ({ part }: { part: OrderPart }) => {
  // The comparison below is strict, so the status is brought to a whole number first.
  const status_id = whole(part.status_id);
  // An unknown status falls back to the third entry, so CONDITIONS must keep at least three and
  // their order matters. The name is taken out because StateLine expects it as word; the other
  // fields pass through unchanged.
  const { name: word, ...look } = CONDITIONS.find((condition) => condition.status_id === status_id) ?? CONDITIONS[2];
  return <StateLine state={{ word, ...look }} />;
};

/**
 * The ring is a circle: an avatar of 72 with 6 of padding on each side makes 84, and a radius of
 * 50 is more than half of that.
 */
const styles = StyleSheet.create({
  page: { padding: 8, gap: 10 },
  beside: { flexDirection: 'row', gap: 10 },
  below: { gap: 10 },
  waiting: { height: 120 },
  banner: {
    flexGrow: 1,
    minHeight: 250,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  above: { marginBottom: 110 },
  client: { position: 'absolute', left: 0, right: 0, bottom: 10, alignItems: 'center', gap: 4 },
  ring: { padding: 6, borderRadius: 50, backgroundColor: 'rgba(255, 255, 255, 0.6)' },
  // Padding of the text itself would show the lines that are cut off.
  nameplate: {
    maxWidth: '92%',
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  clientName: { fontSize: 17, fontWeight: 'bold', textAlign: 'center', color: 'white' },
  painting: { height: 200, marginHorizontal: 12 },
  half: { width: '50%' },
  product: { borderRadius: 6 },
  contact: { paddingHorizontal: 12 },
  nobody: { marginHorizontal: 12, padding: 12, borderRadius: 8, fontSize: 16, backgroundColor: Palette.alert_warning },
});
