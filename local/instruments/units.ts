/** From what the simulated system is measured in to what instruments send. */
export const celsius = (fahrenheit: number): number => ((fahrenheit - 32) * 5) / 9;
export const pascalsOfPsi = (psi: number): number => psi / 0.000145038;
export const pascalsOfInH2O = (inH2O: number): number => inH2O / 0.00401865;
