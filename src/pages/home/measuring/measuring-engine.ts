import type { DisplaySide } from '../../../providers/engine/display/display-side';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { RecordsSide } from '../../../providers/engine/state/records/records-side';

/** What else the screen asks of the engine. */
export interface ScreenSide {
  /** The trend shows because the user asked for it, not because the phone is held sideways. */
  showTrendPressed: boolean;
  calculateChargeAirflowStep(answer: string, back?: boolean): void;
  qrDecoder(text: string): unknown;
  decodedDataController(decoded: unknown): void;
}

type Further<Side> = Omit<Pick<Side, keyof Side>, keyof RAVAzedavo>;

/** The engine with every side that the measuring screen touches. */
export type MeasuringEngine = RAVAzedavo &
  Further<DisplaySide> &
  Further<RecordsSide> &
  Omit<ScreenSide, keyof RAVAzedavo>;
