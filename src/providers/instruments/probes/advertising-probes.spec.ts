/*
 * Feeds packets to the Fieldpiece, UEi and Sporlan drivers and checks the whole path of a reading:
 * decoding, correction by zero or offset, the slot its probe is given, and the engine value that
 * slot feeds. The three drivers of a bench share one set of needs, hence one engine, so they can
 * also compete for a value. Time is faked, because a probe's state depends on the age of its last
 * packet. Handlers are called directly, and checkActivity, runCalcs and disconnect run where a
 * test calls for them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { fieldpieceManifold, fieldpieceProbe } from '../../../../local/instruments/fieldpiece';
import { sporlanProPacket } from '../../../../local/instruments/sporlan-pro';
import { ueiPacket } from '../../../../local/instruments/uei';
import type { ProbeStatus } from '../connection/driver';
import { packet, probeBench } from '../instruments.fixture';
import { FPConnect } from './fieldpiece/fp-connect';
import { SporlanProConnect } from './sporlan-pro/sporlan-pro-connect';
import { UEIConnect } from './uei/uei-connect';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The drivers are handed out only when all are ready, since a restarted driver has its stored
 * mappings back only after that.
 */
async function bench() {
  const made = probeBench();
  const drivers = {
    fp: new FPConnect(made.needs),
    uei: new UEIConnect(made.needs),
    pro: new SporlanProConnect(made.needs),
  };
  await Promise.all(Object.values(drivers).map(({ ready }) => ready));
  return { ...made, ...drivers };
}

describe('packets composed after the format', () => {
  it('of a Fieldpiece manifold feed five values', async () => {
    const { fp, engine } = await bench();
    // Values are tenths with the low byte first: a004 is 0x04a0, or 1184, and reads 118.4; 0b02 is
    // 0x020b, or 523, and reads 52.3.
    fp.handlerManifold(packet('4650005412345678a004800d0b02bd0300000000000071030104400000'), -60);
    expect(engine.data).toMatchObject({
      pressure_evaporator: 118.4,
      pressure_condenser: 345.6,
      temperature_suction_line_condenser: 52.3,
      temperature_liquid_line: 95.7,
      temperature_outdoor_dry_bulb: 88.1,
    });
    // One manifold is listed as five probes, whose serials are its own with a digit from 0 to 4 in
    // front.
    expect(fp.probes_active.map(({ serial, model, battery }) => [serial, model, battery])).toEqual(
      ['0', '1', '2', '3', '4'].map((digit) => [`${digit}12345678`, 'SM480V', 4]),
    );
  });

  it('of UEi and Sporlan feed pressures and lines', async () => {
    const { uei, pro, engine } = await bench();
    // One packet carries a pressure and a line temperature, and each handler picks its own part.
    // Here the high byte comes first: 2e40 is 11840 hundredths, so 118.4, and 020b is 523 tenths,
    // so 52.3.
    const both = packet('ff02004144150504d20000002e4003004146150510e100020b0104000000');
    uei.handlerPressureProbe(both, null);
    uei.handlerTemperatureProbe(both, null);
    expect(engine.data).toMatchObject({ pressure_condenser: 118.4, temperature_liquid_line: 52.3 });
    expect(uei.probes_active.map(({ serial }) => serial)).toEqual(['01AD2105123401', '01AF2105432101']);

    pro.handlerPressureProbe(packet('48025a00800d'), 'A1', null, 'high');
    // The Sporlan probe gets its slot and is listed with 345.6, yet the engine keeps 118.4,
    // because the UEi driver already holds that value as its source.
    expect(pro.probes_active[0]).toMatchObject({ value: 345.6, battery: 90, mapping: 'pressure_condenser' });
    expect(engine.data.pressure_condenser).toBe(118.4);
    expect(engine.source.pressure_condenser).toBe('UEi HUB');
  });
});

describe('readings', () => {
  it('come out as simulated probes encode them', async () => {
    const { fp, uei, pro } = await bench();
    fp.handlerTemperatureProbe(fieldpieceProbe('clamp', '10000001', -12.3), null);
    fp.handlerHygrometerProbe(fieldpieceProbe('hygrometer', '30000001', 75.5, 48.2), null);
    fp.handlerManifold(
      fieldpieceManifold('12345678', {
        lowPressure: 118.4,
        highPressure: 345.6,
        suctionLine: 52.3,
        liquidLine: 95.7,
        outdoorAir: 88.1,
      }),
      null,
    );
    uei.handlerHygrometerProbe(ueiPacket({ number: 7, air: -10, humidity: 50 }), null);
    pro.handlerTemperatureProbe(sporlanProPacket('TF', 23), 'T1', null);
    const shown = [fp, uei, pro].flatMap((driver) => driver.probes_active.map(({ value, value2 }) => [value, value2]));
    // The list may hold more than is named here: the manifold adds five entries, and two of them
    // are checked.
    expect(shown).toEqual(
      expect.arrayContaining([
        [-12.3, null],
        [75.5, 48.2],
        [118.4, null],
        [88.1, null],
        [-10, 50],
        [23, null],
      ]),
    );
  });

  // The two bytes are a signed number of tenths, low byte first: ffff is -1 and reads -0.1. The
  // rows sit on both edges of the span that counts as no reading: 10000 still reads 1000 and 10001
  // nothing, 60000 reads nothing and 60001, which is -5535 when signed, reads -553.5.
  it.each([
    ['ffff', -0.1],
    ['1127', null],
    ['1027', 1000],
    ['60ea', null],
    ['61ea', -553.5],
  ])('a Fieldpiece clamp that sends %s reads %s', async (bytes, value) => {
    const { fp, engine } = await bench();
    // Set beforehand, so that the rows expecting null show a value being emptied and not one that
    // was left unwritten.
    engine.data.temperature_liquid_line = 5;
    fp.handlerTemperatureProbe(packet(`46500046100000010900000000${bytes}0000000104000000`), null);
    expect(engine.data.temperature_liquid_line).toBe(value);
  });

  // The probe sends absolute pressure and the atmosphere is taken off: 154 - 14.696 is 139.304.
  // With 15 the rest is 0.304, which the dead band below 1 turns into 0.
  it.each([
    [154, 139.304],
    [15, 0],
  ])('a Fieldpiece pressure probe at %s psia reads %s', async (absolute, gauge) => {
    const { fp, engine } = await bench();
    engine.data.pressure_atmospheric = 14.696;
    fp.handlerPressureProbe(fieldpieceProbe('pressure', '20000001', absolute), null);
    expect(engine.data.pressure_condenser).toBeCloseTo(gauge, 9);
  });

  // Four bytes hold signed hundredths, high byte first. 0x64 is 100 and reads 1, the smallest
  // pressure outside the dead band; 0x63 is 0.99 and -1 is -0.01, and both become 0.
  it.each([
    ['ffffffff', 0],
    ['00000064', 1],
    ['00000063', 0],
    ['ffffd8f0', -100],
  ])('a UEi pressure probe that sends %s reads %s', async (bytes, value) => {
    const { uei } = await bench();
    uei.handlerPressureProbe(packet(`ff02004144150504d200${bytes}03`), null);
    expect(uei.probes_active[0].value).toBe(value);
  });

  // The dead band works on the raw pressure, before the stored zero is taken off: 0900 is 0.9,
  // becomes 0 and reads 0 - 1.5 = -1.5, while 1400 is 2.0 and reads 0.5. A raw -0.5 passes through
  // unchanged.
  it.each([
    ['0500', 0, 0],
    ['8403', 0, 90],
    ['fbff', 0, -0.5],
    ['1400', 1.5, 0.5],
    ['0900', 1.5, -1.5],
  ])('a Sporlan pressure probe that sends %s with a zero of %s reads %s', async (bytes, zero, value) => {
    const { pro } = await bench();
    pro.probes_storage['P1'] = { zero };
    // The first packet makes the entry, which picks up the stored zero. The correction looks for
    // the zero in a listed entry, so only the second packet is read with it.
    pro.handlerPressureProbe(packet('48025a000000'), 'P1', null, 'low');
    pro.handlerPressureProbe(packet(`48025a00${bytes}`), 'P1', null, 'low');
    expect(pro.probes_active[0].value).toBeCloseTo(value, 9);
  });

  // The probe sends tenths of a degree Celsius and the driver keeps Fahrenheit: fa00 is 25.0 °C,
  // so 77, and ceff is -5.0 °C, so 23. 0215 is 537.8 °C, just above 1000 °F, and gives no reading.
  it.each([
    ['fa00', 77],
    ['ceff', 23],
    ['0215', null],
  ])('a Sporlan temperature probe that sends %s reads %s', async (bytes, value) => {
    const { pro } = await bench();
    pro.handlerTemperatureProbe(packet(`48025a00${bytes}`), 'T1', null);
    expect(pro.probes_active[0].value).toBe(value);
  });
});

describe('slots', () => {
  const clamp = (serial: string, value = 90): Uint8Array => fieldpieceProbe('clamp', serial, value);

  it('are filled in order, and by hand once the discharge line is held', async () => {
    const { fp, globals } = await bench();
    for (const serial of ['10000001', '10000002', '10000003', '10000004'])
      fp.handlerTemperatureProbe(clamp(serial), null);
    expect(fp.probes_mapped).toMatchObject({
      clamp_red: '10000001',
      clamp_blue: '10000002',
      clamp_discharge: '10000003',
      clamp_vapor: null,
    });
    // The red slot is free again, yet the fourth clamp does not get it: as long as the discharge
    // slot is held, clampSlot offers nothing.
    fp.clearMapping('10000001');
    fp.handlerTemperatureProbe(clamp('10000004'), null);
    expect(fp.getMapping('10000004')).toBeNull();
    globals.disableAutoMap = true;
    fp.handlerPressureProbe(fieldpieceProbe('pressure', '20000001', 100), null);
    expect(fp.getMapping('20000001')).toBeNull();
    // Four clamps and the pressure probe: losing a slot, or getting none, does not take a probe
    // off the list.
    expect(fp.probes_active).toHaveLength(5);
  });

  it('keep Sporlan pressure probes on their own side', async () => {
    const { pro } = await bench();
    pro.handlerPressureProbe(sporlanProPacket('LP', 100), 'L1', null, 'low');
    pro.handlerPressureProbe(sporlanProPacket('LP', 100), 'L2', null, 'low');
    // The second low-side probe stays without a slot although the condenser's is free, since a
    // pressure on the wrong side would mislead.
    expect([pro.getMapping('L1'), pro.getMapping('L2')]).toEqual(['pressure_evaporator', null]);
  });

  it('are as they were after a restart, with zero, offset and label', async () => {
    const { uei, needs, dialogs } = await bench();
    uei.handlerPressureProbe(ueiPacket({ number: 1, pressure: 0 }), null);
    uei.handlerPressureProbe(ueiPacket({ number: 2, pressure: 3 }), null);
    // The first probe heard takes the condenser's slot and the second the evaporator's, which is
    // listed first. So low is number 2, whose pressure of 3 becomes its zero, and high is number
    // 1.
    const [low, high] = uei.probes_active;
    uei.setLabel(high, '3 - Red');
    dialogs.answers.push('Zero');
    await uei.zeroPressure(low);
    // A second driver on the same needs stands for the restarted app: what it knows comes from
    // storage.
    const again = new UEIConnect(needs);
    await again.ready;
    expect(again.probes_mapped).toEqual(uei.probes_mapped);
    again.handlerPressureProbe(ueiPacket({ number: 2, pressure: 5 }), null);
    // Sent twice because the first packet only makes the entry with its stored zero of 3; the
    // second then reads 5 - 3 = 2.
    again.handlerPressureProbe(ueiPacket({ number: 2, pressure: 5 }), null);
    expect(again.probes_active[0]).toMatchObject({ zero: 3, value: 2 });
    expect(again.getLabel(high.serial)).toBe('3 - Red');
  });

  it('take any serial that comes off the air', async () => {
    const { pro } = await bench();
    // These are names that ordinary objects inherit. Used as keys, they must still be stored and
    // found like other serials, and a name that was not stored, such as toString, must give 0 and
    // not an inherited function.
    for (const serial of ['__proto__', 'constructor']) {
      pro.handlerTemperatureProbe(sporlanProPacket('TF', 70), serial, null);
      pro.offsetLineTemperature(
        pro.probes_active.find((probe) => probe.serial === serial)!,
        0.1,
      );
    }
    expect(pro.probes_active.map(({ offset }) => offset)).toEqual([0.1, 0.1]);
    expect(pro.getOffset('__proto__')).toBe(0.1);
    expect(pro.getOffset('toString')).toBe(0);
  });
});

it.each([
  [
    'uei',
    [
      'pressure_evaporator',
      'pressure_condenser',
      'temperature_suction_line_condenser',
      'temperature_liquid_line',
      'temperature_discharge_line',
      'temperature_vapor_line',
      'relative_humidity_supply',
      'relative_humidity_return',
      'relative_humidity_outdoor',
    ],
  ],
  [
    'pro',
    [
      'pressure_evaporator',
      'pressure_condenser',
      'temperature_suction_line_condenser',
      'temperature_liquid_line',
      'temperature_discharge_line',
      'temperature_vapor_line',
      'temperature_outdoor_dry_bulb',
      'temperature_entering_dry_bulb',
    ],
  ],
] as const)('%s probes are listed by their places, those without one last', async (family, places) => {
  const driver = (await bench())[family];
  // The places start in reverse, and the next line moves the entry without a slot from the end to
  // the front, so the sort has to turn the whole list around.
  driver.probes_active = [null, ...places].reverse().map((mapping) => ({ mapping }) as ProbeStatus);
  driver.probes_active.unshift(driver.probes_active.pop()!);
  driver.reorderArray();
  expect(driver.probes_active.map(({ mapping }) => mapping)).toEqual([...places, null]);
});

describe('claims', () => {
  it.each(['fp', 'uei'] as const)(
    'make the humidity of %s the measured one, and the wet bulb follow',
    async (family) => {
      const { engine, ...drivers } = await bench();
      const given = { relative_humidity_entering: true, relative_humidity_leaving: true };
      // Both humidities start out marked as calculated. The reading clears the mark of the
      // entering one alone, and runCalcs then marks the wet bulb it derives from that reading.
      engine.data.calculated = { ...given };
      if (family === 'fp') drivers.fp.handlerHygrometerProbe(fieldpieceProbe('hygrometer', '30000001', 70, 50), null);
      else drivers.uei.handlerHygrometerProbe(ueiPacket({ number: 1, air: 70, humidity: 50 }), null);
      drivers[family].runCalcs();
      expect(engine.data.calculated).toEqual({
        ...given,
        relative_humidity_entering: false,
        temperature_entering_wet_bulb: true,
      });
    },
  );

  it('leave captured values alone, and take over what a program filled in', async () => {
    const { uei, engine } = await bench();
    engine.source.temperature_entering_dry_bulb = 'DozidadUzede';
    const air = (value: number) => ueiPacket({ number: 9, air: value, humidity: value });
    uei.handlerHygrometerProbe(air(70), null);
    // Capturing the temperature freezes the humidity of the same air too, so both stay at 70 while
    // the heating value, which is not captured, moves on to 80.
    engine.data.temperature_entering_dry_bulb_captured = Date.now();
    uei.handlerHygrometerProbe(air(80), null);
    expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: 70, relative_humidity_entering: 70 });
    expect(engine.data_heating.temperature_return).toBe(80);
    // Releasing the slots leaves the captured temperature and its source in place, but empties the
    // humidity, for which no capture of its own is set.
    await uei.disconnect(true);
    expect(engine.data.temperature_entering_dry_bulb).toBe(70);
    expect(engine.source.temperature_entering_dry_bulb).toBe('UEi HUB');
    expect(engine.data.relative_humidity_entering).toBeNull();
  });
});

describe('silence', () => {
  // Its last age in ms at which a probe is lively, slow, nearly lost and lost; then its reading is gone.
  const USUAL = [2_000, 6_000, 10_000, 60_000];
  const HYGROMETER = [20_000, 40_000, 60_000, 600_000];
  it.each([
    ['fp', 'pressure_condenser', USUAL],
    ['fp', 'temperature_entering_dry_bulb', HYGROMETER],
    ['uei', 'pressure_condenser', USUAL],
    ['uei', 'temperature_entering_dry_bulb', HYGROMETER],
    ['pro', 'pressure_condenser', USUAL],
  ] as const)('of a %s probe that feeds %s is told by the age of its last packet', async (family, key, ages) => {
    const { engine, ...drivers } = await bench();
    const { fp, uei, pro } = drivers;
    const send = {
      fp: () =>
        key === 'pressure_condenser'
          ? fp.handlerPressureProbe(fieldpieceProbe('pressure', '20000001', 100), null)
          : fp.handlerHygrometerProbe(fieldpieceProbe('hygrometer', '30000001', 70, 50), null),
      uei: () =>
        key === 'pressure_condenser'
          ? uei.handlerPressureProbe(ueiPacket({ number: 1, pressure: 85 }), null)
          : uei.handlerHygrometerProbe(ueiPacket({ number: 2, air: 70, humidity: 50 }), null),
      pro: () => pro.handlerPressureProbe(sporlanProPacket('HP', 85), 'H1', null, 'high'),
    };
    send[family]();
    const driver = drivers[family];
    const [entry] = driver.probes_active;
    const sent = Date.now();
    const at = (age: number) => {
      // The clock is set without running timers, so each state comes from this one call of
      // checkActivity.
      vi.setSystemTime(sent + age);
      driver.checkActivity();
      return [entry.activity, driver.silentReadings.includes(key), entry.value !== null, engine.data[key] !== null];
    };
    // Each limit is tried 1 ms before and exactly at it, where the next stage begins: an activity
    // of 3 at 1,999 ms is 2 at 2,000 ms. At the third limit the reading counts as silent but is
    // still shown; at the fourth it is emptied and no longer listed as silent.
    expect(ages.flatMap((age) => [age - 1, age]).map(at)).toEqual([
      [3, false, true, true],
      [2, false, true, true],
      [2, false, true, true],
      [1, false, true, true],
      [1, false, true, true],
      [0, true, true, true],
      [0, true, true, true],
      [0, false, false, false],
    ]);
    expect(engine.source[key]).toBeNull();
  });

  it('of one averaged air probe leaves the mean to the other', async () => {
    const { fp, engine } = await bench();
    const air = (serial: string, value: number, humidity: number) =>
      fp.handlerHygrometerProbe(fieldpieceProbe('hygrometer', serial, value, humidity), null);
    // The second slot of the pair is given by hand. Both probes then feed the same air, and the
    // engine gets their means: (70 + 72) / 2 = 71 and (40 + 50) / 2 = 45.
    fp.probes_mapped['hygrometer_red2'] = '30000002';
    air('30000001', 70, 40);
    air('30000002', 72, 50);
    expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: 71, relative_humidity_entering: 45 });
    expect(engine.data_heating.temperature_return).toBe(71);
    // Nor does one that measures somewhere else have a part in it.
    fp.mapProbe('30000001', 'hygrometer_outdoor');
    air('30000002', 72, 50);
    expect(engine.data.temperature_entering_dry_bulb).toBe(72);
    fp.mapProbe('30000001', 'hygrometer_red');
    air('30000001', 70, 40);
    expect(engine.data.temperature_entering_dry_bulb).toBe(71);
    // This is the age at which a hygrometer's values are given up. From then on the first probe's
    // 70 must stay out of the mean, however many packets the second one sends.
    vi.advanceTimersByTime(600_000);
    air('30000002', 72, 50);
    for (let packets = 0; packets < 3; packets++) {
      air('30000002', 72, 50);
      expect(engine.data).toMatchObject({ temperature_entering_dry_bulb: 72, relative_humidity_entering: 50 });
    }
  });

  it('of the whole family empties the gauges and says so', async () => {
    const { fp, engine, dialogs } = await bench();
    fp.handlerPressureProbe(fieldpieceProbe('pressure', '20000001', 100), null);
    fp.runCalcs('logit');
    const derived = engine.data.temperature_saturation_condenser;
    await fp.disconnect();
    expect(engine.data.pressure_condenser).toBeNull();
    // The saturation temperature came from the lost pressure, so disconnecting has to calculate
    // again and not just empty the readings.
    expect(engine.data.temperature_saturation_condenser).not.toBe(derived);
    expect(dialogs.said).toEqual(['Check Probes']);
  });

  it('does not clear the probe that took over the slot', async () => {
    const { fp, engine } = await bench();
    const send = (serial: string) => fp.handlerPressureProbe(fieldpieceProbe('pressure', serial, 100), null);
    send('20000001');
    fp.clearMapping('20000001');
    send('20000002');
    // The first probe reaches the age at which its values are cleared, but it no longer has a
    // slot, so the pressure of its successor must survive.
    vi.advanceTimersByTime(60_000);
    send('20000002');
    expect(engine.data.pressure_condenser).toBeGreaterThan(80);
  });
});

describe('zero and offset', () => {
  it('do nothing without a reading', async () => {
    const { fp, engine, dialogs } = await bench();
    const send = () => {
      fp.handlerPressureProbe(fieldpieceProbe('pressure', '20000001', 100), null);
      fp.handlerScale(fieldpieceProbe('scale', '40000001', 10), null);
      fp.handlerTemperatureProbe(fieldpieceProbe('clamp', '10000001', 70), null);
    };
    send();
    // Disconnecting empties the readings but keeps the entries, which leaves listed probes without
    // a value to zero or to offset.
    fp.handlerDisconnect(true);
    for (const probe of fp.probes_active) {
      await fp.zeroPressure(probe, 'log_tare');
      fp.offsetLineTemperature(probe, 0.1);
    }
    expect(dialogs.said).toEqual([]);
    expect(engine.data.refrigerant_charge_log ?? []).toEqual([]);
    expect(fp.probes_storage).toEqual({});
  });

  it('ask before a pressure is taken as nothing', async () => {
    const { uei, dialogs } = await bench();
    const send = () => uei.handlerPressureProbe(ueiPacket({ number: 1, pressure: 25 }), null);
    send();
    // No answer is waiting, so the question goes unconfirmed and the zero stays 0. Once Zero is
    // answered, 25 becomes the zero and the next packet reads 25 - 25 = 0.
    await uei.zeroPressure(uei.probes_active[0]);
    expect(uei.probes_active[0].zero).toBe(0);
    dialogs.answers.push('Zero');
    await uei.zeroPressure(uei.probes_active[0]);
    send();
    expect(uei.probes_active[0].value).toBe(0);
    expect(dialogs.said).toEqual(['Confirm Zero', 'Confirm Zero', 'Probe Successfully Zeroed']);
  });

  it('stay within 5 °F, and belong to their own probe', async () => {
    const { uei, dialogs } = await bench();
    // A line clamp's serial comes out one higher than the number in its packet, so 10 has to be
    // sent to get 0011.
    const send = (number: number) => uei.handlerTemperatureProbe(ueiPacket({ number: number - 1, line: 70 }), null);
    send(11);
    send(12);
    const first = uei.probes_active.find(({ serial }) => serial.includes('0011'))!;
    // Fifty steps of 0.1 reach the limit of 5, and the one after them is refused with a message.
    // The sum has to be rounded on the way, as adding 0.1 fifty times in floating point misses 5.
    for (let taps = 0; taps < 51; taps++) uei.offsetLineTemperature(first, 0.1);
    expect([first.offset, first.value, dialogs.said.length]).toEqual([5, 75, 1]);
    uei.offsetLineTemperature(first, -0.1);
    expect(first.offset).toBe(4.9);
    // The list changes its order; each clamp keeps its correction.
    uei.clearMapping(first.serial);
    uei.updateProbeActivity(first.serial);
    // The clamp that lost its slot comes back with its offset, 70 + 4.9 = 74.9, and its neighbour
    // stays at 70.
    send(11);
    send(12);
    expect(uei.probes_active.map(({ serial, value }) => [serial.slice(8, 12), value])).toEqual(
      expect.arrayContaining([
        ['0011', 74.9],
        ['0012', 70],
      ]),
    );
  });

  it('weigh what a bottle has lost', async () => {
    const { fp, engine, dialogs } = await bench();
    const weigh = (pounds: number) => fp.handlerScale(fieldpieceProbe('scale', '40000001', pounds), null);
    weigh(10);
    const scale = fp.probes_active[0];
    // With no gross weight stored, the scale is zeroed without a question. The 10 on it becomes
    // the zero, so 7.5 then reads -2.5, the weight taken from the bottle.
    await fp.zeroPressure(scale);
    weigh(7.5);
    expect(Number(scale.value)).toBeCloseTo(-2.5, 2);
    await fp.zeroPressure(scale, 'log_tare');
    // Logging again right after the tare adds nothing, because the scale already reads 0; the
    // total stays at -2.5.
    await fp.zeroPressure(scale, 'log_tare');
    weigh(7.5);
    expect(engine.data.weight_refrigerant).toBe(0);
    expect(Number(engine.data.refrigerant_charge_log_total)).toBeCloseTo(-2.5, 2);

    // With a gross weight stored, it asks first.
    weigh(12);
    await fp.zeroPressure(scale, 'save_gross');
    expect(dialogs.said).toEqual([]);
    const gross = () => [engine.data.weight_refrigerant_gross, engine.data.weight_refrigerant_gross_final];
    // Nobody confirms this time, so both gross weights stay as saved. The confirmed call after it
    // clears them and sets the scale's value to 0 without waiting for a packet.
    await fp.zeroPressure(scale);
    expect(gross()).toEqual([scale.value, scale.value]);
    dialogs.answers.push('Zero');
    await fp.zeroPressure(scale);
    expect([gross(), scale.value]).toEqual([[null, null], 0]);
    expect(dialogs.said).toEqual(['Confirm Zero', 'Confirm Zero', 'Probe Successfully Zeroed']);
  });

  it('offer nine labels in each colour', async () => {
    const { uei, pro, dialogs } = await bench();
    for (const [driver, count] of [
      [uei, 47],
      [pro, 29],
    ] as const) {
      await driver.setLabelActionSheet({ serial: 'x' } as never);
      // The last label stands third from the end, so two more rows follow the labels: 47 rows hold
      // 45 labels, nine in each of five colours, and 29 hold 27, nine in each of three.
      expect([dialogs.sheet.length, dialogs.sheet[0], dialogs.sheet[count - 3]]).toEqual([
        count,
        '1 - Blue',
        '9 - Gray',
      ]);
    }
  });
});
