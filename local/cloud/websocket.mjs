// The server's side of a websocket, as far as short text messages need it.
import { createHash } from 'node:crypto';

const MAGIC = '258EAFA5-E914-47DA-95CA-C5AB0DC85B11';
const TEXT = 1;
const CLOSE = 8;

function frame(opcode, content) {
  const body = Buffer.from(content);
  const head =
    body.length < 126 ? [0x80 | opcode, body.length] : [0x80 | opcode, 126, body.length >> 8, body.length & 255];
  return Buffer.concat([Buffer.from(head), body]);
}

/** The first whole frame in what has arrived, and the rest; undefined while it is not whole. */
function readFrame(bytes) {
  if (bytes.length < 2) return undefined;
  const long = (bytes[1] & 127) === 126;
  const start = long ? 4 : 2;
  if (bytes.length < start + 4) return undefined;
  const length = long ? bytes.readUInt16BE(2) : bytes[1] & 127;
  const end = start + 4 + length;
  if (bytes.length < end) return undefined;
  const mask = bytes.subarray(start, start + 4);
  const content = bytes.subarray(start + 4, end).map((byte, index) => byte ^ mask[index % 4]);
  return { opcode: bytes[0] & 15, text: Buffer.from(content).toString('utf8'), rest: bytes.subarray(end) };
}

/**
 * Answers a request to speak over a websocket.
 * @param {import('node:http').IncomingMessage} request
 * @param {import('node:stream').Duplex} socket
 * @param {{heard(text: string): void, closed(): void}} listener
 * @returns {(text: string) => void} sends a text
 */
export function acceptWebsocket(request, socket, listener) {
  const key = createHash('sha1')
    .update(request.headers['sec-websocket-key'] + MAGIC)
    .digest('base64');
  const lines = [
    'HTTP/1.1 101 Switching Protocols',
    'Upgrade: websocket',
    'Connection: Upgrade',
    `Sec-WebSocket-Accept: ${key}`,
  ];
  socket.write(`${lines.join('\r\n')}\r\n\r\n`);
  let waiting = Buffer.alloc(0);
  socket.on('data', (bytes) => {
    waiting = Buffer.concat([waiting, bytes]);
    for (let next = readFrame(waiting); next; next = readFrame(waiting)) {
      waiting = next.rest;
      if (next.opcode === TEXT) listener.heard(next.text);
      else if (next.opcode === CLOSE) socket.end(frame(CLOSE, ''));
    }
  });
  socket.on('close', () => listener.closed());
  socket.on('error', () => socket.destroy());
  return (text) => void (socket.writable && socket.write(frame(TEXT, text)));
}
