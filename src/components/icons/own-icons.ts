import { addIcons } from 'ionicons';
import { OWN_ICONS } from './drawings';

let known = false;

/** Makes the app's own icons known by name, beside those of ionicons. Every row asks for it. */
export function addOwnIcons(): void {
  if (known) return;
  known = true;
  addIcons(
    Object.fromEntries(
      Object.entries(OWN_ICONS).map(([name, drawing]) => [name, `data:image/svg+xml;utf8,${drawing}`]),
    ),
  );
}
