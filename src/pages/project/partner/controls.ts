/*
 * Holds the checklist for the retrofit's controls step as plain data. Each entry ties a field of
 * the partner record to a heading, an explanation and a key that tells whether the explanation is
 * open. The list is declared with `as const satisfies`, so it is checked against the interface and
 * still keeps its literal types.
 */
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';

/**
 * Serves only to check the list below. A property made mandatory here must be added to all entries
 * before the code compiles again.
 */
interface Control {
  /**
   * Must be a key of the partner record, so a misspelt name is stopped by the compiler.
   */
  field: keyof PartnerRecord;
  /** The name under which the page remembers that its explanation shows. */
  info: string;
  /**
   * The spec derives the field from this text: lower case, with an underscore for each character
   * that is not a letter. 'Low-Pressure Control' gives 'low_pressure_control', so rewording a
   * label alone makes that test fail.
   */
  label: string;
  text: string;
}

/** What to check before a system runs with another refrigerant. */
export const CONTROLS = [
  {
    field: 'low_pressure_control',
    info: 'lowPressure',
    label: 'Low-Pressure Control',
    text: 'Stops the compressor when the suction pressure falls too low. The new refrigerant boils at other pressures: read them from its pressure-temperature chart and set cut-out and cut-in to match.',
  },
  {
    field: 'high_pressure_control',
    info: 'highPressure',
    label: 'High-Pressure Control',
    text: 'Stops the compressor before the head pressure becomes dangerous. Check that it opens, and that it never allows more than the design pressure on the nameplate.',
  },
  {
    field: 'low_ambient_control',
    info: 'lowAmbient',
    label: 'Low-Ambient Control',
    text: 'Slows or stops the condenser fan in cool weather, so that the head pressure stays up. If it works by pressure, set it for the new refrigerant.',
  },
  {
    field: 'hot_gas_bypass',
    info: 'hotGasBypass',
    label: 'Hot-Gas Bypass',
    text: 'Leads hot gas to the low side when there is little to cool, so that the coil does not freeze. Its valve opens at a set suction pressure: adjust it to the new refrigerant.',
  },
  {
    field: 'crankcase_heater',
    info: 'crankcaseHeater',
    label: 'Crankcase Heater',
    text: 'Keeps refrigerant out of the oil while the compressor stands still. Check that it gets warm, and leave it on for 24 hours before the first start.',
  },
  {
    field: 'electronic_expansion_valve',
    info: 'electronicExpansionValve',
    label: 'Electronic Expansion Valve',
    text: 'Its controller works out the superheat from the pressure, so it must know the refrigerant. Select the new one. If it is not in the list, ask the maker of the controller.',
  },
  {
    field: 'pump_down',
    info: 'pumpDown',
    label: 'Pump Down',
    text: 'Before the system stops, a valve in the liquid line closes and the compressor empties the low side. The low-pressure control ends this: check that it does so with the new refrigerant, and above 0 psig.',
  },
  {
    field: 'fractionation_concern',
    info: 'fractionationConcern',
    label: 'Fractionation Concern',
    text: 'The parts of a blend boil and leak at different rates, so its mixture can change. Charge it as liquid only. Do not use it in flooded evaporators. After a large leak, recover what is left and charge anew.',
  },
] as const satisfies readonly Control[];
