import { addIcons } from 'ionicons';
import { OWN_ICONS } from './drawings';

const ADDRESSES = Object.fromEntries(
  Object.entries(OWN_ICONS).map(([name, drawing]) => [name, `data:image/svg+xml;utf8,${drawing}`]),
);

/** Makes the app's own icons known by name, beside those of ionicons. */
export const addOwnIcons = (): void => addIcons(ADDRESSES);
