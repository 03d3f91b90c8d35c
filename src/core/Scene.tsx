/*
 * Draws a screen whose code may have to be loaded first, and hands `params` on to it as props. A
 * screen that is already loaded shows at the first render; otherwise the effect asks for it under
 * a spinner. A failure sets `missing`, which holds back further tries until the retry clears it
 * and so runs the effect again.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { EmptyState } from './EmptyState';
import { NO_CONNECTION } from './failure';
import { HeaderBar } from './HeaderBar';
import { LoadingSpinner } from './LoadingSpinner';
import { router } from './router';
import { loadedScreen, loadScreen, type SceneKey, scenes } from './scenes';
import { CommonStyles } from './styles';

interface Props {
  scene: SceneKey;
  params?: object;
}

/** A scene's screen, as soon as its code is there. */
export function Scene({ scene, params }: Props) {
  const [Screen, setScreen] = useState(() => loadedScreen(scene));
  const [missing, setMissing] = useState(false);
  useEffect(() => {
    if (Screen || missing) return;
    // A component is itself a function, so it goes into the state wrapped in another one: React
    // would otherwise call it as an updater.
    loadScreen(scene).then(
      (screen) => setScreen(() => screen),
      () => setMissing(true),
    );
  }, [Screen, missing, scene]);
  if (Screen) return <Screen {...params} />;
  return missing ? <Missing title={scenes[scene].title} onRetry={() => setMissing(false)} /> : <LoadingSpinner />;
}

/** In a browser the code itself comes over the connection. */
const Missing = ({ title, onRetry }: { title: string; onRetry: () => void }) => (
  <View style={CommonStyles.screen}>
    <HeaderBar title={title} onBack={() => router.back()} />
    <EmptyState icon="wifi-off" text={NO_CONNECTION.join('\n')} onRetry={onRetry} />
  </View>
);
