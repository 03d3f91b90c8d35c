/*
 * Shows the patient's history section by section, in the order given. A section whose position has
 * a WrittenList becomes a list of texts to add to and remove from; the others become questions
 * with a yes, a no and a note. Both kinds write straight into the sections handed in, so there is
 * no saving step here. For an answer to show, those sections have to be observable, since Question
 * does not make its item so.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { isSet, whole } from '../../api/answers';
import type { HistoryItem, HistorySection } from '../../api/medical';
import { Button } from '../../ui/Button';
import { CheckBox } from '../../ui/CheckBox';
import { Field } from '../../ui/Field';
import { Ink, Palette } from '../../ui/palette';
import { ChosenRow, Section } from '../../ui/Section';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import { Nothing } from '../Nothing';
import { Question, type WrittenList } from './ClinicalHistory';

/**
 * The keys of written are positions in sections, counted from 0 like those of WORDS. With lists at
 * 1 and 5, the second and the sixth section are written ones, so reordering the sections would
 * break the match.
 */
interface Props {
  sections: HistorySection[];
  written: Record<number, WrittenList>;
}

/**
 * Keyed by name, so two sections of one history can't share a name.
 */
export const ClinicalHistoryTab = ({ sections, written }: Props) =>
  sections.map((section, position) =>
    written[position] ? (
      <Written key={section.name} name={section.name} list={written[position]} />
    ) : (
      <Questions key={section.name} section={section} />
    ),
  );

const Written = observer(function Written({ name, list }: { name: string; list: WrittenList }) {
  // The list's methods are passed on without their object, which works because WrittenList binds
  // them to itself.
  const { words, typed, error, texts } = list;
  // For the button only; the keyboard's submit key calls list.add directly. Adding empties the
  // typed text, so a second call right after it would set the error and show the words for a
  // missing text.
  const add = () => {
    list.add();
    // A second tap would miss the text that the first one has taken.
    raiseShield();
  };
  return (
    <Section title={name} folds="open">
      <View style={styles.add}>
        <View style={CommonStyles.fill}>
          <Field
            placeholder={words.placeholder}
            value={typed}
            error={error}
            onChangeText={list.type}
            onSubmitEditing={list.add}
            submitBehavior="submit"
          />
        </View>
        <Button label="Agregar" icon="plus" onPress={add} />
      </View>
      {error && <Text style={styles.missing}>{words.missing}</Text>}
      {texts.map((text, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text may stand there twice, and a row keeps no state
        <ChosenRow key={index} name={text} onRemove={() => void list.remove(index)} />
      ))}
      {texts.length === 0 && <Nothing text={words.empty} />}
    </Section>
  );
});

/**
 * The same content field holds plain texts in a written section and items here. Nothing checks
 * which it is: the position alone has decided it. Missing content gives a section without rows.
 */
const Questions = observer(function Questions({ section }: { section: HistorySection }) {
  return (
    <Section title={section.name} folds="open">
      {((section.content ?? []) as HistoryItem[]).map((item) => (
        <QuestionRow key={item.name} item={item} />
      ))}
    </Section>
  );
});

const QuestionRow = observer(function QuestionRow({ item }: { item: HistoryItem }) {
  // Bound to the item of the first render. The row is keyed by name, so an item swapped for
  // another of the same name would be shown while answers still went to the old one.
  const [question] = useState(() => new Question(item));
  // "No" is compared with 0 and not taken as the mere opposite of this, so an answer other than
  // yes doesn't tick it by itself. Choosing no also empties the note, and going back to yes starts
  // with a blank one.
  const applies = isSet(item.is_selected);
  return (
    <View role="group" aria-label={item.name} style={styles.question}>
      <View style={styles.answer}>
        <Text style={[CommonStyles.text, CommonStyles.fill]}>{item.name}</Text>
        <CheckBox label="Si" checked={applies} onPress={question.yes} />
        <CheckBox label="No" checked={whole(item.is_selected) === 0} onPress={question.no} />
      </View>
      {applies && (
        <Field
          multiline
          numberOfLines={5}
          icon="pencil"
          placeholder="Observaciones"
          value={item.observation ?? ''}
          onChangeText={question.write}
        />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  missing: { fontSize: 14, color: Ink.stop, paddingHorizontal: 12, paddingBottom: 10, marginTop: -8 },
  add: { flexDirection: 'row', alignItems: 'flex-start', gap: 8, paddingHorizontal: 12, paddingTop: 12 },
  question: {
    paddingHorizontal: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: Palette.divider,
  },
  answer: { flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 56 },
});
