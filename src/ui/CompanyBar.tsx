import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import { storedCompanies } from '../core/session';
import { renderCompanyDropdownRow } from './DropdownRenderers';
import { getCompanyIcon } from './editionIcons';
import { headerColor, headerInk } from './HeaderBar';
import { Icon } from './Icon';
import { Options } from './SelectField';
import { spoken } from './spoken';
import { CommonStyles } from './styles';

interface Props {
  /** Position in the companies. */
  index: number;
  onSelect: (index: number) => void;
  /**
   * The back end's, where they are other ones than those stored at the sign-in. Until they have come, these keep their
   * room, and none can be chosen.
   */
  companies?: readonly { id: number; name: string }[];
}

/** The back end's own lists come without pictures. */
const withPicture = <Row extends { id: number }>(company: Row) => ({
  photo_url: storedCompanies().find(({ id }) => id === company.id)?.photo_url ?? null,
  ...company,
});

/** Branches differ at the end of their names: of a longer one a phone would cut it off. */
const LONG = 44;

/** The strip under a header that chooses the company; people with only one don't see it. */
export const CompanyBar = observer(function CompanyBar({ index, onSelect, companies: own }: Props) {
  const [open, setOpen] = useState(false);
  const coming = own?.length === 0;
  const companies = !own || coming ? storedCompanies() : own;
  if (companies.length < 2) return null;
  const name = companies[index]?.name ?? '';
  return (
    <>
      <Pressable
        accessibilityRole="combobox"
        accessibilityLabel={spoken('Seleccionar compañía', name)}
        aria-expanded={open}
        disabled={coming}
        onPress={() => setOpen(true)}
        style={({ pressed }) => [styles.bar, pressed && CommonStyles.pressed]}
      >
        <Icon name={getCompanyIcon()} size={28} color={headerInk} />
        <Text style={[styles.name, name.length > LONG && styles.long]} numberOfLines={2}>
          {name}
        </Text>
        <Icon name="chevron-down" size={28} color={headerInk} />
      </Pressable>
      {open && (
        <Options
          title="Seleccionar compañía"
          items={companies.map(withPicture)}
          index={index}
          renderRow={renderCompanyDropdownRow}
          onClose={() => setOpen(false)}
          onSelect={onSelect}
        />
      )}
    </>
  );
});

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 4,
    backgroundColor: headerColor,
  },
  name: { flex: 1, fontSize: 17, fontWeight: '600', color: headerInk },
  long: { fontSize: 14 },
});
