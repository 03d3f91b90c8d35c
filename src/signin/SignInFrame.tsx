/*
 * Gives the sign-in screens their common surroundings: a gradient behind everything, a scrolling
 * middle with the brand and the screen's own children, the version at the foot and, if asked for,
 * a way back to the choice of sign-in. Upright the children stand below the brand; sideways the
 * two share the width in halves. Brand takes its logo and name from the stored preferences, and
 * SignInCard is the card that screens place inside the frame.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { Image, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { UploadPaths } from '../api/paths';
import { AppConfig, Edition } from '../core/config';
import { pictureAddress } from '../core/installation';
import { router } from '../core/router';
import { useBackButton } from '../platform/backButton';
import { appVersion } from '../platform/device';
import { preferences } from '../platform/preferences';
import { inkOnWhite, strongestInk } from '../ui/contrast';
import { getAppImage } from '../ui/EditionLogo';
import { headerInk } from '../ui/HeaderBar';
import { Icon } from '../ui/Icon';
import { KeyboardRoom } from '../ui/KeyboardRoom';
import { Palette } from '../ui/palette';
import { useShape } from '../ui/shape';
import { CommonStyles } from '../ui/styles';

const ONLINE_INVOICING = AppConfig.COMPANY_TYPE_ID === Edition.ONLINE_INVOICING;
const LOGO = 150;
/**
 * Side of the picture within the circle of 150. At 130 it keeps a distance of 10 all round, the
 * circle's border included; at 150 it fills the circle.
 */
const NARROW_LOGO = [Edition.DOCTOR, Edition.WATER_UTILITY].includes(AppConfig.COMPANY_TYPE_ID) ? 130 : LOGO;

/** Room at the top for "Atras"; sideways it stands beside everything else. */
const BACK_HEIGHT = 60;

/** The look of every sign-in screen: gradient, logo and name, what the screen adds, and the version at the foot. */
export function SignInFrame({ children, back }: { children: ReactNode; back?: boolean }) {
  // Two growing spacers centre the content. With 200 of free height each gets 100; with 80 the
  // upper one keeps its 60 when upright, so that the content starts below the back button, and the
  // lower one gets 20. Taps are "handled" so that a button reacts at once while the keyboard is
  // open.
  const { landscape } = useShape();
  // The top inset moves the scroll view down and the bottom one pads the version. The back button
  // is placed absolutely, outside that margin, so it is given `top` itself; it comes last in order
  // to lie over the scroll view.
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={styles.screen}>
      <Gradient />
      <KeyboardRoom style={CommonStyles.fill}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.scroll}
          style={[CommonStyles.fill, { marginTop: top }]}
        >
          <View style={[styles.space, { minHeight: landscape ? 8 : BACK_HEIGHT }]} />
          <View style={landscape ? styles.sideways : styles.upright}>
            <View style={landscape && styles.half}>
              <Brand />
            </View>
            <View style={landscape ? styles.half : styles.below}>{children}</View>
          </View>
          <View style={styles.space} />
        </ScrollView>
      </KeyboardRoom>
      <Text style={[styles.version, { paddingBottom: bottom + 8 }]}>Version {appVersion}</Text>
      {back && <BackToChoice top={top} />}
    </View>
  );
}

/**
 * By React Native's convention, true from a back handler means that the press has been dealt with.
 * The visible button shares this function and has no use for the value.
 */
const toChoice = () => {
  router.replace('authtype');
  return true;
};

/**
 * A component of its own, because a hook cannot be called conditionally: the back button is taken
 * over just on screens that pass `back`.
 */
function BackToChoice({ top }: { top: number }) {
  useBackButton(toChoice);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Atras"
      onPress={toChoice}
      style={({ pressed }) => [styles.back, { top: top + 4 }, pressed && CommonStyles.pressed]}
    >
      <Icon name="arrow-left" color={headerInk} />
      <Text style={styles.backText}>Atras</Text>
    </Pressable>
  );
}

/**
 * Equal x values and y from 0 to 1 make it run straight down, from `nadvar` at the top to
 * `secondary` at the foot. The rectangle finds the gradient by its id, so both names must change
 * together.
 */
const Gradient = () => (
  <Svg style={StyleSheet.absoluteFill} width="100%" height="100%">
    <Defs>
      <LinearGradient id="sky" x1="0" y1="0" x2="0" y2="1">
        <Stop offset="0" stopColor={Palette.nadvar} />
        <Stop offset="1" stopColor={Palette.secondary} />
      </LinearGradient>
    </Defs>
    <Rect width="100%" height="100%" fill="url(#sky)" />
  </Svg>
);

/** The tenant's logo in its circle, with the name below. */
const Brand = observer(function Brand() {
  const logo = preferences.get<string>('logo');
  // Online invoicing passes over a stored logo and shows the picture from getAppImage. In the
  // other editions a missing logo leaves the address undefined and the circle empty.
  const address = !ONLINE_INVOICING && logo ? pictureAddress(UploadPaths.COMPANY_URL, logo) : undefined;
  // A failed prefetch may be ignored, since the Image below asks for the same address on its own.
  useEffect(() => {
    // At hand for the next of these screens, where it would blink.
    if (address) Image.prefetch(address).catch(() => undefined);
  }, [address]);
  return (
    <View style={styles.brand}>
      <View style={styles.circle}>
        {ONLINE_INVOICING && getAppImage(LOGO)}
        {address && (
          <Image
            source={{ uri: address }}
            style={{ width: NARROW_LOGO, height: NARROW_LOGO, borderRadius: NARROW_LOGO / 2 }}
            aria-hidden
          />
        )}
      </View>
      <Text style={styles.name}>{preferences.get<string>('company_name')}</Text>
    </View>
  );
});

/** The white card beside or below the logo. */
export function SignInCard({ title, children }: { title: string; children: ReactNode }) {
  const { landscape, tablet } = useShape();
  // Sideways the card already sits in half the width and fills it, on tablets too. Upright it
  // takes a share, limited to 520 by `styles.card`: on a tablet 800 wide, 60% is 480; at 1000 it
  // would be 600 and stays at 520.
  const width = landscape ? '100%' : tablet ? '60%' : '90%';
  return (
    <View style={[CommonStyles.card, styles.card, { width }]}>
      <Text style={styles.title} accessibilityRole="header">
        {title}
      </Text>
      {children}
    </View>
  );
}

/** The gradient grows light below: white letters keep an edge. */
const onGradient = {
  color: headerInk,
  textShadowColor: headerInk === 'white' ? 'rgba(0, 0, 0, 0.45)' : 'transparent',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 3,
};

/**
 * Evaluated once, when the module loads. The back button begins 4 below the inset and is at least
 * 52 high, so at that height it ends at 56, within the 60 kept free for it. The version stands at
 * the foot of the gradient, which is why its ink is chosen against `secondary` outside online
 * invoicing.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.nadvar },
  scroll: { flexGrow: 1 },
  /** The same above and below, as long as there is any. */
  space: { flexGrow: 1, flexBasis: 0, minHeight: 8 },
  upright: { alignItems: 'center', gap: 28 },
  below: { width: '100%', alignItems: 'center' },
  sideways: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    width: '100%',
    maxWidth: 1040,
    gap: 16,
    paddingHorizontal: 16,
  },
  half: { flex: 1, alignItems: 'center' },
  brand: { alignItems: 'center', gap: 12, paddingHorizontal: 16 },
  circle: {
    width: LOGO,
    height: LOGO,
    borderRadius: LOGO / 2,
    borderWidth: 1,
    borderColor: headerInk,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  name: { ...onGradient, fontSize: 24, fontWeight: 'bold', textAlign: 'center' },
  card: { padding: 20, paddingTop: 16, maxWidth: 520 },
  title: { color: inkOnWhite(Palette.main), fontSize: 22, fontWeight: 'bold', textAlign: 'center', marginBottom: 16 },
  version: {
    ...(ONLINE_INVOICING ? onGradient : { color: strongestInk(Palette.secondary) }),
    fontSize: 13,
    textAlign: 'center',
    paddingTop: 4,
  },
  back: {
    position: 'absolute',
    left: 8,
    minWidth: 56,
    minHeight: BACK_HEIGHT - 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  backText: { ...onGradient, fontSize: 12 },
});
