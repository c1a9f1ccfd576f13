export const OUTDOOR_NAMEPLATE = ['condenser_make', 'condenser_model', 'condenser_serial'] as const;
export const INDOOR_NAMEPLATES = [
  'ah_make',
  'ah_model',
  'ah_serial',
  'evaporator_make',
  'evaporator_model',
  'evaporator_serial',
] as const;
/** No two machines have the same serial number. */
export const SERIALS = ['condenser_serial', 'ah_serial', 'evaporator_serial'] as const;
/** The fields that say which machines a system is made of. */
export const NAMEPLATES = [...OUTDOOR_NAMEPLATE, ...INDOOR_NAMEPLATES] as const;

export type NameplateFields = { [K in (typeof NAMEPLATES)[number]]?: string | number | null };

/** What else tells a system from others. */
export interface IdentityFields {
  system_barcode?: string;
  ahri_certificate?: string;
  equipment_age?: string | number;
}
