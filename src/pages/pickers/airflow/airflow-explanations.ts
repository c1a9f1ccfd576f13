/*
 * Explains a design airflow to the user in a dialog, looked up by the code of the chosen row. The
 * codes match the values of the rows in the airflow list: 'rated' and the three airflows per ton.
 * A new row that is to be explained needs an entry here under the same code.
 */
import type { Dialogs } from '../../../providers/dialogs/dialogs';

/** What each design airflow is for, by its code: the title, and a text with markup. */
const EXPLANATIONS = new Map<string, readonly [title: string, text: string]>([
  ['rated', ['Rated Airflow', 'The <b>rated airflow</b> of the system takes precendence over the nominal airflow.']],
  [
    '350',
    [
      '350 CFM/ton',
      '<b>Optimized for High Latent Capacity,  350 CFM/Ton +10% (350-385 CFM Std. Air)</b><br>Systems configured with lower airflows are optimized for humidity or moisture removal and higher latent cooling capacity in areas considered to be humid or subtropical climates. Airflows should not be reduced below 350 CFM/Ton. At 350 CFM/Ton, 95% of the total latent capacity of the coil has been realized. Further reductions of airflow will result in reduced total cooling capacity.',
    ],
  ],
  [
    '400',
    [
      '400 CFM/ton',
      '<b>Nominal Operation, 400 CFM/Ton +/-10% (360-440 CFM Std. Air)</b><br>Systems with airflows configured near 400 CFM/Ton are optimized to operate near the AHRI design conditions typical to most system designs. These systems provide a balance of sensible and latent cooling that will satisfy both parts of the cooling load across most of the country. These are areas that are not considered overly arid (dry) or subtropical (very humid). These systems require only slight changes in airflow to be optimized for the load requirements, typically within 10% of the nominal 400 CFM/Ton Std. Air.',
    ],
  ],
  [
    '450',
    [
      '450 CFM/ton',
      '<b>Optimized for High Sensible Capacity, 450 CFM/Ton +/-10% (405-495 CFM Std. Air)</b><br>Systems configured with higher airflow ranges are optimized for additional sensible cooling capacity where latent loads are low or not typical, and additional sensible capacity is desired. These configurations are typical for arid or desert climates. Air volumes above 500 CFM/Ton are not recommended unless the evaporator is oversized sized to reduce the face velocity across the coil to prevent the carryover of moisture if the coil falls below the dew point temperature.',
    ],
  ],
]);

/**
 * The promise settles with that of the dialog, so a caller can wait for it; a failure in the
 * dialog reaches the caller too.
 */
export async function explainAirflow(dialogs: Pick<Dialogs, 'tell'>, code: string): Promise<void> {
  // The keys are strings and a Map does not convert, so '400' finds its text but a number 400
  // would not. A code without an entry opens no dialog and raises no error.
  const explanation = EXPLANATIONS.get(code);
  // The spread fills the first two arguments, title and then text, so the order within each entry
  // matters. The texts contain tags such as <b>, hence the 'markup' option.
  if (explanation) await dialogs.tell(...explanation, 'Dismiss', { in: 'markup' });
}
