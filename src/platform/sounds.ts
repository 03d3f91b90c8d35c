import { type AudioPlayer, createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import bell from './sounds/bell.wav';
import scan from './sounds/scan.wav';

const players = new Map<number, AudioPlayer>();
/** Otherwise each of them would stop the shop's music, and a muted iPad would ring no bell. */
let mixed: Promise<void> | undefined;

/** Starts a sound and waits for nothing; a phone that can't play it stays silent. */
async function play(source: number): Promise<void> {
  try {
    mixed ??= setAudioModeAsync({ interruptionMode: 'mixWithOthers', playsInSilentMode: true }).catch(() => undefined);
    await mixed;
    const player = players.get(source) ?? createAudioPlayer(source);
    players.set(source, player);
    player.seekTo(0).catch(() => undefined);
    player.play();
  } catch {
    // Nobody waits for a sound.
  }
}

export const sounds = {
  scan: () => void play(scan),
  /** The kitchen has something new. */
  bell: () => void play(bell),
};
