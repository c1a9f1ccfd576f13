import { expect, it } from 'vitest';
import { createEngine } from '../create-engine';

/** A walk-in cooler at 35 °F on a summer's day. °F */
interface ColdBox {
  box?: number;
  boxAir?: number;
  coil?: number;
  condenser?: number;
  superheat?: number;
  subcooling?: number;
  device?: string;
}

function diagnose({ box = 35, boxAir = box, coil = boxAir - 10, condenser = 105, ...others }: ColdBox) {
  const { superheat = 9, subcooling = 10, device = 'TXV' } = others;
  const { engine, globals } = createEngine();
  engine.mode = globals.mode = 'Refrigeration';
  const unit = globals.equipmentOf()!;
  unit.targets = { ...unit.targets, box_temperature: box, temperature_difference_evaporator: 10 };
  engine.metering_device = device;
  engine.makeRefrigerantActive('R404A');
  engine.makeSEERActive('13-16');
  const dewPoint = engine.calculationPressure(coil, 'evaporator');
  const bubblePoint = engine.calculationPressure(condenser, 'condenser');
  Object.assign(engine.data, {
    pressure_evaporator: dewPoint,
    pressure_condenser: bubblePoint,
    temperature_suction_line_condenser: Number(engine.calculationSaturationForSHSC(dewPoint, 'evaporator')) + superheat,
    temperature_liquid_line: Number(engine.calculationSaturationForSHSC(bubblePoint, 'condenser')) - subcooling,
    temperature_outdoor_dry_bulb: 85,
    temperature_entering_dry_bulb: boxAir,
    relative_humidity_entering: 80,
    temperature_leaving_dry_bulb: boxAir - 8,
    relative_humidity_leaving: 90,
  });
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  return engine;
}

it.each<[string, ColdBox, string[]]>([
  ['runs well', {}, []],
  ['has a receiver', { subcooling: 2 }, []],
  ['has a capillary tube', { device: 'Cap. Tube', superheat: 12 }, []],
  ['is still pulling down', { boxAir: 60, coil: 42, condenser: 114, subcooling: 4, superheat: 14 }, []],
  [
    'pulls down with a capillary tube',
    { device: 'Cap. Tube', boxAir: 50, coil: 37, condenser: 111, subcooling: 4, superheat: 20 },
    [],
  ],
  ['is still warm, and floods its coil', { boxAir: 65, coil: 45, condenser: 114, superheat: 2 }, []],
  ['has an iced coil', { coil: 14, condenser: 100, superheat: 4 }, ['low_airflow']],
  ['has a dead fan', { coil: 5, condenser: 97, superheat: 1, subcooling: 4 }, ['low_airflow']],
  [
    'is low on charge',
    { boxAir: 45, coil: 12, condenser: 100, superheat: 30, subcooling: 0.2 },
    ['refrigerant_undercharge'],
  ],
  ['has a dirty condenser', { coil: 27, condenser: 123, subcooling: 4 }, ['dirty_condenser']],
  ['has a dead condenser fan', { boxAir: 39, coil: 33, condenser: 140, subcooling: 4 }, ['dirty_condenser']],
])('a cold box that %s', (_, box, faults) => {
  expect(diagnose(box).diagnostics.multi_point_analysis?.map(({ type }) => type)).toEqual(faults);
});

it('liquid that returns through a capillary tube is out of range', () => {
  const { diagnostics } = diagnose({ device: 'Cap. Tube', superheat: 0.3 });
  expect(diagnostics.superheat?.target_ref).toBe(-1);
});

it('a suction line and the air of a box at 0 °F are readings', () => {
  const { data } = diagnose({ box: 0, superheat: 10 });
  const dewPoint = Number(data.temperature_suction_line_condenser) - Number(data.superheat);
  expect(data.temperature_split).toBe(8);
  const engine = diagnose({ box: 0, superheat: -dewPoint });
  expect(Number(engine.data.temperature_suction_line_condenser)).toBeCloseTo(0, 9);
  engine.data.temperature_suction_line_condenser = 0;
  engine.runCalculations();
  expect(Number(engine.data.superheat)).toBeCloseTo(-dewPoint, 6);
});

it.each([0, 10])('a box at %d °F has a suction target', (box) => {
  const { targets, data } = diagnose({ box });
  expect(Number(targets.pressure_evaporator)).toBeCloseTo(Number(data.pressure_evaporator), 1);
});
