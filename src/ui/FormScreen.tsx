import { observer } from 'mobx-react-lite';
import {
  createContext,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useMemo,
  useRef,
} from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Form } from '../core/Form';
import type { Load } from '../core/Load';
import { useBackButton } from '../platform/backButton';
import { guardWork } from '../platform/unsavedWork';
import { AmountField, Field, type FieldProps } from './Field';
import { HeaderBar, HeaderButton } from './HeaderBar';
import { Icon } from './Icon';
import { KeyboardRoom } from './KeyboardRoom';
import { LoadingOrFailed } from './ListView';
import { Ink, Palette } from './palette';
import { SelectField, type SelectProps } from './SelectField';
import { CommonStyles, searchedList } from './styles';

type AnyForm = Pick<Form<object>, 'attempts' | 'marks' | 'locked' | 'saved' | 'renew'>;

/** The views of a form's fields, by name, for the way to the first one that is wrong. */
const Places = createContext<Map<string, RefObject<View | null>> | undefined>(undefined);

interface ScreenProps {
  title: string;
  /** A phone has no room for all of a long title in one line. */
  twoLines?: boolean;
  form: AnyForm;
  onBack: () => void;
  /** Without it the form can't be saved for now, such as while its record is on the way. */
  onSave?: () => void;
  save?: string;
  /** Says on top what the little stars mean. */
  required?: boolean;
  /** Which part of a form with tabs is shown: each begins at its top. */
  tab?: number;
  /** Between the header and the fields, such as the choice of a company. */
  bar?: ReactNode;
  /** Stays in sight below the fields. */
  footer?: ReactNode;
  /** The same above the keyboard, for what follows from the typing. */
  sum?: ReactNode;
  /** Loaded when the screen opens: before it is there nothing can be filled or saved. */
  load?: Pick<Load<unknown>, 'value' | 'failed' | 'start'>;
  /** Shown in place of the fields until they can be filled. */
  waiting?: ReactNode;
  children?: ReactNode;
}

/** A form as a whole screen: "Atras" asks, "Guardar" sends once, and what is wrong is scrolled to. */
export const FormScreen = observer(function FormScreen({
  title,
  twoLines,
  form,
  onBack,
  onSave,
  save = 'Guardar',
  required = true,
  tab,
  bar,
  footer,
  sum,
  load,
  waiting,
  children,
}: ScreenProps) {
  const ready = !load || load.value !== null;
  const filled = ready && !waiting;
  useEffect(() => void load?.start(), [load]);
  useEffect(() => {
    if (filled) void form.renew();
  }, [form, filled]);
  useBackButton(() => {
    onBack();
    return true;
  });
  useEffect(() => guardWork(() => !form.saved), [form]);
  return (
    <View style={styles.screen}>
      <HeaderBar title={title} onBack={onBack} twoLines={twoLines}>
        {onSave && ready && <HeaderButton label={save} icon="content-save" onPress={onSave} disabled={form.locked} />}
      </HeaderBar>
      {bar}
      {!ready && <LoadingOrFailed failed={load.failed} onRetry={() => void load.start()} />}
      {ready &&
        (waiting || (
          <FormBody key={tab} form={form} required={required} sum={sum}>
            {children}
          </FormBody>
        ))}
      {ready && footer}
    </View>
  );
});

interface BodyProps {
  form: AnyForm;
  required?: boolean;
  sum?: ReactNode;
  children: ReactNode;
}

/** The scrolling part, also for a form inside a dialog that does not scroll by itself. */
export const FormBody = observer(function FormBody({ form, required = false, sum, children }: BodyProps) {
  const { bottom } = useSafeAreaInsets();
  const scroll = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const places = useMemo(() => new Map<string, RefObject<View | null>>(), []);
  const { attempts } = form;
  useEffect(() => {
    if (!attempts || !content.current) return;
    const marked = Object.keys(form.marks).map((name) => places.get(name)?.current);
    let first = Number.POSITIVE_INFINITY;
    for (const view of marked) {
      view?.measureLayout(content.current, (_left, top) => {
        first = Math.min(first, top);
        scroll.current?.scrollTo({ y: Math.max(0, first - 24), animated: true });
      });
    }
  }, [attempts, form, places]);
  return (
    <KeyboardRoom style={CommonStyles.fill}>
      <ScrollView ref={scroll} {...searchedList} style={styles.scroll}>
        <View ref={content} style={[styles.body, { paddingBottom: 32 + bottom }]}>
          {required && <RequiredNote />}
          <Places value={places}>{children}</Places>
        </View>
      </ScrollView>
      {sum}
    </KeyboardRoom>
  );
});

export const RequiredNote = () => (
  <View style={styles.note}>
    <Icon name="alert-circle-outline" size={20} color={Ink.soft} />
    <Text style={styles.noteText}>
      Los espacios marcados con (<Text style={styles.star}> * </Text>) son requeridos
    </Text>
  </View>
);

/** Makes a part of a form findable by the name of its field. */
export function Place({ name, half, children }: { name: string; half?: boolean; children: ReactNode }) {
  const places = useContext(Places);
  const view = useRef<View>(null);
  useEffect(() => {
    places?.set(name, view);
    return () => void places?.delete(name);
  }, [places, name]);
  return (
    <View ref={view} style={half && CommonStyles.column} collapsable={false}>
      {children}
    </View>
  );
}

/** Names of the fields that hold texts. */
type TextKey<Values> = { [Key in keyof Values]: Values[Key] extends string ? Key : never }[keyof Values] & string;

interface FormFieldProps<Values extends object>
  extends Omit<FieldProps, 'value' | 'onChangeText' | 'error' | 'placeholder'> {
  form: Form<Values>;
  name: TextKey<Values>;
  /** `true` repeats the label. */
  placeholder?: string | true;
  /** Takes an amount, with a comma or a point. */
  amount?: boolean;
  /** Stands beside its neighbour where both fit, inside `CommonStyles.columns`. */
  half?: boolean;
  /** For a rule that goes with the typing; otherwise the text goes into the form as it is. */
  onChangeText?: (text: string) => void;
}

/** A text of a form. */
export const FormField = observer(function FormField<Values extends object>(props: FormFieldProps<Values>) {
  const { form, name, amount, half, placeholder, onChangeText, ...field } = props;
  const Input = amount ? AmountField : Field;
  return (
    <Place name={name} half={half}>
      <Input
        {...field}
        placeholder={placeholder === true ? field.label : placeholder}
        value={String(form.values[name] ?? '')}
        error={form.marks[name]}
        onFocus={() => form.touch(name)}
        onBlur={() => form.release(name)}
        onChangeText={onChangeText ?? ((text) => form.set(name, text as Values[typeof name]))}
      />
    </Place>
  );
}) as <Values extends object>(props: FormFieldProps<Values>) => ReactElement;

/** Names of the fields that hold a position in a list. */
type IndexKey<Values> = { [Key in keyof Values]: Values[Key] extends number | null ? Key : never }[keyof Values] &
  string;

interface FormSelectProps<Values extends object, Item> extends Omit<SelectProps<Item>, 'index' | 'error' | 'onSelect'> {
  form: Form<Values>;
  name: IndexKey<Values>;
  half?: boolean;
  onSelect?: (position: number) => void;
}

/** A choice of a form, kept as its position in the list. */
export const FormSelect = observer(function FormSelect<Values extends object, Item extends { name: string }>(
  props: FormSelectProps<Values, Item>,
) {
  const { form, name, half, onSelect, ...field } = props;
  return (
    <Place name={name} half={half}>
      <SelectField
        {...field}
        index={form.values[name] as number | null}
        error={form.marks[name]}
        onSelect={onSelect ?? ((position) => form.set(name, position as Values[typeof name]))}
      />
    </Place>
  );
}) as <Values extends object, Item extends { name: string }>(props: FormSelectProps<Values, Item>) => ReactElement;

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  scroll: { backgroundColor: 'white' },
  body: { width: '100%', maxWidth: 1000, alignSelf: 'center', padding: 16 },
  note: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    padding: 10,
    marginBottom: 16,
    borderRadius: 8,
    backgroundColor: Palette.alert_info,
  },
  noteText: { flex: 1, fontSize: 15, color: Ink.soft },
  star: { color: Palette.danger, fontWeight: 'bold' },
});
