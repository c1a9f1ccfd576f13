/*
 * Explains how to judge a supply voltage at the panel and at the equipment, how to find where it
 * is lost, and what a hard start kit can and cannot do about it. The blocks follow the work:
 * limits first, then likely faults, then the points to measure, then the kit with two pictures to
 * compare. Headings are strings in double asterisks here, not section blocks as in CAPACITORS. The
 * single asterisk after "kit" points to the paragraph that begins with one, so the two stay
 * together.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * The service range is 240 V plus or minus 5 percent, 228 to 252; Range A reaches down 10 percent,
 * to 216. Say the panel reads 230 V and the equipment 212 V: the service is good, but 212 lies
 * outside Range A and inside Range B, so it may last for short times only. The six points follow
 * the current from the panel to the contactor, so a fall between two neighbours places the fault
 * between them. Across a contact, 1 V at 20 A already means 20 W of heat.
 */
export const CORRECT_VOLTAGE: Article = {
  title: 'Verification of Correct Voltage',
  blocks: [
    'The voltage of a supply is judged at two levels: the **service level** and the **utilization level**. Check both before you blame the equipment.',
    '**Service Level**',
    'This is what the utility delivers to the building. Measure it at the panel mains with __the system off__. A 240 V service should read from 228 to 252 V.',
    '**Utilization Level**',
    'This is what the equipment gets. Measure it at the equipment’s terminals with __the system running__. Range A is for the long term: 216 to 252 V for a 240 V system. Range B is for short times only: 208 to 254 V. If the voltage stays outside Range A, the supply needs correction. A narrower range on the nameplate goes before both.',
    'While a compressor starts, the voltage drops for a moment. That is normal, as long as it comes back at once and the compressor starts at the first attempt. If the lights dim for longer, look for a weak supply first. A hard start kit* shortens the drop.',
    '* A hard start kit is a start capacitor with a relay. The relay takes the capacitor out of the circuit as soon as the compressor turns.',
    'If the voltage is low under load, look for these faults and correct them:',
    {
      points: [
        'Loose lugs in the panel',
        'Corroded or overheated terminals',
        'Aluminum and copper wire joined without a connector made for both',
        'Wire that is too thin for its length',
        'Nicked or damaged conductors',
        'Burnt contacts in the disconnect',
        'Burnt contacts in the contactor',
        'A breaker or fuse that sits loosely',
      ],
    },
    'Measure at these points one after the other, with the system running. The fault lies where the voltage falls:',
    {
      points: [
        'Panel mains',
        'Outlet of the breaker',
        'Inlet of the disconnect',
        'Outlet of the disconnect',
        'Inlet of the contactor',
        'Outlet of the contactor',
      ],
    },
    'Then measure across each closed contact of the disconnect and the contactor, from the inlet to the outlet of the same pole. Good contacts read close to 0 V while the system runs. If they read 1 V or more, they are dirty or burnt and get hot.',
    'A hard start kit helps a compressor that starts slowly. It does not correct a low supply voltage, thin wires or loose connections. Correct those first.',
    '**Benefits of Hard Start Kits**',
    'A compressor that starts draws several times its running current, and its windings heat up until it has reached its speed.',
    'A hard start kit gives the motor more torque. It reaches its speed **sooner**, stays cooler and dims the lights for a shorter time.',
    {
      picture: 'currentWithHALVEX.png',
      shows: 'Starting current with a hard start kit: a peak that is over after 0.2 seconds',
    },
    {
      picture: 'currentWithoutHALVEX.png',
      shows: 'Starting current without a hard start kit: a peak that lasts 0.7 seconds',
    },
    'Look at the **width** of the peaks more than at their height. The motor draws about as much at first, but for a much shorter time.',
    'Use the kit that the compressor’s maker **approves**. A capacitor that is too large, or a relay that drops out too late, damages the start winding.',
  ],
};
