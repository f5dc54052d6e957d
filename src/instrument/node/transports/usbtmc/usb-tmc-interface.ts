/*
 * Opens a USBTMC instrument as a link for the message transport: the device is found by its ids,
 * woken if it sleeps, claimed, and asked for its capabilities before anybody gets the link. The
 * order matters, as waking can give another device object than the one found, and all later steps
 * must use that one.
 */
import type { Interface } from 'usb';
import type { TransportHost } from '../../connection/transport.ts';
import { type MessageLink, MessageTransport } from '../message-transport.ts';
import { Instrument } from './instrument.ts';
import { openUsbDevice } from './usb-connection.ts';
import { findUsbDevice } from './usb-devices.ts';
import { DEVICE_LOST } from './usb-library.ts';
import { isUsbtmcInterface, VENDOR_ADVANTEST } from './usbtmc-constants.ts';
import { wakeModularDevice } from './wake-modular-device.ts';

/** Instruments of this maker say that they are something else, and take less at once. */
const ADVANTEST_TRANSFER_SIZE = 63;

/** An instrument on a USB socket. */
export class UsbTmcInterface extends MessageTransport {
    constructor(host: TransportHost) {
        super(host, openInstrument);
    }
}

async function openInstrument(host: TransportHost, isAbandoned: AbortSignal, onLost: (error: Error) => void): Promise<MessageLink> {
    const { idVendor, idProduct, serialNumber } = host.connectionParameters.usbtmcParameters;
    const found = await findUsbDevice(idVendor, idProduct, serialNumber);
    if (!found) throw new Error('Device not found. Is it plugged in and switched on?');
    const device = await wakeModularDevice(found, serialNumber, isAbandoned);
    const isAdvantest = device.deviceDescriptor.idVendor === VENDOR_ADVANTEST;
    // With Advantest the first interface is taken whatever its class. openUsbDevice still gives
    // nothing unless it has a bulk endpoint in each direction.
    const isWanted = ({ descriptor }: Interface) => isAdvantest || isUsbtmcInterface(descriptor);
    const usb = openUsbDevice(device, isWanted, () => onLost(new Error(DEVICE_LOST)));
    if (!usb) throw new Error('Not a USBTMC device. Some instruments have to be set to USBTMC in their own menu.');
    const instrument = new Instrument(usb, () => host.destination?.(), isAdvantest ? ADVANTEST_TRANSFER_SIZE : undefined);
    try {
        await instrument.getCapabilities();
        return instrument;
    } catch (error) {
        // The caller gets no link when this fails, so it has to be closed here; openUsbDevice
        // turns away a device that is still open.
        await instrument.close();
        throw error;
    }
}
