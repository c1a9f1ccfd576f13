export interface ScreenFrame {
  lightStatusBar(): Promise<void>;
  hideSplash(): Promise<void>;
}
