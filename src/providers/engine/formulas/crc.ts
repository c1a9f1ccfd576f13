type Bytes = ArrayLike<number> | null | undefined;

/** What shifting each possible low byte out of the register adds, for the reflected polynomial 0xA001. */
const TABLE = Uint16Array.from({ length: 256 }, (_, byte) => {
  let register = byte;
  for (let bit = 0; bit < 8; bit++) register = register & 1 ? (register >> 1) ^ 0xa001 : register >> 1;
  return register;
});

/** The values as bytes, each modulo 256. */
export const createBuffer = (values: Bytes): Uint8Array => Uint8Array.from(values ?? []);

/** CRC-16/MODBUS. On the wire its low byte comes first. */
export const crc16modbus = (bytes: Bytes): number =>
  createBuffer(bytes).reduce<number>((register, byte) => TABLE[(register ^ byte) & 0xff] ^ (register >> 8), 0xffff);
