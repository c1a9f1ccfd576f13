import { STEP } from '../state/charge-procedure';
import type { SystemFault } from '../state/keys';
import type { ChargeReadings, Rule } from './instructions';

/** Faults that the gauges would mistake for a wrong charge, and what to do about them. */
const REMEDIES: Partial<Record<SystemFault, string>> = {
  dirty_condenser: 'Dirty Condenser. Clean the coil, check its fan',
  liquid_line_restriction: 'Liquid Line Restriction. Check drier and metering device',
  return_duct_leakage_suspected: 'High Airflow or Return Duct Leakage. Lower blower speed, check duct',
  txv_bulb_loose: 'Expansion Valve Bulb Loose. Fasten and insulate it',
  txv_bulb_charge_lost: 'Liquid Line Restriction or Lost Bulb Charge. Check both',
  oversized_or_missing_piston: 'Metering Device Oversized or Missing. Check its size',
  supply_air_probe_in_los: 'Supply Air Probe in Line of Sight of Coil. Move it away',
  check_liquid_line_probe_placement: 'Check Line Probes and Gauges. Right refrigerant?',
  compressor_bad_valves_open_bypass: 'Compressor Builds No Pressure. Check that it runs',
  low_airflow_evaporator_frozen: 'Evaporator Frozen. Defrost it, check the airflow',
  reversing_valve_bypassing: 'Air Is Not Cooled. Check compressor, heat strips, air probes',
};
const stopFor = (fault: SystemFault): string => `STOP: ${REMEDIES[fault]}`;

/** The fault that an instruction asks to look after, also when the readings have changed since. */
export const faultNamedBy = (instruction: string): SystemFault | undefined =>
  (Object.keys(REMEDIES) as SystemFault[]).find((fault) => stopFor(fault) === instruction);

/** An inverter at part load looks like a worn compressor. Neither has to be there, so this names no fault. */
export const CHECK_LOAD = 'Suction high, head low. Check the compressor, run it at full load';
/** For an electronic valve, as inverters have: at part load, often only one of the two pressures is off. */
export const RUN_AT_FULL_LOAD = 'Run it at full load to set the charge';
export const asksForLoad = (instruction: string): boolean => [CHECK_LOAD, RUN_AT_FULL_LOAD].includes(instruction);

const AIRFLOW_FAULTS = ['low_airflow', 'high_airflow'] as const;
const CHARGE_FAULTS = ['refrigerant_undercharge', 'refrigerant_overcharge'] as const;

/**
 * The steps that ask to look after a fault. Once the technician has done so, the charge goes on, whatever the diagnosis
 * still says.
 */
export const CAUSE_STEPS: readonly number[] = [
  STEP.moreAir,
  STEP.blockedAir,
  STEP.lessAir,
  STEP.floodingValve,
  STEP.lookAfter,
];

/** The fault that is looked after at a step that always asks for the same one. */
export const ASKED_FOR: Partial<Record<number, SystemFault>> = {
  [STEP.moreAir]: 'low_airflow',
  [STEP.blockedAir]: 'low_airflow',
  [STEP.lessAir]: 'high_airflow',
  [STEP.floodingValve]: 'txv_bulb_loose',
};

/** The findings that say what to do next; others, such as a low capacity, only follow from these. */
export const isCause = (fault: SystemFault): boolean =>
  fault in REMEDIES || [...AIRFLOW_FAULTS, ...CHARGE_FAULTS].some((cause) => cause === fault);

/** Colder air than this, °F, keeps the head pressure too low for the targets to hold. */
export const COLDEST_OUTDOORS = 65;

/**
 * The charts end at this superheat, °F: below it they can't tell the right charge from one that floods the compressor.
 */
export const LEAST_CHART_SUPERHEAT = 5;

/** The subcooling, °F, from which on a fixed device doesn't lack refrigerant, and up to which it hasn't too much. */
export const ENOUGH_SUBCOOLING = 8;

const finds =
  (fault: SystemFault) =>
  ({ cause }: ChargeReadings) =>
    cause === fault;

/** What has to be right before refrigerant is added or removed. */
export const FIRST_THINGS: readonly Rule[] = [
  {
    when: (r) => r.outdoorAir < COLDEST_OUTDOORS,
    step: STEP.done,
    says: () => 'Too cold outdoors to set the charge. Weigh it in',
    beside: (r) => `Or wait for ${r.degrees(COLDEST_OUTDOORS)}`,
  },
  {
    when: (r) => r.isEmpty,
    step: STEP.lookAfter,
    buttons: 'restart_timer',
    says: () => 'System is empty. Mend the leak, evacuate, weigh in the charge',
  },
  { when: (r) => finds('low_airflow')(r) && r.blowerSpeed !== 'high', step: STEP.moreAir, buttons: 'restart_timer' },
  { when: finds('low_airflow'), step: STEP.blockedAir, buttons: 'restart_timer' },
  { when: finds('high_airflow'), step: STEP.lessAir, buttons: 'restart_timer' },
  {
    when: ({ cause }) => cause !== undefined && cause in REMEDIES,
    step: STEP.lookAfter,
    buttons: 'restart_timer',
    says: ({ cause }) => cause && stopFor(cause),
  },
  {
    when: (r) => r.foreignGasPressure !== undefined,
    step: STEP.restingTest,
    buttons: 'restart_timer',
    says: (r) => `Non-condensables? Compressor off 10 min, fan on: must fall below ${r.foreignGasPressure}`,
  },
];
