// The houses that the advice is tried in: a sample with a fixed seed, so that two runs can be compared.

/** What is wrong, in a mild and in a strong degree; for valves and fixed devices where they differ. */
export const FAULTS = {
  none: [{}, {}],
  'low charge': [{ charge: 0.85 }, { charge: 0.68 }],
  'high charge': [{ charge: 1.15 }, { charge: 1.32 }],
  'clogged device': {
    TXV: [{ restriction: 0.48 }, { restriction: 0.62 }],
    Piston: [{ restriction: 0.2 }, { restriction: 0.42 }],
  },
  'dirty condenser': [{ fouling: 0.4 }, { fouling: 0.62 }],
  'clogged filter': [{ airflow: 0.75 }, { airflow: 0.5 }],
  'too much air': [{ airflow: 1.2 }, { airflow: 1.4 }],
  'worn compressor': [{ wear: 0.13 }, { wear: 0.3 }],
  'loose bulb': { TXV: [{ looseBulb: 9 }, { looseBulb: 18 }] },
  'piston too large': { Piston: [{ wrongPiston: 0.15 }, { wrongPiston: 0.35 }] },
  'piston too small': { Piston: [{ wrongPiston: -0.12 }, { wrongPiston: -0.25 }] },
  'foreign gas': [{ foreignGas: 0.08 }, { foreignGas: 0.16 }],
};

const REFRIGERANTS = ['R410A', 'R22', 'R32', 'R454B', 'R407C', 'R134a', 'R290', 'R404A', 'R452B'];
const CONDENSERS = { '10-12': 25, '13-16': 20, '17+': 15 };
/** CFM per ton */
const AIRFLOWS = [300, 350, 400, 450, 500];
/** Those that the app offers. */
export const USUAL_AIRFLOWS = [350, 400, 450];
/** m */
const HEIGHTS = [0, 0, 1000, 2000];

/** Numbers from 0 to 1, the same ones for the same seed. */
function chance(seed) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const pressureAt = (height) => 14.696 * (1 - 2.2558e-5 * height) ** 5.2559;

/** A house as they come, with what is wrong in it. */
function houseOf(random, { heats, device, fault, degree, change, perTon }) {
  const from = (least, most) => least + random() * (most - least);
  const pick = (list) => list[Math.floor(random() * list.length)];
  const efficiency = pick(Object.keys(CONDENSERS));
  return {
    heats,
    device,
    fault,
    degree,
    change,
    perTon,
    efficiency,
    refrigerant: pick(REFRIGERANTS),
    approach: CONDENSERS[efficiency] + from(-2.5, 2.5),
    coil: from(1, 1.5),
    strength: from(0.92, 1.08),
    superheat: from(8, 12),
    subcooling: from(9, 11),
    winterSubcooling: from(3, 18),
    weather: {
      outdoor: heats ? from(10, 60) : from(70, 105),
      indoor: heats ? from(66, 74) : from(71, 80),
      humidity: heats ? from(25, 45) : from(38, 64),
      atmosphere: pressureAt(pick(HEIGHTS)),
    },
  };
}

const degreesOf = (fault, device) => FAULTS[fault][device] ?? (Array.isArray(FAULTS[fault]) ? FAULTS[fault] : []);

/** So many houses of each fault, degree, device, airflow and season. */
export function* cases(count, seasons) {
  let seed = 0;
  for (const heats of seasons)
    for (const device of ['TXV', 'Piston'])
      for (const fault of Object.keys(FAULTS))
        for (const [degree, change] of degreesOf(fault, device).entries())
          for (const perTon of AIRFLOWS)
            for (let house = 0; house < count; house++)
              yield houseOf(chance(++seed), { heats, device, fault, degree, change, perTon });
}

/** What a technician may leave out: he owns no hygrometer, or never chooses the size. */
export const LEFT_OUT = {
  nothing: {},
  'the humidity': { hasHygrometer: false },
  'the size': { hasSize: false },
  both: { hasHygrometer: false, hasSize: false },
};

/** Air conditioners with usual airflows, each of them read in all of these ways. */
export function* partlyKnown(count) {
  for (const house of cases(count, [false]))
    if (USUAL_AIRFLOWS.includes(house.perTon))
      for (const [leftOut, lacks] of Object.entries(LEFT_OUT)) yield { ...house, leftOut, ...lacks };
}

/** Two things that are wrong at once. */
const PAIRS = [
  ['dirty condenser', 'high charge'],
  ['dirty condenser', 'low charge'],
  ['dirty condenser', 'clogged filter'],
  ['clogged filter', 'low charge'],
  ['clogged filter', 'high charge'],
  ['foreign gas', 'low charge'],
];

/** What makes a fault harder to see. */
const SITUATIONS = {
  usual: () => ({}),
  'no gauges': () => ({ hasGauges: false }),
  '10,000 ft': ({ weather }) => ({ weather: { ...weather, atmosphere: pressureAt(3048) } }),
  // An old system has a small condenser, and the technician hasn't entered its efficiency.
  'old, no SEER': () => ({ efficiency: undefined, approach: 28 }),
  'part load': () => ({ stage: 0.7 }),
  'cold return': ({ heats, weather }) => ({ weather: { ...weather, indoor: heats ? 60 : 65 } }),
};
export const SITUATION_NAMES = Object.keys(SITUATIONS);

/** The same houses, so many of them, in each situation: sound, with each fault, and with two. */
export function* faultyHouses(count) {
  for (const heats of [false, true])
    for (const device of ['TXV', 'Piston'])
      for (const faults of [...Object.keys(FAULTS).map((fault) => [fault]), ...PAIRS]) {
        const degrees = faults.map((fault) => degreesOf(fault, device));
        if (degrees.some(({ length }) => !length)) continue;
        for (const [place, situation] of SITUATION_NAMES.entries())
          for (let number = 0; number < count; number++) {
            const degree = number % 2;
            const change = Object.assign({}, ...degrees.map((list) => list[degree]));
            const given = {
              heats,
              device,
              fault: faults.join(' + '),
              degree,
              change,
              perTon: USUAL_AIRFLOWS[number % 3],
            };
            const house = houseOf(chance(1000 * place + number), given);
            yield { ...house, faults, situation, number, ...SITUATIONS[situation](house) };
          }
      }
}

/** Sound systems, of which hardly a finding is right, however small. Unless it says so, they are read with all instruments. */
export const SOUND_KINDS = {
  cooling: {},
  // Moist air loads both coils.
  'humid house': { isHumid: true },
  heating: { heats: true },
  // With a flow hood. Else the airflow is estimated.
  'cooling, hood': { measuresAir: true },
  'heating, hood': { heats: true, measuresAir: true },
  'no gauges': { hasGauges: false },
  'mini-split': { hasGauges: false, systemType: 'Mini-split' },
};

/** W per CFM, from a new motor to an old one. */
const FAN_EFFICACIES = [0.28, 0.35, 0.45, 0.52];

/** So many sound systems of each kind, with valves and with pistons. */
export function* soundSystems(count) {
  for (const [kind, { heats = false, isHumid, ...own }] of Object.entries(SOUND_KINDS))
    for (const device of own.systemType ? ['TXV'] : ['TXV', 'Piston'])
      for (let number = 0; number < count; number++) {
        const given = { heats, device, fault: 'none', degree: 0, change: {}, perTon: USUAL_AIRFLOWS[number % 3] };
        const house = houseOf(chance(5000 + number), given);
        if (isHumid) house.weather.humidity = 66 + (number % 15);
        yield { ...house, ...own, kind, fanEfficacy: FAN_EFFICACIES[number % 4] };
      }
}
