import type { Device } from 'usb';
import { delay } from '../../../../base/common/delay.ts';
import { findUsbDevice } from './usb-devices.ts';
import { explainUsbError } from './usb-library.ts';
import { VENDOR_AGILENT } from './usbtmc-constants.ts';

/** These modules sleep under one product id, and have another one when they are awake. */
const PRODUCTS_AWAKE = new Map([[0x2818, 0x2918], [0x4218, 0x4118], [0x4418, 0x4318]]);

/** To and from the device, in the language of its maker. */
const REQUEST_IN = 0xc0;
const REQUEST_OUT = 0x40;
const REQUEST = 12;

/** Indexes and lengths of what is read before the word that wakes it. Nobody needs to know the answers. */
const getReadings = (product: number): [index: number, length: number][] => [
    [0x047e, 1],
    [0x047d, 6],
    [product === 0x2818 ? 0x0484 : 0x0487, 5],
    [0x0472, 12],
    [0x047a, 1]
];
const WAKE_INDEX = 0x0475;
const WAKE_WORD = Buffer.from([0, 0, 1, 1, 0, 0, 8, 1]);

const TRIES = 40;
const PAUSE = 500;

/** Gives the device as it comes back when it's awake. All other devices are awake already. */
export async function wakeModularDevice(device: Device, serialNumber: string | undefined, isAbandoned: AbortSignal): Promise<Device> {
    const { idVendor, idProduct } = device.deviceDescriptor;
    const productAwake = idVendor === VENDOR_AGILENT ? PRODUCTS_AWAKE.get(idProduct) : undefined;
    if (productAwake === undefined) return device;
    await wake(device, idProduct);
    for (let tries = 0; tries < TRIES && !isAbandoned.aborted; tries++) {
        const awake = await findUsbDevice(idVendor, productAwake, serialNumber);
        if (awake) return awake;
        await delay(PAUSE);
    }
    throw new Error('Agilent U27xx modular device initialization failed');
}

async function wake(device: Device, product: number): Promise<void> {
    const ask = (type: number, index: number, data: Buffer | number) =>
        new Promise<void>(resolve => void device.controlTransfer(type, REQUEST, 0, index, data, () => resolve()));
    try {
        device.open();
    } catch (error) {
        throw explainUsbError(error as Error, device);
    }
    for (const [index, length] of getReadings(product)) await ask(REQUEST_IN, index, length);
    await ask(REQUEST_OUT, WAKE_INDEX, WAKE_WORD);
    device.close();
}
