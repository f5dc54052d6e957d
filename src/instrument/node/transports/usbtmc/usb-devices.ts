import { readFile } from 'node:fs/promises';
import type { Device } from 'usb';
import type { UsbDeviceInfo } from '../../../common/connection-service.ts';
import { isUsbtmcInterface, VENDOR_ADVANTEST } from './usbtmc-constants.ts';
import { loadUsb } from './usb-library.ts';

/** All USB devices, those first that are instruments, by their names. */
export async function getUsbDevices(): Promise<UsbDeviceInfo[]> {
    const devices = await Promise.all(
        loadUsb()
            .getDeviceList()
            .map(async device => {
                const { idVendor, idProduct } = device.deviceDescriptor;
                return { idVendor, idProduct, isInstrument: isInstrument(device), ...(await readTexts(device)) };
            })
    );
    const describe = ({ name = '', serialNumber = '' }: UsbDeviceInfo) => `${name} ${serialNumber}`;
    return devices.sort((a, b) => Number(b.isInstrument) - Number(a.isInstrument) || describe(a).localeCompare(describe(b)));
}

/** Devices often come and go several at a time, within so many milliseconds. */
const SETTLING_TIME = 100;

/** Tells from now on when devices were plugged in or out. */
export function watchUsbDevices(onChange: () => void): void {
    let timer: NodeJS.Timeout | undefined;
    const notice = () => {
        clearTimeout(timer);
        timer = setTimeout(onChange, SETTLING_TIME).unref();
    };
    const library = loadUsb();
    library.on('attach', notice);
    library.on('detach', notice);
    // This alone doesn't keep the application.
    library.unrefHotplugEvents();
}

/** Of several with these ids the serial number tells which; without it, one that nobody is connected to. */
export async function findUsbDevice(idVendor: number, idProduct: number, serialNumber?: string): Promise<Device | undefined> {
    const found: Device[] = [];
    for (const device of loadUsb().getDeviceList()) {
        const { deviceDescriptor } = device;
        if (deviceDescriptor.idVendor !== idVendor || deviceDescriptor.idProduct !== idProduct) continue;
        if (serialNumber === undefined || (await readTexts(device)).serialNumber === serialNumber) found.push(device);
    }
    // Who is being listed is open for a moment.
    await lastReading;
    return found.find(({ interfaces }) => interfaces === undefined) ?? found[0];
}

function isInstrument(device: Device): boolean {
    if (device.deviceDescriptor.idVendor === VENDOR_ADVANTEST) return true;
    try {
        return device.configDescriptor?.interfaces.some(([settings]) => settings && isUsbtmcInterface(settings)) ?? false;
    } catch {
        return false;
    }
}

interface DeviceTexts {
    name?: string;
    serialNumber?: string;
}

/** What the device says about itself. A device that doesn't tell is listed all the same. */
async function readTexts(device: Device): Promise<DeviceTexts> {
    // Linux has read it already, and shows it to those who may not use the device.
    if (process.platform === 'linux') {
        const { busNumber, portNumbers } = device;
        const folder = `/sys/bus/usb/devices/${portNumbers ? `${busNumber}-${portNumbers.join('.')}` : `usb${busNumber}`}`;
        const read = (file: string) => readFile(`${folder}/${file}`, 'utf8').then(text => text.trim(), () => '');
        return toTexts(await read('product'), await read('serial'));
    }
    return (lastReading = lastReading.then(() => askForTexts(device)));
}

/** One device is asked at a time: a second question would find it open, and closed by the first. */
let lastReading: Promise<DeviceTexts> = Promise.resolve({});

async function askForTexts(device: Device): Promise<DeviceTexts> {
    const wasOpen = device.interfaces !== undefined;
    try {
        if (!wasOpen) device.open();
        const { iProduct, iSerialNumber } = device.deviceDescriptor;
        return toTexts(await readString(device, iProduct), await readString(device, iSerialNumber));
    } catch {
        return {};
    } finally {
        // A connection may have it open.
        if (!wasOpen && device.interfaces) device.close();
    }
}

const toTexts = (name: string, serialNumber: string): DeviceTexts => ({ ...(name && { name }), ...(serialNumber && { serialNumber }) });

const readString = (device: Device, index: number) =>
    new Promise<string>(resolve => (index === 0 ? resolve('') : device.getStringDescriptor(index, (_, text) => resolve((text ?? '').replace(/\0.*/s, '').trim()))));
