/** Short signals of the app. */
export interface SoundPlayer {
  /** `path` as the app ships it: "assets/sounds/capture.mp3". */
  preload(id: string, path: string): Promise<void>;
  play(id: string): Promise<void>;
  unload(id: string): Promise<void>;
}
