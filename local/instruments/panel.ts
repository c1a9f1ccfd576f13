import { AirConditioner, FAULTS, type Fault } from './air-conditioner';
import type { BluetoothWorld } from './bluetooth-world';
import { KITS } from './kits';

const STYLE = `
  :host { all: initial; font: 14px/1.4 system-ui, sans-serif; color: #0e1b2a; }
  details { position: fixed; z-index: 99999; right: 8px; top: 8px; max-height: calc(100vh - 16px); overflow: auto;
    border: 1px solid #7f8e9d; border-radius: 8px; background: #fff; }
  summary { padding: 6px 10px; cursor: pointer; font-weight: 600; }
  form { display: grid; gap: 8px; width: 230px; padding: 4px 12px 12px; }
  label { display: flex; justify-content: space-between; gap: 8px; align-items: center; }
  input[type=range] { width: 110px; } input[type=number] { width: 70px; }
  fieldset { display: grid; gap: 4px; margin: 0; border: 1px solid #d5dde5; border-radius: 6px; }
  button { font: inherit; }
  output { min-width: 3ch; text-align: end; font-variant-numeric: tabular-nums; }
`;

const MOVED = {
  outdoorAir: ['Outdoor air, °F', 65, 115],
  returnAir: ['Return air, °F', 65, 90],
  returnHumidity: ['Return humidity, %', 20, 80],
} as const;

const element = <K extends keyof HTMLElementTagNameMap>(
  name: K,
  properties: Partial<HTMLElementTagNameMap[K]> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[K] => {
  const made = Object.assign(document.createElement(name), properties);
  made.append(...children);
  return made;
};

/** Beside the app: switches simulated instruments on and changes the system that they measure. */
export function showInstruments(world: BluetoothWorld, open: boolean): void {
  const system = new AirConditioner();

  const kits = Object.entries(KITS).map(([name, kit]) => {
    const instruments = kit(system);
    world.add(...instruments);
    const box = element('input', { type: 'checkbox' });
    box.addEventListener('change', () => instruments.forEach(({ id }) => world.power(id, box.checked)));
    return element('label', {}, name, box);
  });

  const faults = element('select', {}, ...Object.keys(FAULTS).map((name) => element('option', {}, name)));
  faults.addEventListener('change', () => (system.fault = faults.value as Fault));

  const sliders = Object.entries(MOVED).map(([key, [text, min, max]]) => {
    const name = key as keyof typeof MOVED;
    const shown = element('output', {}, String(system[name]));
    const slider = element('input', { type: 'range', min: String(min), max: String(max), value: String(system[name]) });
    slider.addEventListener('input', () => {
      system[name] = slider.valueAsNumber;
      shown.textContent = slider.value;
    });
    return element('label', {}, text, slider, shown);
  });

  const bluetooth = element('input', { type: 'checkbox', checked: true });
  bluetooth.addEventListener('change', () => (world.enabled = bluetooth.checked));
  const shape = element('select', {}, element('option', {}, 'android'), element('option', {}, 'ios'));
  shape.addEventListener('change', () => (world.shape = shape.value as typeof world.shape));

  const panel = element(
    'details',
    { open },
    element('summary', {}, 'Instruments'),
    element(
      'form',
      {},
      element('fieldset', {}, element('legend', {}, 'Switched on'), ...kits),
      element('fieldset', {}, element('legend', {}, 'Air conditioner'), faults, ...sliders),
      element(
        'fieldset',
        {},
        element('legend', {}, 'Phone'),
        element('label', {}, 'Bluetooth', bluetooth),
        element('label', {}, 'Packets as on', shape),
      ),
    ),
  );
  const host = element('div', { id: 'instruments' });
  host.attachShadow({ mode: 'open' }).append(element('style', { textContent: STYLE }), panel);
  document.documentElement.append(host);
}
