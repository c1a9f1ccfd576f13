/**
 * Turns short lists of texts into complete HTML pages, each kept under the file name of a PDF. An
 * entry calls page directly or goes through zevar, which adds the maker and the shared places;
 * page then sets both of its lists through list. Everything is built once, while the module loads,
 * so the helpers and KIT have to stand above the exported object. Texts enter the markup
 * unescaped: that lets some of them carry bold tags, and a < in a new text would be read as the
 * start of a tag.
 */
const list = (lines) => `<ul>${lines.map((line) => `<li>${line}</li>`).join('')}</ul>`;

/** Documents of others that can't be shipped: one page each that says where to find them. */
const page = (title, maker, covers, places) => `<!doctype html>
<html lang="en">
  <head><meta charset="utf-8" /><title>${title}</title>
    <style>
      @page { size: letter; margin: 0.8in }
      body { margin: 0; color: #0e1b2a; font: 500 13pt/1.5 Barlow, Arial, sans-serif }
      h1 { margin: 0 0 18px; padding-bottom: 14px; border-bottom: 3px solid #143a6b; font-size: 22pt }
      h2 { margin: 24px 0 6px; color: #143a6b; font-size: 15pt }
      p, ul { margin: 0 0 10px }
    </style>
  </head>
  <body>
    <h1>${title}</h1>
    <p>This document comes from ${maker} and is not part of the app.</p>
    <h2>Where to find it</h2>
    ${list(places)}
    <h2>What it covers</h2>
    ${list(covers)}
  </body>
</html>`;

/**
 * Shared by the four pages made through zevar, so a change here shows in each of them.
 */
const KIT = [
  'Printed, in the box of the kit',
  'On the maker’s website: on the Education tab open <b>Zevar Predict Resources</b>, then <b>Support</b>',
  'In the maker’s portal, once you have an account: <b>Contractor Portal</b>, in the same place',
];
const zevar = (title, covers) => page(title, 'the maker of the thermostat', covers, KIT);

export const MAKERS_DOCUMENTS = {
  'RF_Manual_iDVM510_1117.pdf': page(
    'Dezorad iDVM510 Clamp Meter: Manual',
    'Dezorad',
    ['Safety and measurement categories', 'Keys, ranges and accuracy', 'Bluetooth', 'Battery, fuses and care'],
    [
      'Printed, in the box of the meter',
      'On Dezorad’s website, under the meter’s model number: iDVM510',
      'To connect the meter to the app you don’t need it: tap <b>Add</b> on the Toolbox tab, then <b>Dezorad iDVM510</b>',
    ],
  ),
  '160073_Pairing_Process_New_Gateway.pdf': zevar('Zevar Predict: Pairing Process, New Gateway', [
    'Connecting the new gateway to power and to the network',
    'Pairing the indoor and outdoor sensors with it',
    'What its lights mean',
  ]),
  '160073_Pairing_Process_Old_Gateway.pdf': zevar('Zevar Predict: Pairing Process, Old Gateway', [
    'Connecting the old gateway to power and to the network',
    'Pairing the indoor and outdoor sensors with it',
    'What its lights mean',
  ]),
  '160073_Powerline_Extender.pdf': zevar('Zevar Predict: Powerline Extender', [
    'When a gateway needs the extender',
    'Plugging in and pairing both adapters',
    'Outlets that do not work',
  ]),
  '160073_Outdoor_Hardware_Installation.pdf': zevar('Zevar Predict: Outdoor Hardware Installation', [
    'Mounting the outdoor module',
    'Placing the line temperature and current sensors',
    'Wiring and first check',
  ]),
  'Entergy_MS_Terms.pdf': page(
    'Terms & Conditions',
    'the program’s office',
    ['Who may take part', 'What the customer agrees to', 'How the rebate is paid'],
    ['Ask the program’s office for them', 'Have the customer read and sign them on paper'],
  ),
};
