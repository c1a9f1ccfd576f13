/** How the power of a system's components is measured. */
export interface ElectricalFields {
  electrical_capture_type?: string | null;
  electrical_capture_type_ahu?: string | null;
  electrical_capture_type_strip?: string | null;
}
