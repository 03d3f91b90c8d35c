/*
 * Draws the editor of a company's invoice or proforma template. One Templates object holds the
 * state, and the observer components redraw when what they read from it changes. Mounting starts
 * the loading; the editor stands in place of the loading or failed view while a setting is there
 * and no change of company is under way. Both ways of going back lead through the same question
 * about unsaved changes.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useBackButton } from '../platform/backButton';
import { guardWork } from '../platform/unsavedWork';
import { CompanyBar } from '../ui/CompanyBar';
import { HeaderBar, HeaderButton } from '../ui/HeaderBar';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { LoadingOrFailed } from '../ui/ListView';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles, searchedList } from '../ui/styles';
import { BottomTabStrip } from '../ui/TabStrip';
import { TemplateOptionRow } from './TemplateOptionRow';
import { TemplatePreview } from './TemplatePreview';
import { Templates } from './Templates';

/**
 * The order is the meaning: tab_index 0 shows the options and 1 the preview, as Editor compares
 * them.
 */
const TABS = [
  { icon: 'cog', title: 'Configuración' },
  { icon: 'receipt', title: 'Vista previa' },
] as const;

/**
 * The route's invoice_type is read at the first render, so the same mounted screen does not follow
 * a later change of it.
 */
export default observer(function TemplatesScreen({ invoice_type }: { invoice_type: 1 | 2 }) {
  const [screen] = useState(() => new Templates(invoice_type));
  const { records } = screen;
  // With void the effect returns nothing; React would otherwise take the promise for a cleanup
  // function.
  useEffect(() => void records.start(), [records]);
  // A function is handed over, so touched is read when it is asked for. It is not observable, and
  // a plain value would stay at the false of the first render.
  useEffect(() => guardWork(() => screen.touched), [screen]);
  // The answer has to be given at once, while back() may wait for a question. True holds the
  // platform's own step back, and back() leaves by itself once that is agreed to.
  useBackButton(() => {
    void screen.back();
    return true;
  });
  return (
    <View style={CommonStyles.screen}>
      <HeaderBar title={screen.title} onBack={() => void screen.back()}>
        {screen.can_save && (
          <HeaderButton label="Guardar" icon="content-save" onPress={() => void screen.addPrinterSetting()} />
        )}
      </HeaderBar>
      <CompanyBar index={records.filter.company_index} onSelect={(index) => void screen.selectCompany(index)} />
      {screen.setting && !records.changing ? (
        <Editor screen={screen} />
      ) : (
        <LoadingOrFailed failed={records.failed} onRetry={() => void records.start()} />
      )}
    </View>
  );
});

/** Where there is room the paper stands beside its options; on a phone each has its tab. */
const Editor = observer(function Editor({ screen }: { screen: Templates }) {
  const { wide } = useShape();
  const { tab_index } = screen;
  return (
    <>
      <View style={styles.sides}>
        {/* Not taken away: whoever comes back from the paper finds the option that he was at. */}
        <View style={wide || tab_index === 0 ? CommonStyles.fill : styles.away}>
          <Options screen={screen} />
        </View>
        {(wide || tab_index === 1) && (
          <View style={CommonStyles.fill}>
            <TemplatePreview screen={screen} />
          </View>
        )}
      </View>
      {!wide && <BottomTabStrip index={tab_index} data={TABS} onSelect={screen.selectTab} />}
    </>
  );
});

/**
 * The position counts from 1 here as in numberOf, so a row and its place on the paper carry the
 * same number.
 */
const Options = ({ screen }: { screen: Templates }) => (
  <KeyboardRoom style={CommonStyles.fill}>
    <ScrollView {...searchedList} style={styles.options} contentContainerStyle={styles.rows}>
      {screen.options.map((option, position) => (
        <TemplateOptionRow key={option.flag} screen={screen} option={option} number={position + 1} />
      ))}
    </ScrollView>
  </KeyboardRoom>
);

const styles = StyleSheet.create({
  sides: { flex: 1, flexDirection: 'row' },
  away: { display: 'none' },
  options: { backgroundColor: Palette.light },
  rows: { padding: 10, paddingBottom: 32, gap: 8 },
});
