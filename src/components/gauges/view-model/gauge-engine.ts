import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';

/** What the dials read of the engine: what everyone sees of it. */
export type GaugeEngine = Pick<RAVAzedavo, keyof RAVAzedavo>;
