/*
 * Explains how a thermocouple holds a gas valve open and how to test it with a meter. Strings are
 * paragraphs, and the picture blocks stand where the text needs them: the preparation comes first,
 * then the image of the test, then the readings and what follows from them. The last blocks
 * contain links by name, such as universalThermocouple, which ArticlePage looks up in its links.
 */
import type { Article } from '../../../components/article/article-text';

/**
 * The picture and the limits belong together: the meter in the second picture reads 28 mV, inside
 * the good range of 25 to 35. At 15 mV, below the limit of 20, the pilot is cleaned before the
 * part is replaced. At 30 mV with a pilot that still goes out, the search moves on to the valve, a
 * limit switch or a draft. The button stays pressed because an unscrewed thermocouple cannot hold
 * the valve's magnet.
 */
export const THERMOCOUPLE: Article = {
  title: 'Testing a Thermocouple',
  blocks: [
    {
      picture: 'Thermocouple_HVACSCHOOL.jpg',
      shows: 'A thermocouple: its tip in the pilot flame, a copper lead, and the end that screws into the gas valve',
    },
    'A thermocouple turns the heat of the pilot flame into a small DC voltage. This voltage alone holds the safety magnet of the gas valve open. When the pilot goes out, the tip cools, the magnet lets go, and the gas stops.',
    'It is not a flame sensing rod, which needs a voltage from the control board. Nor is it a thermopile, which is many thermocouples in a row and gives hundreds of millivolts.',
    'New furnaces light electronically, but standing pilots are still at work in water heaters, wall heaters, fireplaces and older furnaces.',
    'Two objections to testing are heard often:',
    '“It costs next to nothing. I just replace it.”',
    '“If the pilot goes out, it is always the thermocouple.”',
    'Test it all the same. If a dirty pilot or a weak magnet is the cause, the new thermocouple will drop out too, and you will be called back.',
    'Two different metals are joined at the tip. The larger the difference in temperature between this hot junction and the cold end at the valve, the more voltage they make.',
    'Test when the pilot lights but goes out as you release the button. You need a meter that reads DC millivolts, to a tenth if possible.',
    'Turn the control to “pilot”. Unscrew the thermocouple from the gas valve, light the pilot and keep the button pressed: without the thermocouple, only your hand keeps the gas on.',
    {
      picture: 'Test_Thermocouple_HVACSCHOOL.png',
      shows: 'One meter lead on the copper tube, the other on the button at its end; the meter reads 28 mV',
    },
    'Put one lead on the copper tube and the other on the button at its end. Only the sign of the reading changes when you swap them. Let the flame heat the tip for a full minute.',
    'A good thermocouple gives 25 to 35 mV. If it stays below 20 mV, clean the pilot and see that its flame wraps the top half inch of the tip. If that does not help, replace the thermocouple. If the reading is good and the pilot still goes out, check that the end is clean and tight in the valve, then suspect the valve’s magnet, a limit switch in the thermocouple’s circuit, or a draft that blows the flame away.',
    '– The DEVA Durodi editors',
    'Article courtesy of DEVA Durodi ([](publisher))',
    '[Halvex Universal Thermocouple](universalThermocouple)',
    '[Halvex Snap-Fit Thermocouple](snapFitThermocouple)',
  ],
};
