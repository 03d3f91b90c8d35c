import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationAction,
  NavigationContainer,
  type NavigationState,
  type ParamListBase,
  StackActions,
  useIsFocused,
} from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackScreenProps } from '@react-navigation/native-stack';
import { type FunctionComponent, type ReactNode, useEffect, useRef, useState } from 'react';
import { Platform, StatusBar, View } from 'react-native';
import { SafeAreaProvider, useSafeAreaInsets } from 'react-native-safe-area-context';
import { steadyTime } from '../core/clock';
import { sleep } from '../core/dates';
import { installAddresses } from '../core/installation';
import { attachStack } from '../core/router';
import type { SceneKey } from '../core/scenes';
import { firstScene } from '../core/session';
import { useBackButton } from '../platform/backButton';
import { resumeFocus } from '../platform/covering';
import { DrawingHost } from '../platform/DrawingCanvas';
import { isAndroid } from '../platform/device';
import { toast } from '../platform/dialogs';
import { headerInk } from '../ui/HeaderBar';
import { loadIcons } from '../ui/Icon';
import { Palette } from '../ui/palette';
import { deliver, SceneContext } from '../ui/returned';
import { closeOtherScenes } from '../ui/sceneWork';
import { CommonStyles } from '../ui/styles';
import { raiseShield, TapShield } from '../ui/TapShield';
import { DialogHost } from './DialogHost';
import { PaperHost } from './PaperHost';
import { Scene } from './Scene';
import { SessionHost } from './SessionHost';
import { preload, scenes } from './scenes';

/** A slow start of the same scene twice, by two taps, opens it once. */
const SAME_SCENE = 500;

const Stack = createNativeStackNavigator();
const navigation = createNavigationContainerRef<ParamListBase>();
const NONE = { scene: '', time: 0 };
/** Any other change of scene forgets it: whoever went back may open the same one at once. */
let lastOpened = NONE;

function go(action: NavigationAction): void {
  lastOpened = NONE;
  raiseShield();
  toast.leave();
  navigation.dispatch(action);
}

attachStack({
  open(scene, params) {
    const now = steadyTime();
    if (lastOpened.scene === scene && now - lastOpened.time < SAME_SCENE) return;
    go(StackActions.push(scene, params));
    lastOpened = { scene, time: now };
  },
  replace: (scene, params) => go(StackActions.replace(scene, params)),
  // A scene that took the place of home leads back to it.
  back: () => go(navigation.canGoBack() ? StackActions.pop() : StackActions.replace('home')),
  preload: (keys) => void preload(keys),
  visible: () => navigation.getCurrentRoute()?.name,
  refresh(record) {
    const route = navigation.getCurrentRoute();
    navigation.dispatch(CommonActions.setParams(record));
    if (route) deliver(route.key, record);
  },
});

/** For scenes that need nothing else of the back button. */
function leave(): boolean {
  if (!navigation.isReady() || !navigation.canGoBack()) return false;
  go(StackActions.pop());
  return true;
}

/** None of the open scenes may stay behind the sign-in. */
const startAgain = () => go(CommonActions.reset({ index: 0, routes: [{ name: 'authtype' }] }));

type SceneProps = NativeStackScreenProps<ParamListBase>;

const sceneOf =
  (key: SceneKey): FunctionComponent<SceneProps> =>
  ({ route: { key: own, params } }) => (
    <SceneContext value={own}>
      <Layer>
        <Scene scene={key} params={params} />
      </Layer>
    </SceneContext>
  );

/**
 * A browser would take a covered scene its room: lists would lose their place, and draw all their rows while they look
 * for the end of the screen. There each scene lies over the one below, which keeps its room and is only not drawn.
 */
const inBrowser = Platform.OS === 'web';
const presentation = inBrowser ? 'transparentModal' : 'card';
const hidden = { visibility: 'hidden' } as object;

function Layer({ children }: { children: ReactNode }) {
  const covered = !useIsFocused();
  const focused = useRef<unknown>(undefined);
  useEffect(() => {
    if (!covered) resumeFocus(focused.current);
  }, [covered]);
  return (
    <View
      style={[CommonStyles.screen, inBrowser && covered && hidden]}
      onFocus={({ target }) => {
        focused.current = target;
      }}
    >
      {children}
    </View>
  );
}

const SCENES = (Object.keys(scenes) as SceneKey[]).map((key) => ({ key, component: sceneOf(key) }));

/** A phone keeps its opening picture until the icons are there, a second at most; a browser shows what it has. */
function useIcons(): boolean {
  const [ready, setReady] = useState(Platform.OS === 'web');
  useEffect(() => {
    if (!ready) void Promise.race([loadIcons(), sleep(1000)]).then(() => setReady(true));
  }, [ready]);
  return ready;
}

/** The open scenes. Android may take down all that is drawn while the app lives on: then it goes on where it was. */
let opened: NavigationState | undefined;

function follow(state: NavigationState | undefined): void {
  opened = state;
  closeOtherScenes(state?.routes.map(({ key }) => key) ?? []);
}

export function AppRouter() {
  const ready = useIcons();
  useBackButton(leave);
  const initial = useRef<SceneKey>(undefined);
  if (!initial.current) {
    installAddresses();
    initial.current = (opened?.routes[0].name as SceneKey | undefined) ?? firstScene();
    void preload([initial.current]);
  }
  if (!ready) return null;
  return (
    <SafeAreaProvider>
      <StatusBar barStyle={headerInk === 'white' ? 'light-content' : 'dark-content'} />
      <SideMargins>
        <DrawingHost />
        <NavigationContainer
          ref={navigation}
          documentTitle={{ enabled: false }}
          initialState={opened}
          onReady={() => follow(navigation.getRootState())}
          onStateChange={follow}
        >
          <Stack.Navigator initialRouteName={initial.current} screenOptions={{ headerShown: false, presentation }}>
            {SCENES.map(({ key, component }) => (
              <Stack.Screen key={key} name={key} component={component} options={{ gestureEnabled: key === 'home' }} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
        <SessionHost onSignOut={startAgain} />
        <TapShield />
        <DialogHost />
        <PaperHost />
        {isAndroid && <StatusBarGround />}
      </SideMargins>
    </SafeAreaProvider>
  );
}

/** Held sideways, a phone has its camera on one side and often its buttons on the other: nothing lies below them. */
function SideMargins({ children }: { children: ReactNode }) {
  const { left, right } = useSafeAreaInsets();
  return (
    <View style={[CommonStyles.fill, { paddingLeft: left, paddingRight: right, backgroundColor: 'black' }]}>
      <View style={CommonStyles.fill}>{children}</View>
    </View>
  );
}

/** Android's status bar is clear: its colour is what the app draws there. */
function StatusBarGround() {
  const { top } = useSafeAreaInsets();
  const place = { position: 'absolute', top: 0, left: 0, right: 0, height: top } as const;
  return <View style={[place, { backgroundColor: Palette.statusbar }]} />;
}
