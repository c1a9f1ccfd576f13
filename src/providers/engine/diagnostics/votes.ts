/*
 * Holds, as plain data, which faults each reading speaks for or against. Every row names one
 * quantity and, for each side of its band that matters, an effect on the fault counters. There are
 * two alternative tables for the metering device and a common one whose rows come after either of
 * them. Nothing is counted here, so a change to a row changes a diagnosis without any change of
 * code. Since a clearing wipes out what was counted before it, votes that must survive it have to
 * stand in a later row.
 */
import type { DataKey, SystemFault } from '../state/keys';

/** What a verdict does to the counters of the faults it speaks for or against. */
export interface Effect {
  /** Counters that go back to 0. */
  clears?: readonly SystemFault[];
  /** Counters that get one vote more. */
  votes?: readonly SystemFault[];
  /** Supports a restriction that several readings have already shown, but does not start one. */
  confirmsRestriction?: true;
}

/** The effects of a quantity that lies above, inside or below its band. */
export interface VoteRow {
  /**
   * A quantity may stand in a device table and again in the common one, and then has a say in
   * both: a high `temperature_liquid_line` speaks for dirty_condenser in the table of the other
   * devices and once more in the common one, 2 votes in all.
   */
  quantity: DataKey;
  /**
   * A side left out has no effect. One verdict can speak for several faults: a high
   * `pressure_evaporator` on a fixed device gives one vote each to 5 of them, and the other
   * readings have to tell these apart.
   */
  above?: Effect;
  /**
   * Left out in most rows, as a reading within its band then says nothing. Where it is given, it
   * either clears the airflow faults or, for `pressure_condenser`, votes for
   * oversized_or_missing_piston.
   */
  inside?: Effect;
  /**
   * It need not mirror `above`: a low `airflow_estimated` clears the two high airflow faults but
   * adds no vote for low_airflow.
   */
  below?: Effect;
}

/**
 * These two faults get the same votes and clearings in all three tables, so the tables alone
 * cannot tell them apart. `as const` keeps the literal names, which the lists of faults require.
 */
const HIGH_AIRFLOW = ['high_airflow', 'return_duct_leakage_suspected'] as const;
/**
 * Used where a reading concerns airflow in either direction. For example, a high
 * `power_fan_draw_ahu` gives all three 1 vote, a `temperature_split` inside its band takes them
 * back to 0, and a high `airflow_estimated` in the last row then leaves the two high ones at 1;
 * with those last two rows swapped they would end at 0.
 */
const AIRFLOW = ['low_airflow', ...HIGH_AIRFLOW] as const;

/** Every device that doesn't regulate the superheat: fixed ones, and an AXV, which regulates the pressure. */
export const OTHER_DEVICE_VOTES: readonly VoteRow[] = [
  {
    quantity: 'pressure_evaporator',
    above: { votes: ['refrigerant_overcharge', 'dirty_condenser', ...HIGH_AIRFLOW, 'oversized_or_missing_piston'] },
    below: { votes: ['refrigerant_undercharge', 'liquid_line_restriction', 'low_airflow'] },
  },
  {
    quantity: 'pressure_condenser',
    above: { votes: ['refrigerant_overcharge', 'dirty_condenser', 'liquid_line_restriction', ...HIGH_AIRFLOW] },
    inside: { votes: ['oversized_or_missing_piston'] },
    below: { votes: ['refrigerant_undercharge', 'low_airflow', 'oversized_or_missing_piston'] },
  },
  {
    quantity: 'superheat',
    above: { votes: ['refrigerant_undercharge', 'liquid_line_restriction', ...HIGH_AIRFLOW] },
    below: { votes: ['refrigerant_overcharge', 'dirty_condenser', 'low_airflow', 'oversized_or_missing_piston'] },
  },
  {
    quantity: 'subcooling',
    above: { votes: ['refrigerant_overcharge', 'liquid_line_restriction'] },
    below: { votes: ['refrigerant_undercharge', 'dirty_condenser', 'low_airflow', 'oversized_or_missing_piston'] },
  },
  { quantity: 'temperature_liquid_line', above: { votes: ['dirty_condenser'] } },
  { quantity: 'compression_ratio', above: { votes: ['dirty_condenser'] } },
  { quantity: 'approach', above: { votes: ['dirty_condenser'] } },
  { quantity: 'enthalpy_delta', below: { votes: ['dirty_condenser'] } },
];

/** Thermostatic and electronic expansion valves. */
export const EXPANSION_VALVE_VOTES: readonly VoteRow[] = [
  {
    quantity: 'pressure_evaporator',
    above: { votes: ['txv_bulb_loose', 'dirty_condenser', ...HIGH_AIRFLOW, 'oversized_or_missing_piston'] },
    below: { votes: ['refrigerant_undercharge', 'liquid_line_restriction', 'low_airflow', 'txv_bulb_charge_lost'] },
  },
  {
    quantity: 'pressure_condenser',
    above: {
      votes: [
        'dirty_condenser',
        'refrigerant_overcharge',
        'txv_bulb_loose',
        'liquid_line_restriction',
        ...HIGH_AIRFLOW,
      ],
    },
    inside: { votes: ['oversized_or_missing_piston'] },
    below: { votes: ['refrigerant_undercharge', 'txv_bulb_charge_lost', 'low_airflow', 'oversized_or_missing_piston'] },
  },
  {
    quantity: 'superheat',
    above: { votes: ['refrigerant_undercharge', 'liquid_line_restriction', 'txv_bulb_charge_lost', ...HIGH_AIRFLOW] },
    below: { votes: ['txv_bulb_loose', 'dirty_condenser', 'low_airflow', 'oversized_or_missing_piston'] },
  },
  {
    quantity: 'subcooling',
    above: { votes: ['refrigerant_overcharge', 'liquid_line_restriction', 'dirty_condenser'] },
    below: {
      votes: [
        'refrigerant_undercharge',
        'txv_bulb_loose',
        'txv_bulb_charge_lost',
        'low_airflow',
        'oversized_or_missing_piston',
      ],
    },
  },
];

/** Every system, after the votes of its metering device. The order of the rows decides what a clearing leaves. */
export const COMMON_VOTES: readonly VoteRow[] = [
  { quantity: 'approach', below: { votes: ['oversized_or_missing_piston'], confirmsRestriction: true } },
  { quantity: 'enthalpy_delta', below: { votes: HIGH_AIRFLOW, confirmsRestriction: true } },
  {
    quantity: 'temperature_liquid_line',
    above: { votes: ['dirty_condenser', 'refrigerant_undercharge', 'low_airflow'] },
    below: { votes: ['refrigerant_overcharge'], confirmsRestriction: true },
  },
  {
    quantity: 'compression_ratio',
    above: { confirmsRestriction: true },
    below: { votes: ['oversized_or_missing_piston'] },
  },
  {
    quantity: 'temperature_suction_line_condenser',
    above: { confirmsRestriction: true },
    below: { votes: ['refrigerant_overcharge', 'low_airflow'] },
  },
  { quantity: 'pressure_static_total_external', above: { votes: ['low_airflow'] } },
  { quantity: 'power_fan_draw_ahu', above: { votes: AIRFLOW } },
  { quantity: 'temperature_leaving_dry_bulb', above: { votes: HIGH_AIRFLOW }, below: { votes: ['low_airflow'] } },
  { quantity: 'temperature_leaving_wet_bulb', above: { votes: HIGH_AIRFLOW } },
  { quantity: 'sensible_heat_ratio', above: { votes: HIGH_AIRFLOW } },
  {
    quantity: 'temperature_split',
    above: { votes: ['low_airflow'] },
    inside: { clears: AIRFLOW },
    below: { votes: HIGH_AIRFLOW },
  },
  {
    quantity: 'airflow_estimated',
    above: { clears: ['low_airflow'], votes: HIGH_AIRFLOW },
    inside: { clears: AIRFLOW },
    below: { clears: HIGH_AIRFLOW },
  },
];
