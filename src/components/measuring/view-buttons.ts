/** A button that leads to a bottom view. */
export interface ViewButton {
  /** What is asked of the engine; on a view of two pages, again for the other page. */
  view: string;
  icon?: string;
  /** In place of an icon. */
  text?: string;
  says: string;
  /** The views for which the button stands. */
  pages: readonly string[];
  /** A tap on the view already on show does something, too. */
  again: boolean;
}

const twoPages = (view: string, says: string, look: Pick<ViewButton, 'icon' | 'text'>): ViewButton => ({
  view,
  says,
  ...look,
  pages: [view, `${view}2`],
  again: true,
});

const INFORMATION: ViewButton = {
  view: 'info',
  icon: 'information',
  says: 'System',
  pages: ['info', 'info_heating'],
  again: false,
};

export const FURNACE_VIEWS: readonly ViewButton[] = [
  INFORMATION,
  twoPages('t_p', 'Temperatures and pressures', { text: 'T/P' }),
  { view: 'input', icon: 'timer-outline', says: 'Gas input', pages: ['input'], again: true },
  twoPages('combustion', 'Combustion', { icon: 'flame' }),
  { view: 'electrical', icon: 'flash', says: 'Electrical', pages: ['electrical'], again: false },
];

const coolingViews = (indoor: Pick<ViewButton, 'icon' | 'says'>): readonly ViewButton[] => [
  INFORMATION,
  twoPages('outdoor', 'Outdoor unit', { icon: 'sunny' }),
  twoPages('indoor', indoor.says, { icon: indoor.icon }),
  twoPages('performance', 'Performance', { icon: 'flash' }),
  { view: 'environment', icon: 'partly-sunny', says: 'Weather', pages: ['environment'], again: false },
];
export const COOLING_VIEWS = coolingViews({ icon: 'home', says: 'Indoor unit' });
export const REFRIGERATION_VIEWS = coolingViews({ icon: 'snow', says: 'Case' });
