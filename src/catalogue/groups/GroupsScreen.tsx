/*
 * Draws a two-level list in which a row turns into a small form while it is written in. The screen
 * keeps no state of its own: rows, open groups and drafts are read from Groups, and each tap calls
 * one of its methods. Because the components are observers, they redraw when those methods change
 * something. For each row a draft is looked up first, and if there is one it is drawn in the row's
 * place.
 */
import { observer } from 'mobx-react-lite';
import { type ReactElement, useEffect, useRef } from 'react';
import { Pressable, StyleSheet, Text, type TextInput, View } from 'react-native';
import { UploadPaths } from '../../api/paths';
import { getPermission } from '../../core/session';
import { useBackButton } from '../../platform/backButton';
import { Button } from '../../ui/Button';
import { CompanyBar } from '../../ui/CompanyBar';
import { Field } from '../../ui/Field';
import { HeaderBar, HeaderButton } from '../../ui/HeaderBar';
import { Icon } from '../../ui/Icon';
import { ListView } from '../../ui/ListView';
import { PhotoSlot } from '../../ui/PhotoSlot';
import { Picture } from '../../ui/Picture';
import { Ink, Palette } from '../../ui/palette';
import { RowMenu } from '../../ui/RowMenu';
import { SearchField } from '../../ui/SearchField';
import { CommonStyles } from '../../ui/styles';
import { raiseShield } from '../../ui/TapShield';
import type { Draft, Entry, Groups, Level } from './Groups';

interface Props<Group extends Entry> {
  groups: Groups<Group>;
}

/**
 * The cast to this type keeps Group a parameter of the wrapped component, so the row type follows
 * from the groups passed in.
 */
type Generic = <Group extends Entry>(props: Props<Group>) => ReactElement;

/** The whole screen of categories, of brands, or of whatever else comes in two levels. */
export const GroupsScreen = observer(function GroupsScreen<Group extends Entry>({ groups }: Props<Group>) {
  // A bound screen works for the company it was opened with, so it gets no bar to choose another.
  const { kind, list, bound } = groups;
  // A new group has the id 0 and is not among the rows of the list, so it is drawn above them. It
  // is hidden while the company changes, when a save would do nothing.
  const pending = groups.draftOf('group', 0);
  // The void matters: React takes what an effect returns for its cleanup, and a promise is not
  // one.
  useEffect(() => void list.start(), [list]);
  // The question comes up asynchronously and leave goes back by itself after a yes, so the press
  // is reported as handled right away.
  useBackButton(() => {
    void groups.leave();
    return true;
  });
  return (
    <View style={[CommonStyles.screen, styles.screen]}>
      <HeaderBar title={kind.title} onBack={() => void groups.leave()}>
        {getPermission('addcategory') && (
          <HeaderButton
            label="Agregar"
            icon="plus"
            onPress={() => {
              // The second tap of a double tap would complain of the row that the first one has opened.
              raiseShield();
              void groups.addGroup();
            }}
          />
        )}
      </HeaderBar>
      {!bound && (
        <CompanyBar index={list.filter.company_index} onSelect={(position) => void groups.selectCompany(position)} />
      )}
      <SearchField list={list} onSubmit={groups.searchAll} />
      {pending && !list.changing && <DraftRow groups={groups} draft={pending} autoFocus />}
      <ListView
        list={list}
        columns={1}
        keyOf={({ id }) => id}
        icon="shape-outline"
        empty={kind.empty}
        renderRow={(group) => <GroupRow groups={groups} group={group} />}
      />
    </View>
  );
}) as Generic;

interface GroupProps<Group extends Entry> extends Props<Group> {
  group: Group;
}

/**
 * Reads its draft itself, so the row changes into a form and back even though the group it was
 * given stays the same object.
 */
const GroupRow = observer(function GroupRow<Group extends Entry>({ groups, group }: GroupProps<Group>) {
  const { kind } = groups;
  const { rights, words } = kind;
  // Ids are kept, not rows, so a group stays open when an answer brings new objects for the same
  // groups.
  const opened = groups.open.has(group.id);
  const draft = groups.draftOf('group', group.id);
  // The form also takes the place of the members. The group's id stays in the open set, so they
  // are back once the draft is gone.
  if (draft) return <DraftRow groups={groups} draft={draft} />;
  return (
    <View>
      <View style={styles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={group.name}
          aria-expanded={opened}
          onPress={() => groups.toggle(group.id)}
          style={({ pressed }) => [styles.press, pressed && CommonStyles.pressed]}
        >
          <Icon name={opened ? 'minus-circle-outline' : 'plus-circle-outline'} color={Ink.faint} />
          {kind.pictures && <Thumbnail entry={group} size={44} />}
          <Text style={[CommonStyles.textBold, CommonStyles.fill]} numberOfLines={2}>
            {group.name}
          </Text>
        </Pressable>
        <RowMenu
          title={group.name}
          entries={[
            {
              label: words.member.add,
              icon: 'plus',
              needs: rights?.add,
              // Opens the group for its new row. If a new member is still unsaved, in this group
              // or another, it leads back to that one instead.
              onPress: () => void groups.addMember(group),
            },
            {
              label: words.group.edit,
              icon: 'pencil',
              needs: rights?.edit,
              // The null parent is what tells the kind's save that this is a group and not a
              // member.
              onPress: () => groups.edit('group', group, null),
            },
            {
              label: words.group.remove,
              icon: 'delete',
              needs: rights?.remove,
              danger: true,
              // A delete that succeeds clears all drafts, so other rows still being written are
              // lost with it.
              onPress: () => void groups.remove('group', group),
            },
          ]}
        />
      </View>
      {opened && <Members groups={groups} group={group} />}
    </View>
  );
}) as <Group extends Entry>(props: GroupProps<Group>) => ReactElement;

/**
 * Drawn for open groups only. The line about having no members gives way as soon as a new one is
 * being written.
 */
const Members = observer(function Members<Group extends Entry>({ groups, group }: GroupProps<Group>) {
  const members = groups.kind.membersOf(group);
  const { newMember } = groups;
  // There is one new member for the whole screen, and its parent decides under which group it
  // shows. Without one the comparison is with undefined and fails.
  const adding = newMember?.parent === group.id;
  return (
    <View style={styles.members}>
      {adding && <DraftRow groups={groups} draft={newMember} autoFocus />}
      {members.map((member) => (
        <MemberRow key={member.id} groups={groups} group={group} member={member} />
      ))}
      {members.length === 0 && !adding && <Text style={styles.none}>{groups.kind.emptyGroup}</Text>}
    </View>
  );
}) as <Group extends Entry>(props: GroupProps<Group>) => ReactElement;

interface MemberProps<Group extends Entry> extends GroupProps<Group> {
  member: Entry;
}

const MemberRow = observer(function MemberRow<Group extends Entry>({ groups, group, member }: MemberProps<Group>) {
  const { words, rights, pictures } = groups.kind;
  // The level is part of the key: member 7 is found under "member 7" and group 7 under "group 7",
  // so equal ids don't get mixed up.
  const draft = groups.draftOf('member', member.id);
  if (draft) return <DraftRow groups={groups} draft={draft} />;
  return (
    <View style={[styles.row, styles.member]}>
      {pictures && <Thumbnail entry={member} size={38} />}
      <Text style={[CommonStyles.text, CommonStyles.fill]} numberOfLines={2}>
        {member.name}
      </Text>
      <RowMenu
        title={member.name}
        entries={[
          {
            label: words.member.edit,
            icon: 'pencil',
            needs: rights?.edit,
            // The group's id goes along because the save looks for the stored member among that
            // group's members, and sends the id as its parent.
            onPress: () => groups.edit('member', member, group.id),
          },
          {
            label: words.member.remove,
            icon: 'delete',
            needs: rights?.remove,
            danger: true,
            // No parent is needed here, since a delete goes by level and id.
            onPress: () => void groups.remove('member', member),
          },
        ]}
      />
    </View>
  );
}) as <Group extends Entry>(props: MemberProps<Group>) => ReactElement;

/**
 * Both levels take their pictures from the same folder. A kind with pictures set to false, such as
 * brands, never gets here.
 */
const Thumbnail = ({ entry, size }: { entry: Entry; size: number }) => (
  <Picture
    folder={UploadPaths.CATEGORY_URL}
    file={entry.photo_url}
    fallback="shape-outline"
    size={size}
    style={CommonStyles.imageContainer}
  />
);

interface DraftProps {
  /**
   * Names just what a draft row uses. Nothing in it depends on the type of the groups, so DraftRow
   * needs no type parameter and no cast.
   */
  groups: { kind: { words: Record<Level, { placeholder: string }>; pictures: boolean } } & DraftActions;
  draft: Draft;
  autoFocus?: boolean;
}

interface DraftActions {
  cancel: (draft: Draft) => void;
  save: (draft: Draft) => Promise<void>;
}

/**
 * One form for new and edited rows of both levels; the draft's level picks the placeholder. An
 * empty name is not sent: save marks the draft, and the field shows that as an error until
 * somebody types.
 */
const DraftRow = observer(function DraftRow({ groups, draft, autoFocus }: DraftProps) {
  const { words, pictures } = groups.kind;
  const { placeholder } = words[draft.level];
  const field = useRef<TextInput>(null);
  useEffect(() => {
    // New rows ask for the focus. A row opened for editing doesn't, so the keyboard stays down
    // until its field is tapped.
    if (!autoFocus) return;
    // By then the menu that asked for the row no longer lies over it.
    const next = setTimeout(() => field.current?.focus());
    // The row may be cancelled before the timer fires, and then there is no field left to focus.
    return () => clearTimeout(next);
  }, [autoFocus]);
  // setName can be handed over without a wrapper because Draft binds its methods to itself. After
  // a successful save the form needs no closing, as Groups clears its drafts.
  return (
    <View style={styles.draft}>
      {pictures && (
        <PhotoSlot
          photo={draft.photo}
          folder={UploadPaths.CATEGORY_URL}
          fallback="camera-plus-outline"
          size={96}
          label=""
        />
      )}
      <View style={CommonStyles.fill}>
        <Field
          ref={field}
          placeholder={placeholder}
          value={draft.name}
          error={draft.missing}
          onChangeText={draft.setName}
          onSubmitEditing={() => void groups.save(draft)}
        />
        <View style={styles.buttons}>
          <Button
            label="Cancelar"
            kind="outline"
            color={Palette.danger}
            onPress={() => groups.cancel(draft)}
            style={styles.button}
          />
          <Button label="Guardar" color={Ink.go} onPress={() => void groups.save(draft)} style={styles.button} />
        </View>
      </View>
    </View>
  );
});

/**
 * In a member's row the later style wins: 50 instead of 14 on the left, which sets it in below its
 * group, and a least height of 56 instead of 64.
 */
const styles = StyleSheet.create({
  screen: { backgroundColor: 'white' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingLeft: 14,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  press: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52 },
  members: { backgroundColor: Palette.light },
  member: { paddingLeft: 50, minHeight: 56 },
  none: { padding: 24, textAlign: 'center', fontSize: 16, color: Ink.faint },
  draft: {
    flexDirection: 'row',
    gap: 14,
    paddingHorizontal: 14,
    paddingTop: 14,
    backgroundColor: Palette.alert_info,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: Palette.divider,
  },
  buttons: { flexDirection: 'row', gap: 12, marginBottom: 14 },
  button: { flex: 1, maxWidth: 200, paddingHorizontal: 8 },
});
