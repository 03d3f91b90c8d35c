/*
 * Shows the screen of a scene, or a stand-by view while its code is loading or could not be
 * fetched. Two states steer it: `Screen` ends the loading for good, and `missing` holds the lines
 * of the failure notice. Retrying clears `missing`, which runs the effect again and with it a new
 * load.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { NO_CONNECTION } from '../core/failure';
import { router } from '../core/router';
import type { SceneKey } from '../core/scenes';
import { currentUser } from '../core/session';
import { renewPage } from '../platform/page';
import { RENEWED } from '../platform/unsavedWork';
import { EmptyState } from '../ui/EmptyState';
import { Guard } from '../ui/Guard';
import { HeaderBar } from '../ui/HeaderBar';
import { LoadingSpinner } from '../ui/LoadingSpinner';
import { CommonStyles } from '../ui/styles';
import { loadedScreen, loadScreen, scenes } from './scenes';

interface Props {
  scene: SceneKey;
  params?: object;
}

/** A scene's screen, as soon as its code is there. */
export function Scene({ scene, params }: Props) {
  // Code fetched earlier is found during the first render, so no spinner flashes by.
  const [Screen, setScreen] = useState(() => loadedScreen(scene));
  const [missing, setMissing] = useState<readonly string[]>();
  useEffect(() => {
    if (Screen || missing) return;
    // A component is itself a function, and React would call it as an updater if it were passed
    // bare: hence `setScreen(() => screen)`.
    loadScreen(scene).then(
      (screen) => setScreen(() => screen),
      async () => setMissing((await renewPage()) ? RENEWED : NO_CONNECTION),
    );
  }, [Screen, missing, scene]);
  const { title } = scenes[scene];
  if (Screen) {
    return (
      <Guard frame={(message) => <Framed title={title}>{message}</Framed>}>
        <Screen {...params} />
      </Guard>
    );
  }
  if (!missing) return scene === 'home' || !currentUser()?.token ? <LoadingSpinner /> : <Coming title={title} />;
  // In a browser the code itself comes over the connection.
  return (
    <Framed title={title}>
      <EmptyState
        icon={missing === RENEWED ? 'update' : 'wifi-off'}
        text={missing.join('\n')}
        onRetry={() => setMissing(undefined)}
      />
    </Framed>
  );
}

/** Where the code comes over a slow connection, nobody has to wait for it; a usual one shows no other header first. */
function Coming({ title }: { title: string }) {
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    // Code that arrives within the second unmounts this view, and the cleanup drops the timer
    // before it fires.
    const timer = setTimeout(() => setSlow(true), 1000);
    return () => clearTimeout(timer);
  }, []);
  if (!slow) return <LoadingSpinner />;
  return (
    <Framed title={title}>
      <LoadingSpinner />
    </Framed>
  );
}

const Framed = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={CommonStyles.screen}>
    <HeaderBar title={title} onBack={() => router.back()} />
    {children}
  </View>
);
