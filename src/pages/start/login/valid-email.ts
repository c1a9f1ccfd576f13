/**
 * Words joined by single dots, or any text in quotes; "@"; labels that each end in a dot; a last label of two or more
 * characters.
 */
const ADDRESS = /^([^<>()[\].,;:\s@"]+(\.[^<>()[\].,;:\s@"]+)*|".+")@([^<>()[\].,;:\s@"]+\.)+[^<>()[\].,;:\s@"]{2,}$/;

export const validateEmail = (address: string): boolean => ADDRESS.test(address);
