/*
 * Explains a design airflow in a dialog: the choice picks a row of texts, whose first entry
 * becomes the title and whose other lines form the message.
 */
import type { Dialogs } from '../../../../providers/dialogs/dialogs';

/**
 * The table of texts is a record over this union, so a choice added here does not compile until it
 * has its text.
 */
export type AirflowChoice = 'rated' | '350' | '400' | '450';

/** Title, heading and text of each design airflow. */
const EXPLANATIONS: Record<AirflowChoice, readonly [title: string, ...lines: string[]]> = {
  rated: ['Rated Airflow', 'The rated airflow of the system takes precedence over the nominal airflow.'],
  '350': [
    '350 CFM/ton',
    'Optimized for High Latent Capacity,  350 CFM/Ton +10% (350-385 CFM Std. Air)',
    'Less air takes out more moisture, which suits humid or subtropical climates. Do not go below 350 CFM per ton: the coil already gives 95% of its latent capacity there, and less air only costs total capacity.',
  ],
  '400': [
    '400 CFM/ton',
    'Nominal Operation, 400 CFM/Ton +/-10% (360-440 CFM Std. Air)',
    'The system runs near the AHRI design conditions. It balances cooling and drying for regions that are neither arid nor subtropical. Keep adjustments within 10% of 400 CFM per ton.',
  ],
  '450': [
    '450 CFM/ton',
    'Optimized for High Sensible Capacity, 450 CFM/Ton +/-10% (405-495 CFM Std. Air)',
    'More air cools more where there is little moisture to remove, as in arid or desert climates. Go above 500 CFM per ton only with an oversized evaporator: a coil below the dew point is wet, and fast air carries the water off it.',
  ],
};

/**
 * For `400` the two lines are joined by one break, while `rated` has a single line and gets none.
 * The caller receives the dialog's own promise.
 */
export function explainAirflow(dialogs: Dialogs, choice: AirflowChoice): Promise<void> {
  const [title, ...lines] = EXPLANATIONS[choice];
  return dialogs.tell(title, lines.join('<br>'), 'Dismiss', { in: 'message' });
}
