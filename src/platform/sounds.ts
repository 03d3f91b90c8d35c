import { type AudioPlayer, createAudioPlayer } from 'expo-audio';
import bell from './sounds/bell.wav';
import scan from './sounds/scan.wav';

const players = new Map<number, AudioPlayer>();

/** Starts a sound and waits for nothing; a phone that can't play it stays silent. */
function play(source: number): void {
  try {
    const player = players.get(source) ?? createAudioPlayer(source);
    players.set(source, player);
    player.seekTo(0).catch(() => undefined);
    player.play();
  } catch {
    // Nobody waits for a sound.
  }
}

export const sounds = {
  scan: () => play(scan),
  /** The kitchen has something new. */
  bell: () => play(bell),
};
