/*
 * Plays whole service calls through the engine and compares the faults or the advice that come out
 * with what the call is meant to show. A call is a set of gauge, clamp and air readings, which
 * answerCall turns into an engine; most calls start from a few shared ones and change only some
 * readings. The checks differ in strictness: one failure and hardly anything beside it, a named
 * fault with others that must stay away, or an exact list in ranked order. The last part drives
 * the guided charge on a faked clock and collects its texts. In a spread the later key wins, so
 * the order of keys matters, and a changed base moves the calls that are built on it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { SystemFault } from '../state/keys';
import { answerCall, type ServiceCall } from '../fixtures/service-call.fixture';

/** psia, at 5,000 ft */
const HIGH_UP = 12.2;

/** They say nothing against the system: the readings still move, some are missing, or the day isn't made for a test. */
const REMARKS = ['stability', 'key_factors', 'liquid_line_below_ambient', 'low_evaporator_load'];
/** What is said beside a system that has failed. */
const BESIDE = ['stability', 'key_factors'];

/**
 * Gives the types of the listed faults in the order in which the engine ranks them, so that a
 * comparison with toEqual checks the ranking as well. Without dismissals nothing is calculated
 * here, so answerCall has to hand over an engine that has already been through its diagnostics.
 */
const listed = (call: ServiceCall, cleared: SystemFault[] = []): string[] => {
  const engine = answerCall(call);
  // A dismissal takes effect only in a later run: runDiagnostics reads the cleared faults, sets
  // their votes to 0 and goes on from there. Hence the second calculation on the same engine, as
  // when a technician dismisses a fault that he has just been shown.
  if (cleared.length) {
    engine.diagnostics.multi_point_analysis_cleared = cleared;
    engine.runCalculations();
  }
  // An engine without any analysis makes this throw, so a call that was never judged can't pass
  // for one without faults.
  return engine.diagnostics.multi_point_analysis!.map(({ type }) => type);
};

/**
 * Only the weather is given; what a call leaves out is up to the fixture. Gauges and clamps are
 * missing here, so a case has to add those that it needs.
 */
const COOLING: ServiceCall = { outdoor: 95 };
const HEATING: ServiceCall = { mode: 'Heat Pump', outdoor: 17, returnAir: 68 };
/**
 * The base of most cooling cases. The first gauge is the suction side, the second the liquid side,
 * both in psig. For R-410A 118 psig means about 40 °F, so a suction line at 52 °F has about 12 °F
 * of superheat; 378 psig means about 112 °F, so a liquid line at 103 °F has about 9 °F of
 * subcooling.
 */
const SOUND: ServiceCall = { outdoor: 95, supplyAir: 57, gauges: [118, 378], suctionLine: 52, liquidLine: 103 };
/**
 * In heating the outdoor coil boils the refrigerant, so the suction line at 41 °F stays below the
 * 47 °F outdoors, and the house gets air that is 28 °F warmer than it returns: 98 against 70.
 */
const SOUND_HEATING: ServiceCall = {
  mode: 'Heat Pump',
  outdoor: 47,
  returnAir: 70,
  supplyAir: 98,
  gauges: [99, 359],
  suctionLine: 41,
  liquidLine: 99,
};
/**
 * With a single port there is a suction pressure but no liquid pressure. The explicit undefined is
 * needed, since the spread would otherwise bring along the 378 psig and the 103 °F liquid line of
 * SOUND.
 */
const MINI_SPLIT: ServiceCall = {
  ...SOUND,
  refrigerant: 'R32',
  device: 'EXV',
  tons: 1,
  gauges: [125, undefined],
  suctionLine: 50,
  liquidLine: undefined,
};
/**
 * Has to be spread after the base call, so that its undefined replaces the gauges that are there.
 * The calls that use it also choose one of the modes that begin with nist-efficiency. With
 * satisfies the shape is checked, while the type stays as narrow as the literal.
 */
const WITHOUT_GAUGES = { gauges: undefined } satisfies ServiceCall;

/**
 * The first entry becomes the title of the test through %s, the second is what the engine gets.
 */
type Calls = [met: string, call: ServiceCall][];

/** Both fans run, and the refrigerant is where it is coldest. */
const RESTS: ServiceCall = {
  ...COOLING,
  returnAir: 80,
  supplyAir: 80,
  gauges: [235, 235],
  suctionLine: 80,
  liquidLine: 93,
};
/**
 * Nearly equal pressures unite these calls: the two gauges lie at most 3 psi apart, except for the
 * broken valves, where a compressor that still turns makes 25 psi. The level varies widely, from
 * 40 psig in a cold R-22 heat pump to 240 in a warm R-32 system, so the level alone must not be
 * taken for a lost charge. A missing air probe or a measured airflow must not hide the failure
 * either.
 */
const COMPRESSOR_STANDS_STILL: Calls = [
  ['a burnt contactor', RESTS],
  ['a burnt contactor, a piston and R-22', { ...RESTS, refrigerant: 'R22', device: 'Piston', gauges: [143, 144] }],
  ['an open start winding and R-32', { ...RESTS, refrigerant: 'R32', device: 'EXV', gauges: [240, 243] }],
  ['a tripped overload and R-134a', { ...RESTS, refrigerant: 'R134a', device: 'Piston', gauges: [87, 86] }],
  ['a burnt contactor at 5,000 ft', { ...RESTS, atmosphere: HIGH_UP, gauges: [238, 238] }],
  ['a burnt contactor, and a measured airflow', { ...RESTS, airflow: 1200 }],
  ['a burnt contactor, and no probe in the supply air', { ...RESTS, supplyAir: undefined }],
  ['a burnt contactor, and no probe outdoors', { ...RESTS, outdoor: undefined }],
  [
    'a locked rotor on a mild evening',
    { outdoor: 68, returnAir: 72, supplyAir: 72, gauges: [200, 202], suctionLine: 71, liquidLine: 69 },
  ],
  [
    'broken valves: it runs, and hardly pumps',
    {
      device: 'Piston',
      outdoor: 88,
      returnAir: 76,
      supplyAir: 73,
      gauges: [180, 205],
      suctionLine: 66,
      liquidLine: 88,
    },
  ],
  [
    'a heat pump that rests in a thaw',
    { ...HEATING, outdoor: 32, returnAir: 62, supplyAir: 62, gauges: [102, 104], suctionLine: 38, liquidLine: 50 },
  ],
  // So cold a system has little pressure, and yet all of its refrigerant.
  [
    'a heat pump that rests at 17 °F, while its strips heat',
    { ...HEATING, returnAir: 64, supplyAir: 86, gauges: [73, 74], suctionLine: 20, liquidLine: 45 },
  ],
  [
    'a heat pump with R-22 that rests at 17 °F',
    {
      ...HEATING,
      refrigerant: 'R22',
      device: 'Piston',
      returnAir: 60,
      supplyAir: 60,
      gauges: [40, 40],
      suctionLine: 22,
      liquidLine: 40,
    },
  ],
  [
    'a walk-in cooler that stands still',
    {
      mode: 'Refrigeration',
      refrigerant: 'R404A',
      box: 35,
      outdoor: 75,
      returnAir: 62,
      supplyAir: 62,
      gauges: [130, 130],
      suctionLine: 63,
      liquidLine: 73,
    },
  ],
  [
    'a reach-in refrigerator that stands still',
    {
      mode: 'Refrigeration',
      refrigerant: 'R134a',
      device: 'Cap. Tube',
      box: 37,
      outdoor: 72,
      returnAir: 66,
      supplyAir: 66,
      gauges: [65, 66],
      suctionLine: 68,
      liquidLine: 72,
    },
  ],
];

/** The piston goes on feeding a coil that boils nothing. */
const ICED: ServiceCall = {
  device: 'Piston',
  outdoor: 85,
  supplyAir: 55,
  gauges: [55, 300],
  suctionLine: 8,
  liquidLine: 90,
};
/**
 * The suction lines here are all below 20 °F, while the liquid side still has a pressure of its
 * own. Without gauges the clamps and the air have to do. The call with live readings must be
 * listed too: isTooEarly counts a frozen coil as plain and doesn't wait for stable readings. The
 * counterparts further down are a suction line at 22 °F while liquid is added and one at 29 °F on
 * a cool evening, which must not be called frozen.
 */
const COIL_FROZEN: Calls = [
  ['a coil full of ice', ICED],
  ['a coil full of ice, and no probe in the supply air', { ...ICED, supplyAir: undefined }],
  ['a coil full of ice, and no probe outdoors', { ...ICED, outdoor: undefined }],
  ['a coil full of ice, and 300 CFM measured', { ...ICED, airflow: 300 }],
  ['a coil full of ice at 5,000 ft', { ...ICED, atmosphere: HIGH_UP, gauges: [57, 302] }],
  ['a coil full of ice, and no gauges', { ...ICED, ...WITHOUT_GAUGES, mode: 'nist-efficiency' }],
  ['a coil full of ice, whose readings still move', { ...ICED, live: true }],
  ['a coil full of ice and R-22', { ...ICED, refrigerant: 'R22', gauges: [24, 182], suctionLine: 4 }],
  ['a coil full of ice and R-134a', { ...ICED, refrigerant: 'R134a', gauges: [11, 119], suctionLine: 12 }],
  [
    'a coil full of ice on a mild day',
    { ...ICED, outdoor: 72, returnAir: 72, supplyAir: 50, gauges: [50, 240], suctionLine: 5, liquidLine: 75 },
  ],
  [
    'a dead blower and a valve',
    { outdoor: 82, returnAir: 76, supplyAir: 62, gauges: [60, 285], suctionLine: 18, liquidLine: 85 },
  ],
  [
    'a dead blower, a valve and R-32',
    {
      refrigerant: 'R32',
      outdoor: 92,
      returnAir: 78,
      supplyAir: 64,
      gauges: [63, 335],
      suctionLine: 18,
      liquidLine: 95,
    },
  ],
  [
    'a dead blower, a valve and no gauges',
    { mode: 'nist-efficiency', outdoor: 95, returnAir: 79, supplyAir: 66, suctionLine: 16, liquidLine: 97 },
  ],
  [
    'a heat pump whose outdoor coil is full of ice',
    { ...HEATING, supplyAir: 74, gauges: [22, 225], suctionLine: -14, liquidLine: 72 },
  ],
  [
    'a heat pump full of ice, and no gauges',
    { ...HEATING, mode: 'nist-efficiency-hp', outdoor: 25, supplyAir: 80, suctionLine: -5, liquidLine: 75 },
  ],
  [
    'a heat pump full of ice, and no probe in the supply air',
    { ...HEATING, supplyAir: undefined, gauges: [22, 225], suctionLine: -14, liquidLine: 72 },
  ],
  [
    'a heat pump with a dead fan in mild air',
    {
      ...HEATING,
      device: 'Piston',
      outdoor: 45,
      returnAir: 70,
      supplyAir: 86,
      gauges: [60, 270],
      suctionLine: 13,
      liquidLine: 84,
    },
  ],
  [
    'a heat pump with R-22, full of ice while its strips heat',
    {
      ...HEATING,
      refrigerant: 'R22',
      outdoor: 30,
      supplyAir: 94,
      gauges: [14, 155],
      suctionLine: -8,
      liquidLine: 76,
    },
  ],
  [
    'a heat pump full of ice at 5,000 ft and 0 °F',
    { ...HEATING, atmosphere: HIGH_UP, outdoor: 0, supplyAir: 73, gauges: [14, 215], suctionLine: -28, liquidLine: 70 },
  ],
];

/**
 * The air leaves 14 °F warmer than it came, 90 against 76, while gauges and clamps stay close to
 * those of a sound system. Only the air tells of the strips, so a judgement by the refrigerant
 * alone would find nothing here.
 */
const STRIPS_ON: ServiceCall = { ...SOUND, returnAir: 76, supplyAir: 90, gauges: [120, 380], suctionLine: 54 };
/**
 * The return probe hangs in the cold supply air and reads the 57 °F that SOUND has there. The
 * humidity is high for the same reason: air that has just been cooled is close to saturation.
 */
const SWAPPED_PROBES: ServiceCall = { ...SOUND, returnAir: 57, humidity: 80, supplyAir: 75 };
/**
 * The air gains heat or loses next to none, though the system is meant to cool. RESTS comes up
 * again without its gauges: with them, equal pressures prove that the compressor stands still;
 * without them, a split of 80 - 80 = 0 is all there is, and the same unit is listed under this
 * fault.
 */
const AIR_NOT_COOLED: Calls = [
  ['heat strips that are on', STRIPS_ON],
  ['heat strips that are on, and no probe outdoors', { ...STRIPS_ON, outdoor: undefined }],
  ['heat strips that are on, and a measured airflow', { ...STRIPS_ON, airflow: 1200 }],
  ['heat strips that are on, and no gauges', { ...STRIPS_ON, ...WITHOUT_GAUGES, mode: 'nist-efficiency' }],
  // Without gauges a compressor that stands still shows in the air alone.
  ['a burnt contactor, and no gauges', { ...RESTS, ...WITHOUT_GAUGES, mode: 'nist-efficiency' }],
  ['small heat strips, which undo what the coil does', { ...SOUND, supplyAir: 74.6 }],
  // Nothing but the strips could warm the air so much, however little refrigerant there is.
  ['strips that are on, and a low charge', { ...STRIPS_ON, gauges: [62, 300], suctionLine: 68, liquidLine: 97 }],
  ['air probes that are swapped', SWAPPED_PROBES],
  [
    'air probes that are swapped, a piston and R-22',
    { ...SWAPPED_PROBES, refrigerant: 'R22', device: 'Piston', gauges: [69, 243] },
  ],
  [
    'air probes that are swapped at 5,000 ft',
    { ...SWAPPED_PROBES, atmosphere: HIGH_UP, gauges: [121, 390], liquidLine: 105 },
  ],
  [
    'a reversing valve that is stuck in heating, with a gauge on the true suction line',
    { outdoor: 88, returnAir: 76, supplyAir: 104, gauges: [190, 395], suctionLine: 76, liquidLine: 100 },
  ],
  [
    'a reversing valve that lets all hot gas by',
    { returnAir: 77, outdoor: 92, supplyAir: 76.5, gauges: [180, 310], suctionLine: 76, liquidLine: 94 },
  ],
];

/** Each day begins with R410A. */
const R22_AS_R410A: ServiceCall = { ...SOUND, gauges: [69, 233], liquidLine: 102 };
/**
 * The gauges belong to one refrigerant and the engine reckons with another. In R-22, 69 and 233
 * psig stand for about 40 and 112 °F, as 118 and 378 psig do in R-410A. Read as R-410A, 233 psig
 * means only about 80 °F, which is colder than both the 95 °F outdoors and the liquid line at 102
 * °F. No sound condenser can do that.
 */
const OTHER_REFRIGERANT: Calls = [
  ['R-22, read as R410A', R22_AS_R410A],
  ['R-22 and a piston, read as R410A', { ...R22_AS_R410A, device: 'Piston' }],
  ['R-22, read as R410A, and no probe outdoors', { ...R22_AS_R410A, outdoor: undefined }],
  // By the wrong curve there is no liquid left.
  [
    'R-22, read as R410A, on a cool evening',
    { ...R22_AS_R410A, outdoor: 68, gauges: [65, 140], suctionLine: 50, liquidLine: 74 },
  ],
  ['R-22, read as R410A, in winter', { ...SOUND_HEATING, gauges: [57, 212] }],
  ['R-410A, read as R22', { ...SOUND, refrigerant: 'R22' }],
  ['R-410A, read as R22, in winter', { ...SOUND_HEATING, refrigerant: 'R22' }],
  ['R-32 in a mini-split, which has a single port, read as R22', { ...MINI_SPLIT, refrigerant: 'R22' }],
];

const CHECK_PROBES: Calls = [
  ['hoses that are swapped', { ...SOUND, gauges: [378, 118] }],
  ['hoses that are swapped, and no probe outdoors', { ...SOUND, outdoor: undefined, gauges: [378, 118] }],
  ['hoses that are swapped, a piston and R-22', { ...SOUND, refrigerant: 'R22', device: 'Piston', gauges: [243, 69] }],
  ['hoses that are swapped, and R-134a', { ...SOUND, refrigerant: 'R134a', gauges: [158, 36] }],
  ['hoses that are swapped in winter', { ...SOUND_HEATING, gauges: [359, 99] }],
  ['clamps that are swapped', { ...SOUND, suctionLine: 103, liquidLine: 52 }],
  ['clamps that are swapped, and a piston', { ...SOUND, device: 'Piston', suctionLine: 103, liquidLine: 52 }],
  [
    'clamps that are swapped, and no gauges',
    { ...SOUND, ...WITHOUT_GAUGES, mode: 'nist-efficiency', suctionLine: 103, liquidLine: 52 },
  ],
  [
    'clamps that are swapped on a mild day',
    { outdoor: 70, returnAir: 74, supplyAir: 55, gauges: [114, 265], suctionLine: 79, liquidLine: 51 },
  ],
  ['clamps that are swapped in winter', { ...SOUND_HEATING, suctionLine: 99, liquidLine: 41 }],
  ['both hoses on the high side', { ...SOUND, gauges: [376, 378] }],
  [
    'both hoses on the high side of a piston system on a mild day',
    { device: 'Piston', outdoor: 75, supplyAir: 56, gauges: [292, 290], suctionLine: 52, liquidLine: 82 },
  ],
  // What is cooled by 18 °F is neither empty nor at rest.
  ['both hoses on the low side', { ...SOUND, gauges: [118, 119] }],
  // In heating the large line carries hot gas to the house.
  ['a hose on the large line in winter', { ...SOUND_HEATING, gauges: [366, 359] }],
];

/**
 * Differs from RESTS in nothing but the pressure. Both gauges agree in either call, so it's the
 * level that counts: at 80 °F indoors R-410A at rest holds about 235 psig as long as any liquid is
 * left, and 20 psig means that there is none.
 */
const EMPTY: ServiceCall = { ...RESTS, gauges: [20, 20] };
/**
 * What counts as empty depends on the refrigerant and on the cold. 20 psig in winter is an empty
 * heat pump, while 73 psig at 17 °F is a full one at rest, in the table of the compressors. The
 * last call has unequal gauges, 2 and 95 psig, since its compressor still runs on what little gas
 * there is.
 */
const REFRIGERANT_GONE: Calls = [
  ['a vacuum', { ...EMPTY, gauges: [-2, -2] }],
  ['20 psig', EMPTY],
  ['20 psig and a piston', { ...EMPTY, device: 'Piston' }],
  ['20 psig, a piston, and no probe for the humidity', { ...EMPTY, device: 'Piston', humidity: null }],
  ['R-22 at 12 psig', { ...EMPTY, refrigerant: 'R22', device: 'Piston', gauges: [12, 12] }],
  ['R-32 at 30 psig', { ...EMPTY, refrigerant: 'R32', gauges: [30, 31] }],
  ['R-134a at 4 psig', { ...EMPTY, refrigerant: 'R134a', gauges: [4, 4] }],
  ['20 psig at 5,000 ft', { ...EMPTY, atmosphere: HIGH_UP }],
  ['20 psig in winter', { ...HEATING, supplyAir: 68, gauges: [20, 20], suctionLine: 30, liquidLine: 50 }],
  // The strips heat the house, not the compressor.
  [
    'a last ounce, while the strips heat',
    { ...HEATING, supplyAir: 88, gauges: [2, 95], suctionLine: 18, liquidLine: 60 },
  ],
];

// Each row names the one failure that all calls of its table have to end in. Swapped probes and a
// wrong refrigerant share a row, because the engine lists both under the same fault; only the
// guided charge tells them apart in its text.
describe.each([
  ['compressor_bad_valves_open_bypass', COMPRESSOR_STANDS_STILL],
  ['low_airflow_evaporator_frozen', COIL_FROZEN],
  ['reversing_valve_bypassing', AIR_NOT_COOLED],
  ['check_liquid_line_probe_placement', [...CHECK_PROBES, ...OTHER_REFRIGERANT]],
  ['refrigerant_undercharge', REFRIGERANT_GONE],
])('%s, and nothing else, is found where a technician meets', (fault, calls) => {
  it.each(calls)('%s', (_, call) => {
    // listFailure sets to 0 whatever isn't in BESIDE_FAILURE, so one failure should be left. Of
    // those exceptions only the two in BESIDE are filtered out; a voltage or power factor finding
    // would still fail the case. An equal array also rules out an empty list and a second failure.
    expect(listed(call).filter((type) => !BESIDE.includes(type))).toEqual([fault]);
  });
});

// One example for four of the failures. It guards the way out for a technician who knows better:
// listFailure sets a fixed number of votes, which must not bring a dismissed fault back.
it.each<[string, ServiceCall, SystemFault]>([
  ['a compressor that stands still', RESTS, 'compressor_bad_valves_open_bypass'],
  ['a frozen coil', ICED, 'low_airflow_evaporator_frozen'],
  ['air that is not cooled', STRIPS_ON, 'reversing_valve_bypassing'],
  ['swapped hoses', { ...SOUND, gauges: [378, 118] }, 'check_liquid_line_probe_placement'],
])('%s is no longer listed once the technician has dismissed it', (_, call, fault) => {
  // Only the dismissed fault has to be gone. What the engine lists in its place is left open,
  // since other readings may speak up once the failure no longer silences them.
  expect(listed(call, [fault])).not.toContain(fault);
});

// The first one cools the air alone.
it.each<
  [
    met: string,
    first: ServiceCall,
    second: Required<Pick<ServiceCall, 'gauges' | 'suctionLine' | 'liquidLine'>>,
    found: (SystemFault | undefined)[],
  ]
>([
  [
    'stands still',
    SOUND,
    { gauges: [228, 230], suctionLine: 78, liquidLine: 94 },
    [undefined, 'compressor_bad_valves_open_bypass'],
  ],
  [
    'has lost nearly all of its refrigerant',
    SOUND,
    { gauges: [8, 120], suctionLine: 90, liquidLine: 97 },
    [undefined, 'refrigerant_undercharge'],
  ],
  [
    'holds R-22 like the first one, and is read as R410A',
    R22_AS_R410A,
    { gauges: [69, 233], suctionLine: 52, liquidLine: 102 },
    ['check_liquid_line_probe_placement', 'check_liquid_line_probe_placement'],
  ],
])('the second circuit %s', (_, first, { gauges, suctionLine, liquidLine }, expected) => {
  // With only one of two circuits at work the air is cooled less, so the supply air is set to 62
  // °F, 5 °F warmer than in SOUND. This replaces the supply air of the first circuit's call,
  // because both circuits share one air stream.
  const engine = answerCall({ ...first, supplyAir: 62 });
  const unit = engine.globalVars.equipmentOf()!;
  // The unit and the engine each keep their own record of the circuits. Both are set before the
  // first calculation, so that no run sees a half-configured system.
  Object.assign(unit, { multi_circuit: true, num_of_circuits: 2 });
  engine.multi_circuit_mode = true;
  // The readings of the second circuit lie beside those of the first, in fields that end in 2. The
  // first circuit keeps what answerCall has entered, which makes it possible to judge both in turn
  // on one engine.
  Object.assign(engine.data, {
    pressure_evaporator2: gauges[0],
    pressure_condenser2: gauges[1],
    temperature_suction_line_condenser2: suctionLine,
    temperature_liquid_line2: liquidLine,
  });
  // Only these failures are compared. The warm supply air of a half-working unit may well raise
  // other findings, and they are not the subject here.
  const failures: string[] = [
    'compressor_bad_valves_open_bypass',
    'refrigerant_undercharge',
    'check_liquid_line_probe_placement',
  ];
  // The order matters: the sound circuit is judged first and the failed one after it, on the same
  // engine. The results keep that order, so the first expected entry belongs to the first circuit.
  const found = ([undefined, 2] as const).map((circuit) => {
    engine.circuit_number = circuit ?? '';
    // The circuit has to be chosen before the runs. Three of them follow one another, and only the
    // list that stands after the last one is read.
    for (let pass = 0; pass < 3; pass++) engine.runCalculations();
    // Yields undefined where none of the failures is listed, which is just what the sound first
    // circuit is expected to give.
    return engine.diagnostics.multi_point_analysis?.find(({ type }) => failures.includes(type))?.type;
  });
  expect(found).toEqual(expected);
});

/**
 * These groups name faults that a case must not list. They are combined per case, so a name added
 * to a group tightens every case that refers to it.
 */
const OF_AIR = ['high_airflow', 'return_duct_leakage_suspected', 'low_airflow'];
const OF_CHARGE = ['refrigerant_undercharge', 'refrigerant_overcharge'];
/**
 * Brings together the piston, the valve with its bulb, a restriction and the two nist line
 * findings: whatever would send the technician to the refrigerant circuit's metering or its lines.
 */
const OF_DEVICE = [
  'oversized_or_missing_piston',
  'liquid_line_restriction',
  'txv_bulb_charge_lost',
  'txv_bulb_loose',
  'nist_suction_line',
  'nist_liquid_line',
];
/**
 * The liquid line is 35 °F warmer than the outdoor air, 130 against 95, where SOUND has 8 °F. The
 * suction pressure has risen along with the head, to 140 psig, which must not be taken for too
 * much air.
 */
const DEAD_FAN: ServiceCall = { ...SOUND, supplyAir: 62, gauges: [140, 580], suctionLine: 60, liquidLine: 130 };
/**
 * The compressor makes little difference between its sides: 326 - 165 = 161 psi, against 260 in
 * SOUND. High suction with a low head could also be read as a wrong piston or a wrong charge, and
 * those are the faults that these cases forbid.
 */
const WORN: ServiceCall = {
  ...SOUND,
  device: 'Piston',
  returnAir: 78,
  supplyAir: 69,
  gauges: [165, 326],
  suctionLine: 61,
  liquidLine: 98,
};
/**
 * In R-410A 148 psig means about 52 °F, exactly the temperature of the suction line, so there is
 * practically no superheat left. The split is down to 15 °F and the suction pressure is high, as
 * it would be with too much air.
 */
const LOOSE_BULB: ServiceCall = {
  outdoor: 92,
  returnAir: 76,
  supplyAir: 61,
  gauges: [148, 386],
  suctionLine: 52,
  liquidLine: 112,
};
/**
 * The valve holds only about 5 °F of superheat, at 140 psig and 54 °F, and this is right for an
 * electronic valve. The call has to be free of faults, and the guided charge must ask for full
 * load before it adds anything.
 */
const PART_LOAD: ServiceCall = {
  device: 'EXV',
  outdoor: 85,
  returnAir: 74,
  supplyAir: 56,
  gauges: [140, 305],
  suctionLine: 54,
  liquidLine: 92,
};
/** So hot and dry that the chart allows any superheat. */
const DESERT: ServiceCall = {
  refrigerant: 'R22',
  device: 'Piston',
  outdoor: 100,
  returnAir: 78,
  humidity: 40,
  supplyAir: 58,
  gauges: [76, 272],
  suctionLine: 48,
  liquidLine: 111,
};
/**
 * Same weather as DESERT, more refrigerant. 272 psig and 111 °F give about 12 °F of subcooling in
 * R-22, 289 psig and 108 °F about 20 °F. The superheat is of no help in such dry heat, so the
 * subcooling has to show the overcharge.
 */
const FULL_IN_DESERT: ServiceCall = { ...DESERT, gauges: [79, 289], suctionLine: 47, liquidLine: 108 };
/**
 * The suction line is at 82 °F while the air outdoors has 47. That air can't have warmed it by so
 * much, so the heat must come from hot gas. Compare the sound heat pump at 72 °F outdoors, whose
 * line at 66 °F stays below the air.
 */
const HOT_GAS: ServiceCall = { ...SOUND_HEATING, supplyAir: 90, gauges: [112, 330], suctionLine: 82, liquidLine: 96 };

// For defects that leave the system running, where some side effects are legitimate. The named
// fault must be listed and the innocent ones must not; whatever belongs to neither may appear as
// well. Where no fault is named, the case checks only what must not be blamed, as with the worn
// compressors.
it.each<[met: string, call: ServiceCall, named: string | undefined, innocent: string[]]>([
  ['a dead condenser fan, just before the cut-out', DEAD_FAN, 'dirty_condenser', [...OF_AIR, ...OF_DEVICE]],
  [
    'a dead condenser fan and R-22',
    { ...DEAD_FAN, refrigerant: 'R22', gauges: [84, 380] },
    'dirty_condenser',
    [...OF_AIR, ...OF_DEVICE],
  ],
  [
    'a dead condenser fan and R-32',
    { ...DEAD_FAN, refrigerant: 'R32', gauges: [144, 600] },
    'dirty_condenser',
    [...OF_AIR, ...OF_DEVICE],
  ],
  [
    'a dead condenser fan on a mild day',
    { outdoor: 75, supplyAir: 60, gauges: [133, 450], suctionLine: 57, liquidLine: 112 },
    'dirty_condenser',
    [...OF_AIR, ...OF_DEVICE],
  ],
  ['a compressor at 40 % and a piston', WORN, undefined, [...OF_DEVICE, ...OF_CHARGE]],
  [
    'a compressor at 40 %, a piston and R-22',
    { ...WORN, refrigerant: 'R22', gauges: [98, 201] },
    undefined,
    [...OF_DEVICE, ...OF_CHARGE],
  ],
  [
    'a compressor at 40 % and a piston on a mild day',
    { ...WORN, outdoor: 75, returnAir: 75, supplyAir: 66, gauges: [152, 240], suctionLine: 56, liquidLine: 78 },
    undefined,
    [...OF_DEVICE, ...OF_CHARGE],
  ],
  [
    'hot gas in the suction line of a heat pump',
    HOT_GAS,
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'hot gas in the suction line of a heat pump with a piston and R-22',
    { ...HOT_GAS, refrigerant: 'R22', device: 'Piston', gauges: [66, 212] },
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'a clamp on the large line in winter',
    { ...SOUND_HEATING, suctionLine: 148 },
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'hot gas in the suction line of a heat pump, and no gauges',
    { ...HOT_GAS, ...WITHOUT_GAUGES, mode: 'nist-efficiency-hp' },
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'hot gas in the suction line of a heat pump with a piston, and no gauges',
    { ...HOT_GAS, ...WITHOUT_GAUGES, mode: 'nist-efficiency-hp', device: 'Piston' },
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'a clamp on the large line in winter, and no gauges',
    { ...SOUND_HEATING, ...WITHOUT_GAUGES, mode: 'nist-efficiency-hp', suctionLine: 148 },
    'suction_line_temp_high',
    [...OF_AIR, ...OF_CHARGE, ...OF_DEVICE],
  ],
  [
    'liquid that is being added to the suction line',
    { ...SOUND, gauges: [118, 330], suctionLine: 22, liquidLine: 104 },
    undefined,
    ['low_airflow_evaporator_frozen'],
  ],
  // Less air would flood the compressor even more.
  ['a bulb that has come loose', LOOSE_BULB, 'txv_bulb_loose', OF_AIR],
  [
    'a leaking return duct, though its valve holds little superheat',
    { ...LOOSE_BULB, returnAir: 78, supplyAir: 64, gauges: [150, 392], suctionLine: 57.5, liquidLine: 108 },
    'return_duct_leakage_suspected',
    OF_CHARGE,
  ],
  ['a high charge in the desert', FULL_IN_DESERT, 'refrigerant_overcharge', [...OF_AIR, ...OF_DEVICE]],
  [
    'a dirty condenser in the desert',
    { ...DESERT, gauges: [82, 330], suctionLine: 49, liquidLine: 124 },
    'dirty_condenser',
    [...OF_CHARGE, ...OF_AIR, ...OF_DEVICE],
  ],
  ['heat strips that help a heat pump', { ...SOUND_HEATING, supplyAir: 124 }, 'low_airflow', OF_CHARGE],
  // The air is cold, and the gauges tell why.
  [
    'a low charge that frosts the inlet of the coil',
    { ...SOUND, supplyAir: 65, gauges: [70, 320], suctionLine: 70, liquidLine: 98 },
    'refrigerant_undercharge',
    ['low_airflow_evaporator_frozen', ...OF_AIR],
  ],
  // The air comes out as it went in, since the refrigerant is missing.
  [
    'a fifth of the charge',
    { ...COOLING, supplyAir: 74.5, gauges: [22, 245], suctionLine: 76, liquidLine: 96 },
    'refrigerant_undercharge',
    ['reversing_valve_bypassing', 'compressor_bad_valves_open_bypass', ...OF_AIR],
  ],
  // What gas is left leaves the indoor coil as warm as the air.
  [
    'a heat pump that has lost most of its charge, while its strips heat',
    { ...HEATING, outdoor: 35, returnAir: 70, supplyAir: 92, gauges: [38, 176], suctionLine: 30, liquidLine: 71 },
    'refrigerant_undercharge',
    ['check_liquid_line_probe_placement'],
  ],
  [
    'a heat pump with a low charge',
    { ...SOUND_HEATING, supplyAir: 88, gauges: [70, 290], suctionLine: 45, liquidLine: 88 },
    'refrigerant_undercharge',
    ['low_airflow_evaporator_frozen'],
  ],
  [
    'a clogged filter, before the coil freezes',
    { ...SOUND, supplyAir: 46, gauges: [95, 360], suctionLine: 38, liquidLine: 100 },
    'low_airflow',
    ['low_airflow_evaporator_frozen', ...OF_CHARGE],
  ],
])('finds %s, and blames nothing else', (_, call, named, innocent) => {
  const found = listed(call);
  if (named) expect(found).toContain(named);
  // Comparing the offenders with an empty array, not just counting them, makes a failing case
  // print which innocent fault was listed.
  expect(found.filter((type) => innocent.includes(type))).toEqual([]);
});

// Guards against false alarms with systems that look odd for a good reason: the weather, the
// altitude, a start, a defrost, part load or gauges that aren't connected yet. Several have a twin
// with a real failure above. Gauges at [0, 0] are hoses that hang free and -14 psig is a running
// evacuation, while 20 psig at rest is an empty system. Loosening a limit for one side has to be
// tried against the other.
it.each<[string, ServiceCall]>([
  [
    'a cool evening',
    { outdoor: 68, returnAir: 72, supplyAir: 53, gauges: [114, 258], suctionLine: 50, liquidLine: 76 },
  ],
  [
    'a piston on a cool evening, whose suction line is near freezing',
    { device: 'Piston', outdoor: 62, returnAir: 70, supplyAir: 51, gauges: [90, 229], suctionLine: 29, liquidLine: 68 },
  ],
  ['a house at 90 °F', { ...SOUND, returnAir: 90, humidity: 45, supplyAir: 69, gauges: [145, 398], suctionLine: 64 }],
  [
    'a dry house in the desert',
    {
      outdoor: 108,
      returnAir: 78,
      humidity: 20,
      supplyAir: 55,
      gauges: [114, 452],
      suctionLine: 49,
      liquidLine: 116,
    },
  ],
  [
    'a humid house',
    { ...SOUND, returnAir: 76, humidity: 72, supplyAir: 63, gauges: [127, 384], suctionLine: 56, liquidLine: 104 },
  ],
  ['a house at 5,000 ft', { ...SOUND, atmosphere: HIGH_UP, supplyAir: 56, gauges: [118, 392], liquidLine: 105 }],
  // Probes are slower than gauges.
  [
    'a system that started half a minute ago',
    { ...SOUND, supplyAir: 74.7, gauges: [125, 330], suctionLine: 66, live: true },
  ],
  [
    'a system that started two minutes ago',
    { ...SOUND, supplyAir: 66, gauges: [112, 350], suctionLine: 58, live: true },
  ],
  [
    'a system whose hoses are not connected yet',
    { ...RESTS, returnAir: 94, supplyAir: 95, gauges: [0, 0], suctionLine: 95, live: true },
  ],
  ['a system of which only the gauges are on', { ...COOLING, gauges: [0, 0], live: true }],
  ['a system that is being evacuated', { ...RESTS, gauges: [-14.2, -14.5] }],
  ['a system whose first hose was just connected', { ...RESTS, gauges: [235, 0], live: true }],
  ['a system whose supply air probe is still on its way', { ...SOUND, supplyAir: 94, live: true }],
  // A hose on the large line shows the cold side now.
  [
    'a heat pump that defrosts',
    { ...HEATING, outdoor: 35, supplyAir: 58, gauges: [50, 52], suctionLine: 20, liquidLine: 45, live: true },
  ],
  [
    'a heat pump that defrosts while its strips heat',
    { ...HEATING, outdoor: 35, supplyAir: 75, gauges: [72, 75], suctionLine: 24, liquidLine: 45, live: true },
  ],
  [
    'two stages, of which the low one runs',
    { ...SOUND, supplyAir: 58, gauges: [125, 352], suctionLine: 54, liquidLine: 97 },
  ],
  ['an inverter at part load, whose valve holds little superheat', PART_LOAD],
  [
    'an inverter that has slowed down a little',
    { ...SOUND, device: 'EXV', supplyAir: 56, gauges: [129, 356], suctionLine: 48, liquidLine: 101 },
  ],
  ['a piston in the desert', DESERT],
  ['25 tons', { ...SOUND, tons: 25 }],
  ['a long line set', { ...SOUND, suctionLine: 59, liquidLine: 100 }],
  ['a mini-split, which has a single port', MINI_SPLIT],
  [
    'a mini-split that heats, with hot gas at its only port',
    {
      ...SOUND_HEATING,
      device: 'EXV',
      tons: 1,
      gauges: [385, undefined],
      suctionLine: undefined,
      liquidLine: undefined,
    },
  ],
  [
    'a heat pump at 5 °F',
    { ...SOUND_HEATING, outdoor: 5, returnAir: 68, supplyAir: 84, gauges: [39, 270], suctionLine: -2, liquidLine: 76 },
  ],
  [
    'a heat pump at 5 °F, and no gauges',
    { mode: 'nist-efficiency-hp', outdoor: 5, returnAir: 68, supplyAir: 84, suctionLine: -2, liquidLine: 76 },
  ],
  [
    'a heat pump at 60 °F',
    { ...SOUND_HEATING, outdoor: 60, supplyAir: 104, gauges: [128, 392], suctionLine: 53, liquidLine: 102 },
  ],
  // Its suction line has all of that from the air.
  [
    'a heat pump at 72 °F',
    { ...SOUND_HEATING, outdoor: 72, supplyAir: 108, gauges: [152, 420], suctionLine: 66, liquidLine: 105 },
  ],
  [
    'a heat pump whose defrost has just ended',
    { ...SOUND_HEATING, outdoor: 30, returnAir: 68, supplyAir: 82, gauges: [92, 262], suctionLine: 36, liquidLine: 74 },
  ],
])('nothing is wrong with %s', (_, call) => {
  // The remarks may be there or not, since some calls lack readings or still move. In the engine,
  // a counted stability also makes isTooEarly hold back most failures, which suits the calls that
  // are marked as live.
  expect(listed(call).filter((type) => !REMARKS.includes(type))).toEqual([]);
});

it('a bulb is looked after before anybody replaces the valve', () => {
  // The exact order is the point: the bulb costs little to check, so it has to come before the
  // fault that would have the device replaced. The modest split of 76 - 61 = 15 °F adds the low
  // capacity at the end.
  expect(listed(LOOSE_BULB)).toEqual(['txv_bulb_loose', 'oversized_or_missing_piston', 'sensible_capacity_low']);
});

// A piston lets the superheat vary with the weather, and its target depends on the moisture of the
// return air. Without it the superheat can't be judged, so the cooling piston systems get
// key_factors, even the plugged one, whose suction line has risen to 66 °F. A valve holds its own
// superheat and needs no such remark, and neither does the piston in winter. A frozen coil is
// still found, since it shows without any target.
it.each<[string, ServiceCall, string[]]>([
  ['a sound piston', { ...SOUND, device: 'Piston', gauges: [118, 378] }, ['key_factors']],
  [
    'a plugged piston without gauges',
    { ...SOUND, ...WITHOUT_GAUGES, mode: 'nist-efficiency', device: 'Piston', suctionLine: 66, liquidLine: 97 },
    ['key_factors'],
  ],
  ['a valve', SOUND, []],
  ['a piston in winter', { ...SOUND_HEATING, device: 'Piston' }, []],
  ['a piston whose coil is full of ice', ICED, ['key_factors', 'low_airflow_evaporator_frozen']],
])('without the humidity of the return air: %s', (_, call, found) => {
  // The null comes after the spread, so it also wins over a call that brings a humidity of its
  // own. The lists are compared unfiltered, remarks included.
  expect(listed({ ...call, humidity: null })).toEqual(found);
});

/**
 * Superheat and subcooling are both about 9 °F, which clears the charge. What is left is a small
 * pressure difference, 314 - 142 = 172 psi, and a split of only 14 °F. As tons is null, the low
 * capacity has to be found without knowing the size.
 */
const WORN_VALVE: ServiceCall = {
  tons: null,
  outdoor: 90,
  returnAir: 74,
  humidity: 54,
  supplyAir: 60,
  gauges: [142, 314],
  suctionLine: 59,
  liquidLine: 91,
};
/**
 * The split is 74 - 45 = 29 °F and the coil is near freezing at 102 psig, yet superheat and
 * subcooling are about 10 and 9 °F. The charge is right, so low airflow has to stand alone in the
 * list.
 */
const CLOGGED_FILTER: ServiceCall = {
  tons: null,
  outdoor: 90,
  returnAir: 74,
  supplyAir: 45,
  gauges: [102, 342],
  suctionLine: 43,
  liquidLine: 96,
};
/**
 * With 199 psig and 94 °F there are about 7 °F of subcooling, and only the air is at fault. One
 * case lowers this to 178 psig and 93 °F, about 1 °F, and then the low charge has to be listed
 * behind the low airflow.
 */
const CLOGGED_FILTER_AND_PISTON: ServiceCall = {
  refrigerant: 'R22',
  device: 'Piston',
  outdoor: 86,
  supplyAir: 47.5,
  gauges: [58, 199],
  suctionLine: 37,
  liquidLine: 94,
};
/**
 * 350 psig of R-22 means about 142 °F, some 47 °F above the outdoor air, while the subcooling is
 * an ordinary 10 °F. So the condenser gets the blame and not the charge, and the missing humidity
 * adds its remark.
 */
const BLOCKED_CONDENSER: ServiceCall = {
  refrigerant: 'R22',
  device: 'Piston',
  outdoor: 95,
  returnAir: 76,
  humidity: null,
  supplyAir: 62,
  gauges: [86, 350],
  suctionLine: 55,
  liquidLine: 132,
};
/**
 * The split is small because much of the work goes into drying the air. Since the humidity is
 * null, the engine isn't told so, and it must take the small split neither for a weak system nor
 * for a wrong airflow.
 */
const HUMID_HOUSE: ServiceCall = {
  outdoor: 88,
  humidity: null,
  supplyAir: 59.2,
  gauges: [122, 351],
  suctionLine: 51.8,
  liquidLine: 98.2,
};
/**
 * The subcooling is about 15 °F, much like the 16 °F of the true overcharge that a later case
 * makes of it with 365 psig and 94 °F. The condenser tells them apart: here it is about 28 °F
 * above the outdoor air, there about 22. This is why the dirty condenser has to be listed first
 * here and not at all there.
 */
const HALF_DIRTY: ServiceCall = {
  outdoor: 88,
  supplyAir: 57,
  gauges: [124, 396],
  suctionLine: 51.5,
  liquidLine: 101,
};
/**
 * Sound, though its condenser runs about 24 °F above the outdoor air. The same readings are used
 * again without a humidity, and then key_factors is the only thing that may be added.
 */
const WARM_CONDENSER: ServiceCall = {
  refrigerant: 'R22',
  device: 'Piston',
  outdoor: 98,
  returnAir: 77,
  supplyAir: 59,
  gauges: [83.8, 268],
  suctionLine: 52,
  liquidLine: 110,
};
/** The air is dry, but no hygrometer tells it. */
const DRY_HOUSE: ServiceCall = {
  outdoor: 100,
  dewPoint: 40,
  returnAir: 76,
  humidity: null,
  supplyAir: 52.3,
  gauges: [118, 412],
  suctionLine: 49,
  liquidLine: 109,
};
/**
 * The suction line is about 18 °F above the 45 °F that 130 psig stands for, and the liquid has
 * only about 2 °F of subcooling. Both speak for a low charge, and the mild pressures of the low
 * stage must not cover that up.
 */
const LOW_STAGE: ServiceCall = {
  outdoor: 88,
  supplyAir: 55.1,
  gauges: [130, 296],
  suctionLine: 63,
  liquidLine: 94,
};
/**
 * About 5 °F of superheat at 138 psig, which is fine for an electronic valve. A suction line at 50
 * °F in place of 53 leaves no more than 2 °F, and then the same system is listed with a valve that
 * lets liquid through.
 */
const INVERTER: ServiceCall = {
  device: 'EXV',
  efficiency: '17+',
  outdoor: 88,
  supplyAir: 55.7,
  gauges: [138, 319],
  suctionLine: 53,
  liquidLine: 95,
};
/**
 * 118 psig and 44.2 °F give about 4 °F of superheat. The EXV may hold so little; with a TXV the
 * same readings have to list a loose bulb, and 45.2 °F, a single degree more, has to clear it
 * again.
 */
const INVERTER_HEATING: ServiceCall = {
  ...SOUND_HEATING,
  device: 'EXV',
  supplyAir: 94,
  gauges: [118, 323],
  suctionLine: 44.2,
  liquidLine: 93,
};
/** Its valve is outdoors: the thin line is as cold as the coil. */
const LEAKED_MINI_SPLIT: ServiceCall = {
  mode: 'nist-efficiency',
  system: 'Mini-split',
  outdoor: 88,
  supplyAir: 62,
  suctionLine: 54,
  liquidLine: 28,
};
/**
 * Ratings of the whole unit: 36,000 BTU per hour are 3 tons, and 1,200 CFM are then 400 for each
 * ton. The case pairs them with tons set to null, so the rated figures must not be compared with
 * an estimate that stands for one ton.
 */
const WHOLE_RATED = { airflow_rated: 1200, capacity_rated: 36000 };

// The strictest check: the whole list, remarks included, in its order. Many cases come in pairs
// that differ in one respect, so they hold a limit from both sides. The desert house has a split
// of 76 - 52.3 = 23.7 °F, which is right at a dew point of 40 °F and means low airflow at 47. The
// fourth entry dismisses faults, to show that nothing unfounded moves up in their place.
it.each<[met: string, call: ServiceCall, found: string[], cleared?: SystemFault[]]>([
  ['a worn compressor, whose size nobody has chosen', WORN_VALVE, ['sensible_capacity_low']],
  ['a clogged filter, whose size nobody has chosen', CLOGGED_FILTER, ['low_airflow']],
  ['the same, with 600 CFM measured', { ...CLOGGED_FILTER, airflow: 600 }, ['low_airflow']],
  ['a sound system of unknown size', { ...SOUND, tons: null }, []],
  ['the same, with 1,200 CFM measured', { ...SOUND, tons: null, airflow: 1200 }, []],
  // The estimate goes by a single ton.
  ['the same, with its ratings', { ...SOUND, tons: null, rated: WHOLE_RATED }, []],
  ['a blocked condenser, and no hygrometer', BLOCKED_CONDENSER, ['dirty_condenser', 'key_factors']],
  ['a sound system in a humid house, and no hygrometer', HUMID_HOUSE, []],
  ['a half-dirty condenser', HALF_DIRTY, ['dirty_condenser', 'refrigerant_overcharge']],
  ['the same, without the overcharge', HALF_DIRTY, ['dirty_condenser'], ['refrigerant_overcharge']],
  [
    'a clean condenser in air 6 °F too cool, after an overcharge was dismissed',
    { ...SOUND, outdoor: 89 },
    [],
    ['refrigerant_overcharge'],
  ],
  ['a warm condenser and a piston', WARM_CONDENSER, []],
  [
    'the right airflow, though the split speaks for less',
    { outdoor: 82, supplyAir: 54.9, gauges: [115, 328], suctionLine: 49.7, liquidLine: 91.9, airflow: 1260 },
    [],
  ],
  ['a sound system in the desert, and no hygrometer', DRY_HOUSE, []],
  ['the same without gauges', { ...DRY_HOUSE, ...WITHOUT_GAUGES, mode: 'nist-efficiency' }, []],
  ['the same split where the air is hardly dry', { ...DRY_HOUSE, dewPoint: 47 }, ['low_airflow']],
  ['a clogged filter in the driest desert', { ...DRY_HOUSE, dewPoint: 5, supplyAir: 49 }, ['low_airflow']],
  ['two stages with a low charge, of which the low one runs', LOW_STAGE, ['refrigerant_undercharge']],
  [
    'a mini-split that has leaked, and no gauges',
    LEAKED_MINI_SPLIT,
    ['refrigerant_undercharge', 'sensible_capacity_low'],
  ],
  // Nor does too much air take its place.
  ['the same, without the low charge', LEAKED_MINI_SPLIT, ['sensible_capacity_low'], ['refrigerant_undercharge']],
  [
    'a mini-split that holds the superheat of a good valve',
    { ...LEAKED_MINI_SPLIT, supplyAir: 57, liquidLine: 40 },
    [],
  ],
  // By its chart, that much superheat may be right.
  [
    'a mini-split with a capillary tube',
    { ...LEAKED_MINI_SPLIT, device: 'Cap. Tube', supplyAir: 57, liquidLine: 38 },
    [],
  ],
  [
    'the same after a leak',
    { ...LEAKED_MINI_SPLIT, device: 'Cap. Tube' },
    ['refrigerant_undercharge', 'sensible_capacity_low'],
  ],
  ['an inverter that has slowed down, and a hot condenser', INVERTER, []],
  [
    'the same, and liquid in its suction line',
    { ...INVERTER, suctionLine: 50 },
    ['txv_bulb_loose', 'oversized_or_missing_piston'],
  ],
  ['an inverter that heats', INVERTER_HEATING, []],
  ['a valve with a bulb that holds as little', { ...INVERTER_HEATING, device: 'TXV' }, ['txv_bulb_loose']],
  ['the same with 1 °F more', { ...INVERTER_HEATING, device: 'TXV', suctionLine: 45.2 }, []],
  ['the same without a hygrometer', { ...WARM_CONDENSER, humidity: null }, ['key_factors']],
  ['a true overcharge', { ...HALF_DIRTY, gauges: [124, 365], liquidLine: 94 }, ['refrigerant_overcharge']],
  ['a clogged filter and a piston', CLOGGED_FILTER_AND_PISTON, ['low_airflow']],
  [
    'a clogged filter, a piston and a low charge',
    { ...CLOGGED_FILTER_AND_PISTON, gauges: [52, 178], liquidLine: 93 },
    ['low_airflow', 'refrigerant_undercharge'],
  ],
])('lists what the readings show: %s', (_, call, found, cleared) => {
  // Where a row has no fourth entry, cleared is undefined and listed falls back to its empty
  // array, so the call is judged once.
  expect(listed(call, cleared)).toEqual(found);
});

it('lists too much air only behind a leaking return duct, until the airflow can be judged', () => {
  // Airflow is measured here, yet no size is chosen, so 1,600 CFM can't be called much or little.
  // The measurement therefore decides nothing, and the split and the suction pressure have to
  // raise the suspicion.
  const loaded: ServiceCall = {
    ...SOUND,
    tons: null,
    supplyAir: 62,
    gauges: [138, 400],
    suctionLine: 58,
    liquidLine: 107,
    airflow: 1600,
  };
  // In the engine suspectAirflow lists both causes together, as the same two readings speak for
  // either. Only the leaking duct may reach the technician at first; too much air has to wait
  // behind it.
  expect(listed(loaded)).toEqual(['return_duct_leakage_suspected']);
  // Once the duct is ruled out, the other cause has to come up instead of an empty list.
  expect(listed(loaded, ['return_duct_leakage_suspected'])).toEqual(['high_airflow']);
});

describe('a guided charge', () => {
  // The guided charge works with timers. The faked clock lets a test pass through minutes of it at
  // once. It has to be in place before an engine is made, so that no timer runs on the real clock.
  beforeEach(() => void vi.useFakeTimers());
  // Runs after a failed test too, so a faked clock can't leak into the next one.
  afterEach(() => void vi.useRealTimers());

  /** All that it says while nothing changes, up to the end of its check. */
  function advice(call: ServiceCall, cleared: SystemFault[] = []): string[] {
    const engine = answerCall(call);
    // Set before the first run of the loop, so a dismissed fault is absent from the first
    // collected advice on.
    engine.diagnostics.multi_point_analysis_cleared = cleared;
    // Starts right at step 12 with the precheck marked as done, so that the texts of the earlier
    // steps don't get into the result.
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    // A set keeps each text once, in the order of its first appearance. So 340 equal answers
    // become a single entry, while a change of advice shows up as a second one.
    const said = new Set<string>();
    // One calculation for each second of a clock that runs 340 seconds. The readings stay as they
    // are throughout, so any change in the advice comes from the procedure itself.
    for (let second = 0; second < 340; second++) {
      engine.runCalculations('Probe');
      // Has to come between the calculation and the reading of the text: timers that the run has
      // started fire here and may still change the step or its description.
      vi.advanceTimersByTime(1000);
      // The step is looked up anew each second, because the procedure may have moved on since the
      // last one.
      said.add(engine.charge_airflow_procedure[engine.charge_airflow_current_step].description);
    }
    // This text is only a pause while data are gathered. Taking it out leaves the real advice, and
    // it does no harm if the text never came up.
    said.delete('Waiting for data to analyze...');
    return [...said];
  }

  // The last entry is the part of the text that has to follow the STOP. A wrong refrigerant and
  // swapped hoses share a fault in the list of diagnostics, but here each needs its own words,
  // since the remedy differs.
  it.each<[string, ServiceCall, string]>([
    ['a compressor that stands still', RESTS, 'Compressor Builds No Pressure'],
    ['a coil full of ice', ICED, 'Evaporator Frozen'],
    [
      'a coil full of ice and R-22',
      { ...ICED, refrigerant: 'R22', gauges: [24, 182], suctionLine: 4 },
      'Evaporator Frozen',
    ],
    [
      'a dead blower and a valve',
      { outdoor: 82, returnAir: 76, supplyAir: 62, gauges: [60, 285], suctionLine: 18, liquidLine: 85 },
      'Evaporator Frozen',
    ],
    ['heat strips that are on', STRIPS_ON, 'Air Is Not Cooled'],
    ['heat strips that are on, and a piston', { ...STRIPS_ON, device: 'Piston' }, 'Air Is Not Cooled'],
    ['air probes that are swapped', SWAPPED_PROBES, 'Air Is Not Cooled'],
    ['hoses that are swapped', { ...SOUND, gauges: [378, 118] }, 'Check Line Probes and Gauges'],
    ['R-22, read as R410A', R22_AS_R410A, 'Right refrigerant'],
    ['R-410A, read as R22', { ...SOUND, refrigerant: 'R22' }, 'Right refrigerant'],
    ['a loose bulb', LOOSE_BULB, 'Expansion Valve Bulb Loose'],
    [
      'clamps that are swapped',
      { ...SOUND, device: 'Piston', suctionLine: 103, liquidLine: 52 },
      'Check Line Probes and Gauges',
    ],
  ])('stops for %s', (_, call, title) => {
    // An array with one entry means that the procedure says this and nothing else for the whole
    // time, so it can't slip into advice to add or remove refrigerant. The anchor demands the STOP
    // at the very beginning.
    expect(advice(call)).toEqual([expect.stringMatching(`^STOP: .*${title}`)]);
  });

  it('goes on as soon as the technician has chosen the right refrigerant', () => {
    const engine = answerCall(R22_AS_R410A);
    // A function and not a value, because both the step and its description change between the
    // calls.
    const says = () => engine.charge_airflow_procedure[engine.charge_airflow_current_step].description;
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    engine.runCalculations();
    expect(says()).toContain('Right refrigerant');
    // The gauges stay as they were; only the refrigerant changes. The calculation after it is
    // needed so that the readings are judged by the R-22 curve before the technician confirms.
    engine.makeRefrigerantActive('R22');
    engine.runCalculations();
    engine.calculateChargeAirflowStep('confirm');
    // Moves the clock by nothing, which still fires the timers that are due at once. Without it a
    // step that is set through such a timer would not be visible yet.
    vi.advanceTimersByTime(0);
    expect(says()).toBe('Charge Creep Check');
  });

  it('adds nothing to an inverter at part load', () => {
    // The comparison heeds capitals. Here the request stands within a sentence, while the two
    // calls with INVERTER get a text in which it begins one, so the expected strings differ on
    // purpose.
    expect(advice(PART_LOAD)).toEqual([expect.stringContaining('run it at full load')]);
    expect(advice(INVERTER)).toEqual([expect.stringContaining('Run it at full load')]);
    // Its fan is slow as well, which leaves the coil as cold as usual.
    const quiet = { ...INVERTER, gauges: [121, 300], suctionLine: 47, liquidLine: 91 } satisfies ServiceCall;
    // At 121 psig the suction pressure is close to the 118 of SOUND, so it gives no hint of part
    // load. The request has to come all the same, and no advice to add refrigerant beside it.
    expect(advice(quiet)).toEqual([expect.stringContaining('Run it at full load')]);
  });

  // Large coils look like part load.
  it('adds what an efficient unit lacks, once the technician knows that it runs at full load', () => {
    // 341 psig and 101 °F leave only about 4 °F of subcooling, while the superheat is an ordinary
    // 11 °F. That may be a lack of refrigerant or a unit at part load, and the readings alone
    // don't settle it.
    const engine = answerCall({ ...SOUND, supplyAir: 55.5, gauges: [129, 341], suctionLine: 55.5, liquidLine: 101 });
    const says = () => engine.charge_airflow_procedure[engine.charge_airflow_current_step].description;
    Object.assign(engine, { charge_airflow_precheck: true, charge_airflow_current_step: 12 });
    engine.runCalculations();
    expect(says()).toContain('run it at full load');
    // The confirmation is the technician's word that the unit runs at full load. The readings are
    // the same before and after it, so it alone turns the question into the advice to add.
    engine.calculateChargeAirflowStep('confirm');
    vi.advanceTimersByTime(0);
    expect(says()).toMatch(/^Slowly add .* refrigerant/);
  });

  it.each<[string, ServiceCall, string[]]>([
    [
      'stops for little air, though it is measured and nobody has chosen the size',
      { ...CLOGGED_FILTER, airflow: 600 },
      ['STOP: Increase airflow before adjusting charge'],
    ],
    [
      'leaves the air of a humid house alone, though no hygrometer tells of it',
      HUMID_HOUSE,
      ['Charge Creep Check', 'Charge & Airflow Complete'],
    ],
    [
      'goes on in the dry air of the desert, though no hygrometer tells of it',
      DRY_HOUSE,
      ['Charge Creep Check', 'Charge & Airflow Complete'],
    ],
    [
      'leaves the little superheat of an electronic valve alone',
      { ...SOUND, device: 'EXV', suctionLine: 44 },
      ['Charge Creep Check', 'Charge & Airflow Complete'],
    ],
    [
      'has a condenser cleaned before any refrigerant is removed',
      HALF_DIRTY,
      ['STOP: Dirty Condenser. Clean the coil, check its fan'],
    ],
  ])('%s', (_, call, says) => {
    // The texts are compared in the order in which they first appear, so the creep check has to
    // come before the completion. A single STOP as the whole result means that the charge was
    // never touched.
    expect(advice(call)).toEqual(says);
  });

  // The pair holds both sides in the same weather: the surplus of FULL_IN_DESERT has to be
  // removed, and the right charge of DESERT has to run through to the end without a correction.
  it('removes refrigerant that is too much in the desert, and leaves the right charge alone', () => {
    expect(advice(FULL_IN_DESERT)).toEqual(['Remove 8oz refrigerant from liquid line']);
    expect(advice(DESERT)).toEqual(['Charge Creep Check', 'Charge & Airflow Complete']);
  });

  it.each<[string, ServiceCall]>([
    ['a vacuum', { ...EMPTY, gauges: [-2, -2] }],
    ['20 psig and a valve', EMPTY],
    ['20 psig and a piston', { ...EMPTY, device: 'Piston' }],
    ['R-22 at 12 psig', { ...EMPTY, refrigerant: 'R22', gauges: [12, 12] }],
  ])('adds nothing to an empty system: %s', (_, call) => {
    // Kept in one constant because both expectations below must be the same, with and without the
    // dismissal.
    const isEmpty = [expect.stringContaining('System is empty. Mend the leak, evacuate, weigh in the charge')];
    expect(advice(call)).toEqual(isEmpty);
    // Dismissing the low charge takes the fault out of the list, but the procedure must still
    // refuse to top up a system that has lost its refrigerant.
    expect(advice(call, ['refrigerant_undercharge'])).toEqual(isEmpty);
  });

  // Both calls have 50 °F outdoors. The empty one still holds the 20 psig of EMPTY, which on a hot
  // day leads to the advice to mend the leak.
  it.each<[string, ServiceCall]>([
    ['an empty system', { ...EMPTY, outdoor: 50, returnAir: 66, supplyAir: 66, suctionLine: 62, liquidLine: 52 }],
    [
      'a sound system',
      { outdoor: 50, returnAir: 70, supplyAir: 52, gauges: [98, 200], suctionLine: 40, liquidLine: 58 },
    ],
  ])('waits for a warmer day with %s', (_, call) => {
    // The cold comes before any other judgement: the empty and the sound system get the same
    // single text, and neither is told to add or remove anything.
    expect(advice(call)).toEqual(['Too cold outdoors to set the charge. Weigh it in']);
  });
});
