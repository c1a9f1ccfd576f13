import type { Calculator } from '../calculators/calculators';
import type { Formula } from './formulas';
import type { Standard } from './standards';
import type { Term } from './terms';

export interface QuickTip {
  label: string;
  infobox: { text: string };
}

/** What has a page of its own. */
export type Resource = Formula | Term | QuickTip;
/** What a group can list; pictures by their paths. */
export type ListedResource = Resource | Calculator | Standard | string;

/** The text that a row shows, and that a search looks through. */
export function nameOf(resource: ListedResource): string {
  if (typeof resource === 'string') return resource;
  if ('term' in resource) return resource.term;
  return 'label' in resource ? resource.label : resource.name;
}

export const definitionOf = ({ hvac, ref }: Term): string | undefined => hvac || ref || undefined;

/** The body of a resource's own page. Terms and tips may hold markup. */
export function bodyOf(resource: Resource): string | undefined {
  if ('formula' in resource) return resource.description;
  return 'term' in resource ? definitionOf(resource) : resource.infobox.text;
}
