/*
 * Lets the user set the price and quantity of one job, with a listed price or one typed by hand. A
 * single JobPrice holds the state of the form; the screen draws it and passes touches on, and
 * observer redraws what has changed. Listed prices and the free price share the same Row, so
 * choosing looks alike, and the fields for a free price appear only while that one is on. Saving
 * and leaving go through JobPrice as well.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import type { JobPriceOption } from '../../api/workshop/records';
import type { SceneInputs } from '../../core/scenes';
import { amountText, shownQuantity, textOf } from '../../core/shown';
import { EmptyState } from '../../ui/EmptyState';
import { AmountField } from '../../ui/Field';
import { FormScreen, Place } from '../../ui/FormScreen';
import { Icon } from '../../ui/Icon';
import { Ink, Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import { Toggle, ToggleRow } from '../../ui/Toggle';
import { FiguresFoot, PriceFields } from '../PriceFields';
import { JobPrice } from './JobPrice';

export default observer(function ServicePriceScreen({ service_item, order }: SceneInputs['servicePrice']) {
  // The initializer runs once per mount, so typed figures survive redraws. Several methods are
  // passed on without an arrow, such as back and typeQuantity, so JobPrice must keep them bound to
  // itself.
  const [price] = useState(() => new JobPrice(service_item, order));
  // A null value means nothing has come yet, an empty list means there are no prices. The first
  // shows the spinner unless loading failed; the second shows the notice, which offers a retry
  // only after a failure. The free price stands below in all these cases.
  const { options } = price;
  // React takes what start returns as the cleanup of the effect, so it may return a function or
  // nothing, but no promise.
  useEffect(() => price.start(), [price]);
  return (
    <FormScreen
      title={textOf(service_item.name).toUpperCase()}
      twoLines
      form={price.form}
      required={false}
      onBack={price.back}
      onSave={() => void price.save()}
      sum={<FiguresFoot figures={price.figures} />}
    >
      <Text style={styles.heading}>Lista de precios</Text>
      {options.value === null && !options.failed && (
        <ActivityIndicator size="large" color={Palette.main} style={styles.waiting} />
      )}
      {(options.failed || options.value?.length === 0) && (
        <EmptyState
          icon="cash-remove"
          text="No hay precios que mostrar"
          onRetry={options.failed ? () => void options.start() : undefined}
        />
      )}
      {options.value?.map((option) => (
        <Option key={option.id} option={option} price={price} />
      ))}
      <Row chosen={price.other} label="Otro precio" onPress={price.toggleOther}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>Otro precio</Text>
      </Row>
      {price.other && <PriceFields pair={price.pair} />}
      <View style={CommonStyles.columns}>
        <Place name="quantity" half>
          <AmountField
            label="Cantidad"
            icon="counter"
            placeholder="Cantidad"
            value={shownQuantity(price.quantity)}
            error={price.missing}
            onChangeText={price.typeQuantity}
          />
        </Place>
        <View style={CommonStyles.column} />
      </View>
    </FormScreen>
  );
});

/**
 * Asks isChosen inside its own observer, so a new choice can redraw the rows it touches without
 * the whole list.
 */
const Option = observer(function Option({ option, price }: { option: JobPriceOption; price: JobPrice }) {
  const amount = amountText(option.price);
  return (
    <Row chosen={price.isChosen(option)} label={amount} onPress={() => price.choose(option)}>
      <Icon name="cash" color={Ink.soft} />
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.textBold}>{amount}</Text>
        <Text style={styles.net}>{amountText(option.price_iva)}</Text>
      </View>
    </Row>
  );
});

interface RowProps {
  chosen: boolean;
  label: string;
  /**
   * Takes no value: the owner of the choice decides what a press leads to.
   */
  onPress: () => void;
  children: ReactNode;
}

/**
 * Border and toggle follow the same flag, so they cannot disagree.
 */
const Row = ({ chosen, label, onPress, children }: RowProps) => (
  <ToggleRow style={[styles.row, chosen && styles.chosen]}>
    {children}
    <Toggle label={label} value={chosen} onChange={onPress} />
  </ToggleRow>
);

const styles = StyleSheet.create({
  heading: { fontSize: 17, fontWeight: 'bold', color: Ink.soft, marginBottom: 8 },
  waiting: { height: 100 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 60,
    marginBottom: 10,
    paddingHorizontal: 12,
    borderWidth: 1.5,
    borderColor: Palette.divider,
    borderRadius: 10,
  },
  chosen: { borderColor: Palette.main },
  net: { fontSize: 15, color: Ink.go },
});
