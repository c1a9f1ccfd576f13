import { plainMap } from '../probe-driver';
import { FRAME, startsFrame, type FrameKind } from './decode-testo';

/** A frame that grows beyond this is garbled. */
const LONGEST = 80;
/** A hygrometer's temperature frame is whole at this length. */
const WHOLE_TEMPERATURE = 34;

const EMPTY = new Uint8Array();

/** A whole frame; a hygrometer's humidity comes with its latest temperature. */
export interface Frame {
  kind: FrameKind;
  bytes: Uint8Array;
  temperature?: Uint8Array;
}

/** Puts the parts of each probe's frames together. A frame is known to be whole only when the next one starts. */
export class FrameBuffers {
  private readonly primary: Record<string, Uint8Array> = plainMap();
  /** The temperature frames of hygrometers. */
  private readonly second: Record<string, Uint8Array> = plainMap();

  forget(serial: string): void {
    delete this.primary[serial];
    delete this.second[serial];
  }

  /** Takes the next part, and gives the frame that it completes. */
  take(serial: string, part: Uint8Array, isHygrometer: boolean): Frame | null {
    const held = this.primary[serial] ?? EMPTY;
    const has = (kind: FrameKind): boolean => startsFrame(part, kind) || startsFrame(held, kind);

    if (!isHygrometer && has(FRAME.air)) return this.assemble(serial, part, FRAME.air);
    if (has(FRAME.pressure)) return this.assemble(serial, part, FRAME.pressure);
    if (has(FRAME.line)) return this.assemble(serial, part, FRAME.line);
    if (has(FRAME.humidity)) return this.assembleHumidity(serial, part);
    if (isHygrometer) this.assembleTemperature(serial, part);
    return null;
  }

  private assemble(serial: string, part: Uint8Array, kind: FrameKind): Frame | null {
    const held = this.primary[serial] ?? EMPTY;
    if (!startsFrame(part, kind)) {
      this.primary[serial] = joined(held, part);
      return null;
    }
    this.primary[serial] = joined(EMPTY, part);
    return startsFrame(held, kind) ? { kind, bytes: held } : null;
  }

  /** Without a whole temperature the humidity goes on growing, until it is dropped. */
  private assembleHumidity(serial: string, part: Uint8Array): Frame | null {
    const held = this.primary[serial] ?? EMPTY;
    const temperature = this.second[serial] ?? EMPTY;
    const isWhole = held.length > 0 && startsFrame(part, FRAME.humidity) && temperature.length === WHOLE_TEMPERATURE;
    this.primary[serial] = joined(isWhole ? EMPTY : held, part);
    if (!isWhole) return null;
    delete this.second[serial];
    return { kind: FRAME.humidity, bytes: held, temperature };
  }

  private assembleTemperature(serial: string, part: Uint8Array): void {
    const held = this.second[serial] ?? EMPTY;
    if (held.length === WHOLE_TEMPERATURE) return;
    if (startsFrame(part, FRAME.air)) this.second[serial] = joined(EMPTY, part);
    else if (startsFrame(held, FRAME.air)) this.second[serial] = joined(held, part);
  }
}

function joined(held: Uint8Array, part: Uint8Array): Uint8Array {
  if (held.length + part.length > LONGEST) return EMPTY;
  const bytes = new Uint8Array(held.length + part.length);
  bytes.set(held);
  bytes.set(part, held.length);
  return bytes;
}
