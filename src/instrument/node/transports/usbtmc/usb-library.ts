/*
 * Loads the native USB library on demand and puts its failures into words for the user. Callers
 * get the library through loadUsb and hand a caught error to explainUsbError, together with the
 * device, whose ids one of the messages needs. The exported transfer statuses let a connection
 * settle stalled, cancelled and late transfers itself before it asks for an explanation.
 */
import { createRequire } from 'node:module';
import type { Device, usb } from 'usb';

export type UsbLibrary = typeof usb;

/**
 * An ES module has no require of its own. The import of types above loads nothing, so the native
 * code waits for the first call of loadUsb.
 */
const require = createRequire(import.meta.url);

/** The library brings native code, which is loaded when somebody first asks for USB devices. */
export function loadUsb(): UsbLibrary {
    let library: UsbLibrary;
    try {
        // Node keeps a loaded module, so each call gives the same object, and a listener added
        // through one call can be taken off through another.
        library = require('usb').usb;
    } catch (error) {
        throw new Error(`The USB devices of this computer can't be reached: ${(error as Error).message}`);
    }
    if (library.INIT_ERROR) throw new Error('This computer gives no access to its USB devices.');
    return library;
}

/** Some errors of the library, and what ends its transfers. */
const ERROR_IO = -1;
const ERROR_ACCESS = -3;
const ERROR_NO_DEVICE = -4;
const ERROR_BUSY = -6;
const ERROR_NOT_SUPPORTED = -12;
/**
 * Errors of calls are negative and ends of transfers positive, so one switch can tell both apart.
 */
const TRANSFER_ERROR = 1;
export const TRANSFER_TIMED_OUT = 2;
export const TRANSFER_CANCELLED = 3;
export const TRANSFER_STALL = 4;
const TRANSFER_NO_DEVICE = 5;

export const DEVICE_LOST = 'The USB connection to the instrument is lost. Is the cable plugged in, and the instrument switched on?';

/** An error of the library in words that help the user. */
export function explainUsbError(error: Error & { errno?: number }, { deviceDescriptor }: Pick<Device, 'deviceDescriptor'>): Error {
    const { errno, message } = error;
    const explain = (text: string) => new Error(text, { cause: error });
    switch (errno) {
        case ERROR_ACCESS:
            return explain(process.platform === 'linux' ? describeRule(deviceDescriptor) : `This device may not be used (${message}).`);
        // A cable that is pulled out spoils a transfer first.
        case ERROR_IO:
        case TRANSFER_ERROR:
        case ERROR_NO_DEVICE:
        case TRANSFER_NO_DEVICE:
            return explain(DEVICE_LOST);
        case ERROR_BUSY:
            return explain('Another program is using this instrument.');
        case ERROR_NOT_SUPPORTED:
            return explain('The driver of this device keeps it for programs of its maker. Connect the instrument by VISA, or give the device the driver WinUSB.');
        case TRANSFER_STALL:
            return explain('The instrument has refused a request on its USB connection.');
        case TRANSFER_TIMED_OUT:
            return explain('The instrument does not answer on its USB connection. Switch it off and on again.');
        default:
            // An error without a number isn't the library's and goes on unchanged. Where the
            // message says nothing, the number takes its place.
            return errno === undefined ? error : explain(`The USB connection to the instrument has failed (${message === '**UNKNOWN**' ? errno : message}).`);
    }
}

/** Gives the device to whoever sits at the computer. */
function describeRule({ idVendor, idProduct }: { idVendor: number; idProduct: number }): string {
    // Ids are written with four hexadecimal digits: 0x0957 would come out as "957" without the
    // padding.
    const [vendor, product] = [idVendor, idProduct].map(id => id.toString(16).padStart(4, '0'));
    const rule = `SUBSYSTEM=="usb", ATTR{idVendor}=="${vendor}", ATTR{idProduct}=="${product}", TAG+="uaccess"`;
    return `You may not use this USB device. As administrator, put this line into the file /etc/udev/rules.d/70-instruments.rules, and plug the device in again:\n${rule}`;
}
