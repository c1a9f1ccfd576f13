import { captureMark, CIRCUIT_QUANTITIES, circuitKey } from '../state/keys';
import type { EngineState } from '../state/engine-state';

function exchange(family: Partial<Record<string, unknown>>, one: string, other: string): void {
  const value = family[one];
  family[one] = family[other];
  family[other] = value;
}

function exchangeWithFirst({ data, source, circuit_number }: EngineState): void {
  for (const quantity of CIRCUIT_QUANTITIES) {
    const own = circuitKey(quantity, circuit_number);
    exchange(data, quantity, own);
    exchange(data, captureMark(quantity), captureMark(own));
    exchange(source, quantity, own);
  }
}

/**
 * Does something with the readings of the circuit that the screen names. Meanwhile they stand where those of a single
 * circuit do, so that formulas, findings and saved tests need to know of one only.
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
