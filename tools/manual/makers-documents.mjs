/** Documents of others, until those supply them: one page each that says what belongs there. */
const page = (title, maker, covers, meanwhile) => `<!doctype html>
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
    <p><b>${maker}’s document is not part of the app yet.</b> It belongs in place of this page.</p>
    <h2>What it covers</h2>
    <ul>${covers.map((line) => `<li>${line}</li>`).join('')}</ul>
    <h2>Until then</h2>
    <p>${meanwhile}</p>
  </body>
</html>`;

const KIT = 'Follow the printed instructions in the box, or ask the support that the Education tab leads to.';
const zevar = (title, covers) => page(title, 'The thermostat maker', covers, KIT);

export const MAKERS_DOCUMENTS = {
  'RF_Manual_iDVM510_1117.pdf': page(
    'Dezorad iDVM510 Clamp Meter: Manual',
    'Dezorad',
    ['Safety and measurement categories', 'Keys, ranges and accuracy', 'Bluetooth', 'Battery, fuses and care'],
    'Use the printed manual that comes with the meter. To connect the meter to the app, tap “Add” on the Toolbox tab.',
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
    'The program',
    ['Who may take part', 'What the customer agrees to', 'How the rebate is paid'],
    'Ask the program’s office for its terms, and have the customer read and sign them on paper.',
  ),
};
