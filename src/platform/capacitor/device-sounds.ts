import { NativeAudio } from '@capacitor-community/native-audio';
import type { SoundPlayer } from '../sound-player';

/** The phone's own player: a signal comes at once, also while the ringer is silent. */
export const deviceSounds: SoundPlayer = {
  preload: (assetId, path) =>
    NativeAudio.preload({ assetId, assetPath: `public/${path}`, volume: 1, audioChannelNum: 1, isUrl: false }),
  play: (assetId) => NativeAudio.play({ assetId }),
  unload: (assetId) => NativeAudio.unload({ assetId }),
};
