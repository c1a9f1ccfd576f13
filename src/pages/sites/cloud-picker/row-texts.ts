import type { CloudAddress, CloudEquipmentRow } from '../../../providers/cloud/look-ups';
import { conversionKmToMi } from '../../../providers/engine/formulas/conversions';
import type { UnitSettings } from '../../../providers/global-vars/unit-settings';

/** km */
const FARTHEST = 4023.36;

type Units = Pick<UnitSettings, 'temperature'>;
const isMetric = ({ temperature }: Units): boolean => temperature === 'C';

/** Such as "6.21 mi"; in metric units if the user reads temperatures in Celsius. */
export const distanceText = (kilometres: number, units: Units): string =>
  isMetric(units) ? `${kilometres.toFixed(2)} km` : `${conversionKmToMi(kilometres).toFixed(2)} mi`;

/** The same, but without a figure for what is very far away. */
export function getDistance(kilometres: number, units: Units): string {
  if (kilometres >= FARTHEST) return '--';
  const [far, text] = isMetric(units) ? [800, '>800 km'] : [804.67, '>500 mi'];
  return kilometres > far ? text : distanceText(kilometres, units);
}

/** Two lines. */
export function addressLines(address: CloudAddress | null | undefined): string {
  const { line1, line2, city, state, postal_code } = address ?? {};
  const then = (part: string | null | undefined) => (part ? `${part}, ` : '');
  return `${then(line1)}${line2 ?? ''}\n${then(city)}${then(state)}${postal_code ?? ''}`.trim();
}

/** Make and model, then the serial number. */
export function systemLines(row: CloudEquipmentRow): string {
  const { s_condenser_make: make, s_condenser_model: model, s_condenser_serial: serial } = row;
  if (!make && !model && !serial) return "This system doesn't have a name or ID yet";
  return `${make ?? ''} ${model ?? ''}\n${serial ?? ''}`;
}
