/*
 * Draws the page that `reception` names as current and hands the user's actions back to it: step
 * taps, going back, authorizing and going on. The frame keeps no state of its own; `observer`
 * redraws it when observable values read during render change. The component comes from `views`
 * and its page object from `places`, both looked up by the same `name`, which is what keeps the
 * two matched.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentType, type ReactElement, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { RepairOrder } from '../../api/workshop/records';
import { useBackButton } from '../../platform/backButton';
import { guardWork } from '../../platform/unsavedWork';
import { Button } from '../../ui/Button';
import { HeaderBar } from '../../ui/HeaderBar';
import { Ink, Palette } from '../../ui/palette';
import { StepBar } from '../../ui/StepBar';
import { CommonStyles } from '../../ui/styles';
import { numbered } from '../order';
import type { Place, Reception } from './Reception';

/** What the component of a page is given: the order that all pages share, and its own class. */
export interface PageProps<Own = object> {
  order: RepairOrder;
  page: Own;
}

/** The component of each page. */
type Views<Places extends Record<string, Place>> = {
  /**
   * Ties each component to the `page` type of the place with the same key, so leaving a place
   * without a component is a type error.
   */
  [Name in keyof Places]: ComponentType<PageProps<Places[Name]['page']>>;
};

interface Props<Places extends Record<string, Place>> {
  reception: Reception<Places>;
  views: Views<Places>;
}

/** The order's number, the steps, the page on show, and on the last one the way on. */
export const ReceptionFrame = observer(function ReceptionFrame<Places extends Record<string, Place>>({
  reception,
  views,
}: Props<Places>) {
  const { order, names, position, name, places, last, open } = reception;
  const { bottom } = useSafeAreaInsets();
  useEffect(() => reception.show(), [reception]);
  // The guard's answer is a constant `true`, whatever has or hasn't been typed, and the empty list
  // keeps it from being set up again on each redraw.
  useEffect(() => guardWork(() => true), []);
  // Shared by the header and the back button. It returns `true` at once, without waiting for
  // `reception.back()` or telling its outcome.
  const back = () => {
    void reception.back();
    return true;
  };
  useBackButton(back);
  // TypeScript can't see that `views[name]` and `places[name].page` belong together once `name` is
  // a variable; the cast holds because both use the same key.
  const PageView = views[name] as ComponentType<PageProps>;
  // `key={name}` mounts a page afresh on each change of step, so local state never carries over.
  // The foot adds the bottom inset to its own 10: an inset of 34 gives 44.
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={numbered('No. ', order)} onBack={back} />
      <View style={styles.steps}>
        <StepBar steps={names} at={position} onSelect={reception.select} />
      </View>
      <View style={CommonStyles.fill}>
        <PageView key={name} order={order} page={places[name].page} />
      </View>
      {last && (
        <View style={[styles.foot, { paddingBottom: 10 + bottom }]}>
          {open ? (
            <Button
              label="Autorizar recepción"
              icon="check"
              color={Ink.go}
              onPress={() => void reception.authorize()}
            />
          ) : (
            <Button label="Continuar reparación" icon="wrench" onPress={() => void reception.goOn()} />
          )}
        </View>
      )}
    </View>
  );
}) as <Places extends Record<string, Place>>(props: Props<Places>) => ReactElement;

const styles = StyleSheet.create({
  steps: { paddingTop: 8, backgroundColor: 'white', borderBottomWidth: 1, borderBottomColor: Palette.divider },
  foot: { padding: 10, backgroundColor: 'white', borderTopWidth: 1, borderTopColor: Palette.divider },
});
