/*
 * Pairs fixed names with web addresses from the settings, so that an address can change without
 * touching this list.
 */
import type { EducationPages } from '../../../providers/settings/education-pages';

export interface Standard {
  name: string;
  link: string;
}

/**
 * ResourcesPage knows a standard by its link without a desc; a desc added here would make it open
 * as a calculator.
 */
export const getStandards = (pages: EducationPages): Standard[] => [
  { name: 'ACCA quality standards', link: pages.accaQuality },
  { name: 'ACCA technical manuals', link: pages.accaManuals },
  { name: 'ACCA approved software', link: pages.accaSoftware },
  { name: 'ACCA speed sheets', link: pages.accaSpeedSheets },
  { name: 'ACCA building codes', link: pages.accaCodes },
  { name: 'ANSI process', link: pages.accaAnsi },
];
