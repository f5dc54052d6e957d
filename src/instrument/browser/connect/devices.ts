/*
 * Creates the two lists of attached hardware that all forms of the window share, and turns their
 * entries into text. Importing it asks the main process for nothing: each list queries the service
 * only when one of its own methods runs.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { connectionService, type SerialPortInfo, type UsbDeviceInfo } from '../../common/connection-service.ts';
import { DeviceList } from './device-list.ts';

const service = mainProcess.client(connectionService);

export const serialPorts = new DeviceList('serial ports', () => service.serialPorts());
export const usbDevices = new DeviceList('USB devices', () => service.usbDevices());

/** The path, and what is known of the device. */
export const describeSerialPort = ({ path, manufacturer, productId }: SerialPortInfo): string =>
    [path, manufacturer, productId].filter(Boolean).join(' - ');

/** Its name, and where others have the same one, its serial number. */
export function describeUsbDevice(device: UsbDeviceInfo, all: readonly UsbDeviceInfo[]): string {
    const name = getName(device);
    // The device counts itself when it is in `all`, so one match still means a unique name.
    const isAlone = all.filter(other => getName(other) === name).length < 2;
    return isAlone || !device.serialNumber ? name : `${name} - ${device.serialNumber}`;
}

/**
 * Hex digits aren't padded: vendor 1155 gives "VID=0x483".
 */
const getName = ({ name, idVendor, idProduct }: UsbDeviceInfo): string => name ?? `VID=0x${idVendor.toString(16)}, PID=0x${idProduct.toString(16)}`;
