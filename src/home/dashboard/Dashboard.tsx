/*
 * Shows the figures of a company under a strip of tabs, as a grid of cards with counters, tenders,
 * popular items and charts. A LiveFigures object holds the state and does the asking; the screen
 * tells it when it is looked at and which tab is chosen, and as an observer it draws again when
 * the figures change. What is drawn comes from the shown getter, which has already applied the
 * user's permissions, so the cards need not filter the figures. Taps on cards go back to the same
 * object, which opens the other screens.
 */
import { useIsFocused } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { DashboardFigures, NamedTotal, PopularItem } from '../../api/home';
import { UploadPaths } from '../../api/paths';
import type { Company } from '../../api/session';
import { quantityText } from '../../core/shown';
import { EmptyState } from '../../ui/EmptyState';
import type { IconName } from '../../ui/Icon';
import { LoadingOrFailed } from '../../ui/ListView';
import { LoadingSpinner } from '../../ui/LoadingSpinner';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { useShape } from '../../ui/shape';
import { CommonStyles, linesFor } from '../../ui/styles';
import { BottomTabStrip, type Tab } from '../../ui/TabStrip';
import { BAR_CHART_HEIGHT, BarChart } from './BarChart';
import { comparesSales, counters, type TenderLine, tenders } from './cards';
import { DashboardCard, DashboardCounterCard } from './DashboardCard';
import { LiveFigures } from './LiveFigures';
import { PieChart } from './PieChart';

/**
 * The position of a tab is the index that selectTab stores and LiveFigures looks up in its RANGES,
 * so both lists must keep the same order.
 */
const TABS: Tab[] = [
  { icon: 'calendar-today', title: 'Hoy' },
  { icon: 'calendar-week', title: 'Esta semana' },
  { icon: 'calendar-month', title: 'Este mes' },
];

/** How the business of a company is going: today, this week or this month. */
export const Dashboard = observer(function Dashboard({ company }: { company: Company }) {
  // The initializer function makes one LiveFigures for the life of the screen; an object built in
  // the render itself would lose its figures and timer each time.
  const [live] = useState(() => new LiveFigures());
  const seen = useIsFocused();
  // Runs again when the focus or the company changes. Coming back to the same company keeps the
  // old figures on screen while new ones are fetched.
  useEffect(() => {
    if (seen) live.show(company);
    else live.hide();
  }, [live, company, seen]);
  // Stops the timer when the screen goes away for good, which the effect above doesn't do. The
  // method can be passed bare because LiveFigures binds its methods.
  useEffect(() => live.hide, [live]);
  // Loading stays true until a first answer arrives, even after a failure, so failed has to be
  // checked as well or the retry would never show. A retry resets failed and brings the spinner
  // back. After the first answer, a change of tab keeps the strip in place and waits inside the
  // screen.
  if (live.loading && !live.failed) return <LoadingSpinner />;
  return (
    <View style={CommonStyles.screen}>
      {live.shown ? (
        <Cards live={live} figures={live.shown} currency={live.company?.currency ?? ''} />
      ) : (
        <LoadingOrFailed failed={live.failed} onRetry={live.load} />
      )}
      <BottomTabStrip index={live.tab_index} data={TABS} onSelect={live.selectTab} />
    </View>
  );
});

/** On a tablet the whole card still fits on the screen. */
const LARGEST_PIE = 440;

interface CardsProps {
  live: LiveFigures;
  figures: DashboardFigures;
  currency: string;
}

function Cards({ live, figures, currency }: CardsProps) {
  const { wide } = useShape();
  // Both pies share this width, though only the card of the best sellers measures it. It starts at
  // 1 and not 0 because PieChart divides by its diameter.
  const [pie_chart_width, setPieWidth] = useState(1);
  const compares = comparesSales();
  // Without the right to see sales this stays undefined, and the cards that get it are drawn as
  // plain views that take no tap.
  const openSales = live.seesSales ? live.openSales : undefined;
  // The flag decides whether the pending balance gets a line and counts in the total: cash has
  // four lines, credit five.
  const cash = tenders(currency, figures.total_cash_sales, false);
  const credit = tenders(currency, figures.total_credit_sales, true);
  // The placeholder gets the pie's minimum height, so the card keeps about the same size when a
  // range has no data.
  const pie = (data: NamedTotal[]) =>
    data.length ? (
      <PieChart data={data} currency={currency} side={pie_chart_width} />
    ) : (
      <Nothing icon="chart-pie" height={pie_chart_width} />
    );
  // Which counters appear depends on the edition. Each one names the field of the figures it
  // shows, and only the one for reservations can be tapped, given the permission.
  return (
    <ScrollView contentContainerStyle={styles.grid}>
      {counters().map(({ field, title, text, icon }) => (
        <DashboardCounterCard
          key={field}
          title={title}
          content={text}
          bottomRightText={String(figures[field])}
          imageName={icon}
          onPress={field === 'reservations' && live.seesReservations ? live.openReservations : undefined}
        />
      ))}
      <DashboardCard
        title="Total contado"
        imageName="receipt-text"
        body={<TenderLines lines={cash.lines} />}
        footer={cash.total}
        onPress={openSales}
      />
      <DashboardCard
        title="Total crédito"
        imageName="receipt-text-clock"
        body={<TenderLines lines={credit.lines} />}
        footer={credit.total}
        onPress={openSales}
      />
      <DashboardCard
        title="Productos mas populares"
        imageName="package-variant-closed"
        body={<PopularList items={figures.popular_products} />}
      />
      {compares && (
        <>
          <DashboardCard
            title="Servicios mas populares"
            imageName="room-service"
            body={<PopularList items={figures.popular_services} />}
          />
          <DashboardCard
            title="Mejores vendedores"
            imageName="account-tie"
            body={
              <View onLayout={({ nativeEvent }) => setPieWidth(Math.min(LARGEST_PIE, nativeEvent.layout.width))}>
                {pie(figures.best_sellers)}
              </View>
            }
          />
          <DashboardCard
            title="Ventas por categorías"
            imageName="shape"
            body={pie(figures.sold_categories)}
            onPress={openSales}
          />
          <DashboardCard
            title="Productos más vendidos"
            imageName="package-variant-closed"
            body={
              figures.sold_products.length ? (
                <BarChart data={figures.sold_products} letters={wide ? 12 : 5} />
              ) : (
                <Nothing icon="chart-bar" height={BAR_CHART_HEIGHT} />
              )
            }
            onPress={openSales}
          />
        </>
      )}
    </ScrollView>
  );
}

const Nothing = ({ icon, height }: { icon: IconName; height?: number }) => (
  <View style={{ minHeight: height }}>
    <EmptyState icon={icon} text="No hay datos que mostrar" />
  </View>
);

/** Always as many lines as credit sales have, so that the two cards are alike. */
const TenderLines = ({ lines }: { lines: TenderLine[] }) => (
  <View style={styles.tenders}>
    {lines.map(({ label, amount }) => (
      <View key={label} style={CommonStyles.spread}>
        <Text style={styles.tender}>{label}</Text>
        <Text style={styles.amount}>{amount}</Text>
      </View>
    ))}
  </View>
);

/**
 * A total that is missing or null is shown as zero. The first item has no line above it, and an
 * empty list gives a placeholder without a minimum height.
 */
const PopularList = ({ items }: { items: PopularItem[] }) =>
  items.length ? (
    items.map(({ name, total, photo_url }, position) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: names may repeat
      <View key={position} style={[styles.popular, position > 0 && styles.parted]}>
        <Picture
          folder={UploadPaths.PRODUCT_URL}
          file={photo_url}
          fallback="package-variant-closed"
          size={44}
          style={CommonStyles.imageContainer}
        />
        <View style={CommonStyles.fill}>
          <Text style={CommonStyles.text} numberOfLines={linesFor(2)}>
            {name}
          </Text>
          <Text style={styles.quantity}>Cantidad: {quantityText(total || 0)}</Text>
        </View>
      </View>
    ))
  ) : (
    <Nothing icon="chart-pie" />
  );

/**
 * Shared by the line height of the tenders and the minimum height of their block: 5 * 28 = 140,
 * while the four lines of cash fill just 112. Change it here and both stay in step.
 */
const LINE = 28;

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, padding: 12 },
  tenders: { minHeight: 5 * LINE },
  tender: { flexShrink: 1, fontSize: 15, lineHeight: LINE, color: Ink.soft },
  amount: { flexShrink: 0, fontSize: 15, lineHeight: LINE, color: Palette.primary_text, fontVariant: ['tabular-nums'] },
  popular: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 8 },
  parted: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: Palette.divider },
  quantity: { fontSize: 14, color: Ink.faint },
});
