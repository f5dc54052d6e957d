import { createRequire } from 'node:module';
import type { SerialPort } from 'serialport';

const require = createRequire(import.meta.url);

/** The library brings native code, which is loaded when somebody first asks for serial ports. */
export function loadSerialPort(): typeof SerialPort {
    return require('serialport').SerialPort;
}
