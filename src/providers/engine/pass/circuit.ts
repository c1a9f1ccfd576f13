import { readingOf } from '../formulas/amounts';
import { captureMark, CIRCUIT_QUANTITIES, circuitKey, CIRCUITS } from '../state/keys';
import type { EngineState } from '../state/engine-state';
import type { Data } from '../state/families';

function exchange(family: Partial<Record<string, unknown>>, one: string, other: string): void {
  const value = family[one];
  family[one] = family[other];
  family[other] = value;
}

function exchangeWithFirst({
  data,
  source,
  circuit_number,
}: Pick<EngineState, 'data' | 'source' | 'circuit_number'>): void {
  for (const quantity of CIRCUIT_QUANTITIES) {
    const own = circuitKey(quantity, circuit_number);
    exchange(data, quantity, own);
    exchange(data, captureMark(quantity), captureMark(own));
    exchange(source, quantity, own);
  }
}

/**
 * A saved test has the readings of its circuit in the place of the first one's: puts them back into their own. To show
 * a test, `circuit_number` is that of the screen, so that the tested circuit stands there.
 */
export function returnCircuits(data: Data, circuit_number = data.tested_circuit ?? ''): Data {
  delete data.tested_circuit;
  if (circuit_number) exchangeWithFirst({ data, source: {}, circuit_number });
  return data;
}

/** The suction pressures of all circuits, psig, as far as they have been measured. */
export const suctionPressures = ({ data, globalVars }: EngineState): number[] =>
  CIRCUITS.slice(0, Number(globalVars.equipmentOf()?.num_of_circuits)).flatMap(
    (circuit) => readingOf(data[circuitKey('pressure_evaporator', circuit)]) ?? [],
  );

/**
 * Does `work` with the circuit on the screen. Meanwhile its readings stand where those of a single circuit do, so that
 * formulas, findings and saved tests need to know of one only.
 */
export function ofCircuit<T>(engine: EngineState, work: () => T): T {
  const circuit = engine.circuit_number;
  if (!circuit) return work();
  exchangeWithFirst(engine);
  engine.circuit_number = '';
  try {
    return work();
  } finally {
    engine.circuit_number = circuit;
    exchangeWithFirst(engine);
  }
}
