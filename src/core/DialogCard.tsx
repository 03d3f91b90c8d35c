import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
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
  const { wide, width, height } = useShape();
  const insets = useSafeAreaInsets();
  const [cramped, onLayout] = useCramped();
  const size = wide
    ? { width: Math.min(500, width - 40), maxHeight: height - 24 }
    : { width: width - 16, maxHeight: height - 16 - insets.top - insets.bottom };
  return (
    <View style={styles.room} onLayout={onLayout} pointerEvents="box-none">
      <View
        style={[CommonStyles.card, styles.card, size, !scrolls && { height: size.maxHeight }]}
        role="dialog"
        aria-label={title}
      >
        <HeaderRow title={title} onBack={onClose}>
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
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { padding: 16 },
});
