import type { Mark } from '../paper/drawing';
import { ruledRow, type RowRule } from './row-rule';
import {
  firstColumn,
  heading,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  TOP_HEADING,
  type Report,
  type Slot,
} from './section';

const STEP = 0.2;

const RULES: RowRule[] = [
  { label: 'Incoming Voltage:', key: 'voltage_incoming', as: 1, from: ['Testo'] },
  { label: 'Low Voltage:', key: 'voltage_low', as: 1, from: ['Testo'] },
  { label: 'Flame Rod (uA):', key: 'current_flame_rod', as: 1 },
  { label: 'Polarity (L1-R):', key: 'polarity', as: 1 },
  { label: 'Combustion Blower MFD', key: 'mfd_combustion_blower', as: 1 },
  { label: 'Combustion Blower Amps:', key: 'current_combustion_blower', as: 1 },
  { label: 'Indoor Fan MFD:', key: 'mfd_indoor_fan', as: 1 },
  { label: 'Indoor Fan Amps:', key: 'current_indoor_fan', as: 1 },
  { label: 'Indoor Fan PF:', key: 'pf_indoor_fan', as: 1 },
  { label: 'Indoor Fan Watts:', key: 'watts_indoor_fan', as: 0 },
];

export const furnaceElectricalSection = (report: Report, slot: Slot): Mark[] => [
  panel(slot),
  sectionPicture(slot, 'house.jpg'),
  heading(slot, TOP_HEADING, 'Electrical Measurements'),
  ...placed(
    RULES.map((rule) => ruledRow(report, { ...rule, printed: 'when given' })),
    slot.top,
    STEP,
  ).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
];
