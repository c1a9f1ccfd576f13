/** Why the system is described at all. */
export const SYSTEM_INFORMATION =
  'Providing the detailed <b>System Information</b> allows the Zelvora application to determine system airflow, and provides a more accurate normalized capacity adjusted for supply voltage, design airflow, and the line set length. This information is also used to extend the diagnostic features of the application.';
