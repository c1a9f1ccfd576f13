/*
 * Declares the rows for a system's rated conditions and rated performance. Choosing AHRI writes
 * the three standard temperatures into the equipment through performanceConditionChange and also
 * locks their rows; with another choice the last figures stay and can be typed over.
 */
import type { FormRow } from '../../../components/form/form';
import type { NumberKind } from '../../../components/entries/unit-text';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { RATING_CONDITIONS } from '../../measure/system-info/options';
import { performanceConditionChange } from './open-profile';

/**
 * Tests the same value as performanceConditionChange does, so the temperatures are locked under
 * just the choice that fills them in.
 */
const isStandard = ({ equipment }: ProjectRecords): boolean => equipment.extended_performance_conditions === 'AHRI';

/**
 * A row with a kind leaves `as` undefined; one without, such as the SHR, is entered as a plain
 * number.
 */
const rating = (field: FormRow['field'], label: string, example: string, kind?: NumberKind): FormRow => ({
  label,
  field,
  kind,
  as: kind ? undefined : 'number',
  placeholder: `i.e. ${example}`,
});

/** Under which conditions the maker rated the system, and how. */
export const RATING_ROWS: FormRow[] = [
  {
    label: '',
    field: 'equipment.extended_performance_conditions',
    as: 'segment',
    options: RATING_CONDITIONS,
    // Hides the choice alone: the temperature rows stay, and stay locked while the record says
    // AHRI.
    shown: ({ vars }) => !vars.lumetra,
    changed: ({ equipment }) => performanceConditionChange(equipment),
  },
  { ...rating('equipment.outdoor_dry_bulb_rated', 'Outdoor', '95', 'temperature1'), readOnly: isStandard },
  {
    ...rating('equipment.temperature_entering_dry_bulb_rated', 'Return Dry Bulb', '80', 'temperature1'),
    readOnly: isStandard,
  },
  {
    ...rating('equipment.temperature_entering_wet_bulb_rated', 'Return Wet Bulb', '67', 'temperature1'),
    readOnly: isStandard,
  },
  rating('equipment.capacity_rated', 'Rated Capacity', '23900', 'capacity0'),
  rating('equipment.capacity_sensible_rated', 'Rated Sensible', '18900', 'capacity0'),
  rating('equipment.capacity_latent_rated', 'Rated Latent', '5000', 'capacity0'),
  rating('equipment.sensible_heat_ratio_rated', 'Rated SHR', '0.70'),
  { ...rating('equipment.power_rated', 'Rated Power', '2000'), unit: 'W' },
  rating('equipment.seer_rated', 'Rated SEER', '17'),
];
