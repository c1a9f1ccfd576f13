/*
 * Keeps one audio element per id from preload to unload; playing an unknown id does nothing.
 */
import type { SoundPlayer } from '../sound-player';

const sounds = new Map<string, HTMLAudioElement>();

export const pageSounds: SoundPlayer = {
  preload: async (id, path) => void sounds.set(id, new Audio(path)),
  play: async (id) => {
    const sound = sounds.get(id);
    if (!sound) return;
    // Starts over when the sound is still running.
    sound.currentTime = 0;
    await sound.play();
  },
  unload: async (id) => void sounds.delete(id),
};
