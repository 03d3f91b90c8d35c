import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { HeaderButton, HeaderRow } from './HeaderBar';
import type { IconName } from './Icon';
import { Overlay } from './Overlay';
import { useCramped, useShape } from './shape';
import { CommonStyles } from './styles';

interface Props {
  visible: boolean;
  title: string;
  /** "Atras" and the device's back button. */
  onClose: () => void;
  /** Only where the device's back button means something else than "Atras". */
  onBackButton?: () => void;
  action?: { label: string; icon?: IconName; onPress: () => void; disabled?: boolean };
  /** Where the content brings its own list, it scrolls by itself. */
  scrolls?: boolean;
  /** Stays below the scrolling content, for totals and a large button that repeats the action. */
  footer?: ReactNode;
  children: ReactNode;
}

/** A card with "Atras", a title and one action: the frame of every form that opens over a screen. */
export const DialogCard = ({ visible, onClose, onBackButton = onClose, ...props }: Props) => (
  <Overlay visible={visible} onClose={onBackButton}>
    <Card {...props} onClose={onClose} />
  </Overlay>
);

function Card({ title, onClose, action, scrolls = true, footer, children }: Omit<Props, 'visible' | 'onBackButton'>) {
  const { wide, width } = useShape();
  const [cramped, onLayout] = useCramped();
  return (
    <View style={[styles.room, { paddingVertical: wide ? 12 : 8 }]} onLayout={onLayout} pointerEvents="box-none">
      <View
        style={[
          CommonStyles.card,
          styles.card,
          { width: wide ? Math.min(500, width - 40) : width - 16 },
          !scrolls && styles.whole,
        ]}
        role="dialog"
        aria-label={title}
      >
        <HeaderRow title={title} onBack={onClose} twoLines>
          {action && (
            <HeaderButton
              label={action.label}
              icon={action.icon ?? 'check'}
              onPress={action.onPress}
              disabled={action.disabled}
            />
          )}
        </HeaderRow>
        {scrolls ? (
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.body} style={styles.scroll}>
            {children}
          </ScrollView>
        ) : (
          <View style={CommonStyles.fill}>{children}</View>
        )}
        {!cramped && footer}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  room: { height: '100%', alignItems: 'center', justifyContent: 'center' },
  // Gives way to the keyboard, so that its header and footer stay in sight.
  card: { overflow: 'hidden', flexShrink: 1 },
  whole: { height: '100%' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { padding: 16 },
});
