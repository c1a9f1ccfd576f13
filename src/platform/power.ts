export interface Power {
  keepScreenOn(on: boolean): Promise<void>;
}
