import type { ReactNode } from 'react';
import { Platform, Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { textOf } from '../core/shown';
import { useReadFirst } from '../platform/screenReader';
import { filled } from './contrast';
import { Icon, type IconName } from './Icon';
import { Palette } from './palette';
import { useShape } from './shape';
import { CommonStyles, linesFor } from './styles';
import { LARGEST } from './TabStrip';

export const { surface: headerColor, ink: headerInk } = filled(Palette.nadvar);

interface ActionProps {
  label: string;
  icon: IconName;
  onPress: () => void;
  disabled?: boolean;
  ink?: string;
}

/** An icon above its small label, as every header has them. */
export const HeaderButton = ({ label, icon, onPress, disabled, ink = headerInk }: ActionProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.action, disabled && CommonStyles.disabled, pressed && CommonStyles.pressed]}
  >
    <Icon name={icon} size={22} color={ink} />
    <Text style={[styles.actionText, { color: ink }]} numberOfLines={1} maxFontSizeMultiplier={LARGEST}>
      {label}
    </Text>
  </Pressable>
);

interface Props {
  title: string;
  onBack?: () => void;
  backIcon?: IconName;
  /** Buttons at the right end. */
  children?: ReactNode;
  /** Over what is kept on the device alone. */
  dark?: boolean;
  /** A phone has no room for all of a long title in one line. */
  twoLines?: boolean;
}

/** The bar on top of a screen, with the room that the device's own bar needs. */
export function HeaderBar({ title, onBack, backIcon = 'arrow-left', children, dark, twoLines }: Props) {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, dark && styles.dark, { paddingTop: top }]}>
      <HeaderRow title={title} onBack={onBack} backIcon={backIcon} dark={dark} twoLines={twoLines}>
        {children}
      </HeaderRow>
    </View>
  );
}

/** Letters that there is room for at the full size, on a phone held upright and elsewhere. */
const LONG = { narrow: 20, wide: 36 };

/** Two lines of about the same length: a plate is not broken at its hyphen. */
const balanced = Platform.OS === 'web' ? ({ textWrap: 'balance' } as object) : undefined;

/** The same row inside a dialog. */
export const HeaderRow = ({ title, onBack, backIcon = 'close', children, dark, twoLines }: Props) => {
  const { wide } = useShape();
  const long = textOf(title).length > (wide ? LONG.wide : LONG.narrow);
  return (
    <View style={[styles.row, dark && styles.dark]}>
      <View style={styles.side}>
        {onBack && <HeaderButton label="Atras" icon={backIcon} onPress={onBack} ink={dark ? 'white' : headerInk} />}
      </View>
      <Text
        ref={useReadFirst()}
        style={[styles.title, long && styles.long, dark && styles.onDark, balanced]}
        textBreakStrategy="balanced"
        numberOfLines={linesFor(twoLines ? 2 : 1)}
        accessibilityRole="header"
      >
        {title}
      </Text>
      <View style={[styles.side, styles.end]}>{children}</View>
    </View>
  );
};

const styles = StyleSheet.create({
  bar: { backgroundColor: headerColor },
  dark: { backgroundColor: Palette.footer },
  onDark: { color: 'white' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 56,
    paddingHorizontal: 4,
    backgroundColor: headerColor,
  },
  side: { minWidth: 64, flexDirection: 'row' },
  end: { justifyContent: 'flex-end' },
  // A word that is longer than its room gives way, not the buttons.
  title: { flex: 1, minWidth: 0, textAlign: 'center', fontSize: 18, fontWeight: 'bold', color: headerInk },
  long: { fontSize: 15 },
  action: { minWidth: 60, minHeight: 52, paddingHorizontal: 6, alignItems: 'center', justifyContent: 'center' },
  actionText: { fontSize: 12, marginTop: 2 },
});
