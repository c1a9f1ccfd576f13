/*
 * Builds the page of the simulation: the app in an iframe and a panel of controls beside it. Small
 * helpers make the labelled elements, and showBench ties each control to the simulation by a
 * callback. Control flows from the panel to the simulation only: the controls take their starting
 * values once and do not follow later changes made elsewhere.
 */
import { FAULTS, type Fault } from './air-conditioner';
import { ATTACHED, placesOf, type Place } from './places';
import type { Simulation } from './simulation';

const STYLE = `
  body { display: flex; justify-content: center; gap: 24px; height: 100vh; margin: 0; padding: 16px; background: #566779;
    box-sizing: border-box; font: 15px/1.4 system-ui, sans-serif; color: #0e1b2a; }
  iframe { width: 390px; height: min(100%, 844px); border: 0; border-radius: 20px; background: #fff; }
  details { flex: none; align-self: start; max-height: 100%; overflow: auto; border-radius: 14px; background: #fff; }
  summary { padding: 10px 16px; cursor: pointer; font-weight: 600; }
  form { display: grid; gap: 12px; width: 290px; margin: 0 16px 16px; }
  fieldset { display: grid; gap: 8px; margin: 0; border: 1px solid #d5dde5; border-radius: 10px; }
  label { display: flex; justify-content: space-between; align-items: center; gap: 8px; }
  button { min-height: 32px; border: 1px solid #b8c4d0; border-radius: 8px; background: #eef2f6; font: inherit; }
  input[type=range] { width: 90px; }
  input[type=number] { width: 64px; font: inherit; }
  output { min-width: 3ch; text-align: end; font-variant-numeric: tabular-nums; }
  @media (max-width: 760px) {
    body { flex-direction: column-reverse; gap: 0; padding: 0; }
    iframe { flex: 1; width: 100%; height: auto; min-height: 0; border-radius: 0; }
    details { flex: none; align-self: stretch; max-height: 60%; border-radius: 0; }
  }
`;

/**
 * Each key is a property of the air conditioner that a slider writes to, with its label, minimum
 * and maximum. A new entry gets its slider without further code, provided the property is a
 * number.
 */
const MOVED = {
  outdoorAir: ['Outdoor air, °F', 65, 115],
  returnAir: ['Return air, °F', 65, 90],
  returnHumidity: ['Return humidity, %', 20, 80],
  vanAir: ['In the van, °F', 20, 130],
} as const;

/**
 * Sets DOM properties rather than attributes, and appends the children after them. Strings become
 * text nodes, so a label is not parsed as HTML.
 */
function element<K extends keyof HTMLElementTagNameMap>(
  name: K,
  properties: Partial<HTMLElementTagNameMap[K]> = {},
  ...children: (Node | string)[]
): HTMLElementTagNameMap[K] {
  const made = Object.assign(document.createElement(name), properties);
  made.append(...children);
  return made;
}

function group(title: string, ...children: Node[]): HTMLFieldSetElement {
  return element('fieldset', {}, element('legend', {}, title), ...children);
}

/**
 * The type matters: inside the form, a button without it would submit the form and reload the
 * page.
 */
function key(text: string, press: () => void): HTMLButtonElement {
  const button = element('button', { type: 'button' }, text);
  button.addEventListener('click', press);
  return button;
}

function box(text: string, checked: boolean, change: (checked: boolean) => void): HTMLLabelElement {
  const input = element('input', { type: 'checkbox', checked });
  input.addEventListener('change', () => change(input.checked));
  return element('label', {}, text, input);
}

function amount(text: string, value: number, step: number, change: (value: number) => void): HTMLLabelElement {
  const input = element('input', { type: 'number', min: '0', step: String(step) });
  input.valueAsNumber = value;
  // An emptied field has NaN as its number. It is passed over, so the system keeps the last valid
  // amount while someone types a new one.
  input.addEventListener('input', () => Number.isNaN(input.valueAsNumber) || change(input.valueAsNumber));
  return element('label', {}, text, input);
}

/**
 * The list starts on its first option without calling change, so the first option has to be the
 * state that already holds. For the places that is "in place", where Places starts too.
 */
function choice(text: string, options: readonly string[], change: (value: string) => void): HTMLLabelElement {
  const select = element('select', {}, ...options.map((option) => element('option', {}, option)));
  select.addEventListener('change', () => change(select.value));
  return element('label', {}, text, select);
}

/**
 * Shows the app in a frame of a phone's size, and beside it the switches of the instruments and the system that they
 * measure.
 */
export function showBench({ world, system, names, power, put }: Simulation, app: string): void {
  const sliders = Object.entries(MOVED).map(([key, [text, min, max]]) => {
    const name = key as keyof typeof MOVED;
    const shown = element('output', {}, String(system[name]));
    const slider = element('input', { type: 'range', min: String(min), max: String(max) });
    // Set after the limits, because a range input cuts its value to them. Under the default
    // maximum of 100, an outdoor temperature of 110 would become 100.
    slider.value = String(system[name]);
    slider.addEventListener('input', () => {
      system[name] = slider.valueAsNumber;
      shown.textContent = slider.value;
    });
    return element('label', {}, text, slider, shown);
  });
  // The instruments are read once, here, so one that joins the world later gets no keys in the
  // panel.
  const keys = world.instruments
    .filter((instrument) => instrument.keys)
    .map((instrument) =>
      group(
        `On the ${instrument.name}`,
        ...Object.entries(instrument.keys ?? {})
          // Here the probe is moved as a real one is, below.
          .filter(([text]) => !text.startsWith('Probe in'))
          .map(([text, press]) => key(text, press)),
      ),
    );
  // The panel starts folded on a window of at most 760 pixels, the same width at which the style
  // sheet changes to one column. The two numbers belong together. The width is read only once, so
  // resizing the window later changes the layout but does not fold or open the panel.
  const panel = element(
    'details',
    { open: window.innerWidth > 760 },
    element('summary', {}, 'Instruments'),
    element(
      'form',
      {},
      group('Switched on', ...names.map((name) => box(name, false, (on) => power(name, on)))),
      group(
        'Where they are',
        ...ATTACHED.map((what) => choice(what, placesOf(what), (place) => put(what, place as Place))),
      ),
      ...keys,
      group(
        'Air conditioner',
        choice('State', Object.keys(FAULTS), (fault) => (system.fault = fault as Fault)),
        ...sliders,
        amount('Refrigerant tank, lb', system.tank, 0.1, (weight) => (system.tank = weight)),
      ),
      group(
        'Phone',
        box('Bluetooth', world.enabled, (on) => (world.enabled = on)),
        choice('Packets as on', ['android', 'ios'], (shape) => (world.shape = shape as typeof world.shape)),
      ),
    ),
  );
  document.head.append(element('style', { textContent: STYLE }));
  // Replaces whatever the body held. The frame comes before the panel, which puts it on the left
  // in a wide window; in a narrow one the reversed column shows the panel above it.
  document.body.replaceChildren(element('iframe', { src: app, title: 'Zelvora' }), panel);
}
