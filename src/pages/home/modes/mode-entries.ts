/*
 * Pairs test modes with a title and a line of text, so that a page can find the words for a mode
 * by searching the list.
 */
import type { TestMode } from '../../../providers/global-vars/records';

/**
 * The parameter type makes the compiler refuse a mode that TestMode does not contain.
 */
const entry = (mode: TestMode, title: string, line: string) => ({ mode, title, line });

/** The test modes that the page can name. */
export const MODE_ENTRIES = [
  entry('efficiency', 'System Test', 'Complete System Capacity & Efficiency'),
  entry('electrical', 'Electrical', 'Measure voltage, amperage, and more'),
  entry('nist-efficiency', 'Non-Invasive System Test (NIST)', 'Complete System Capacity & Efficiency w/out gauges'),
  entry('evacuation', 'System Evacuation', 'System degassing and dehydration'),
  entry('title24', 'Title 24', 'Test mode for Title 24 program'),
  entry(
    'energystar',
    'Energy Star Commissioning Checklist',
    'Dynamically fill out the HVAC Commissioning Checklist v3/3.1 (Rev. 08)',
  ),
] as const;
