/**
 * What the energy code asks of the airflow, CFM per ton, and how far it may lie above: less where it is not tested
 * itself.
 */
export const airflowTargets = (tested: boolean) =>
  tested
    ? { airflow: 350, airflow_minus: 0, airflow_plus: 0.2 }
    : { airflow: 300, airflow_minus: 0, airflow_plus: 0.4 };
