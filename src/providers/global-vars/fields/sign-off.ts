/** Whose signature; the value is a PNG data URL, empty before it was captured. */
export const SIGNATURES = ['signature', 'ta_signature', 'pm_signature'] as const;
export type SignatureField = (typeof SIGNATURES)[number];

/** Sections of the photo documentation in whose place readings may stand. */
export const PROVEN_SECTIONS = [
  'photo_bulbs',
  'photo_static_pressure',
  'photo_temperature_split',
  'photo_amp_draws',
  'photo_subcool_superheat',
] as const;
export type ProvenSection = (typeof PROVEN_SECTIONS)[number];

export type SignOffFields = { [K in SignatureField]?: string } & { [K in `${ProvenSection}_bypassed`]?: boolean } & {
  agree_to_terms?: boolean;
  /** "Yes" or "No". */
  performDuctTest?: string;
  installationCompleted?: boolean;
  /** The test whose readings the photo documentation shows. */
  cooling_snapshot_index?: number;
} & Partial<Record<`photo_${VisitPhoto}`, string>>;

/** Papers that a program wants to see. The records of their project and of its system name their files. */
export const PROOFS = ['invoice', 'proof_low_income', 'terms_and_conditions'] as const;
export type Proof = (typeof PROOFS)[number];
/** Photos of one visit, which say nothing about the system's next one: the papers, and how the system was found. */
export const VISIT_PHOTOS = [...PROOFS, 'pre_condenser', 'pre_evaporator', 'pre_filter', 'pre_blower'] as const;
export type VisitPhoto = (typeof VISIT_PHOTOS)[number];
/** A section's newest photo also stands in the system's record, under the section's name. */
export interface ProofFields extends Partial<Record<`photo_${VisitPhoto}`, string>> {
  [photo: `photo_${string}`]: string | undefined;
}
