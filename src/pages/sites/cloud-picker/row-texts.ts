import type { CloudAddress, CloudEquipmentRow } from '../../../providers/cloud/look-ups';
import { conversionKmToMi } from '../../../providers/engine/calculations/conversions';

/** mi */
const FAR = 500;
const FARTHEST = 2500;

/** Such as "6.21 mi". */
export function getDistance(kilometres: number): string {
  const miles = conversionKmToMi(kilometres);
  if (miles >= FARTHEST) return '--';
  return miles > FAR ? '>500 mi' : `${miles.toFixed(2)} mi`;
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
