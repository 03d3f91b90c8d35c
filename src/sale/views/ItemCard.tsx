import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../../ui/Button';
import { DialogCard } from '../../ui/DialogCard';
import { Palette } from '../../ui/palette';
import { CommonStyles } from '../../ui/styles';
import type { Sale } from '../Sale';

interface Action {
  /** The line as it stands in the dialog. */
  draft: { sale: Sale; total: number; close: () => void };
  label: string;
  onPress: () => void;
}

interface Props extends Action {
  visible: boolean;
  title: string;
  children: ReactNode;
}

/** The frame of every dialog that makes or changes a line: what it comes to and its one action stay in sight. */
export const ItemCard = ({ visible, title, children, ...action }: Props) => (
  <DialogCard
    visible={visible}
    title={title}
    onClose={action.draft.close}
    action={action}
    footer={<Foot {...action} />}
  >
    {children}
  </DialogCard>
);

/** The action once more, where a thumb reaches it. */
const Foot = observer(function Foot({ draft, label, onPress }: Action) {
  const { total, sale } = draft;
  return (
    <View style={styles.footer}>
      <View style={CommonStyles.fill}>
        <Text style={CommonStyles.note}>Total:</Text>
        <Text style={styles.total} numberOfLines={1} adjustsFontSizeToFit>
          {Number.isNaN(total) ? '–' : sale.money.showCart(total)}
        </Text>
      </View>
      <Button label={label} onPress={onPress} style={styles.button} />
    </View>
  );
});

const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderTopWidth: 1,
    borderColor: Palette.divider,
    backgroundColor: 'white',
  },
  total: { fontSize: 20, fontWeight: 'bold', color: Palette.primary_text },
  button: { minHeight: 54, minWidth: 126 },
});
