import type { Device, Endpoint, Interface, LibUSBException, Transfer } from 'usb';
import { explainUsbError, loadUsb, TRANSFER_CANCELLED, TRANSFER_STALL, TRANSFER_TIMED_OUT } from './usb-library.ts';

/** In milliseconds. */
const CONTROL_TIMEOUT = 5000;

const BULK = 2;

export type UsbDirection = 'in' | 'out';

export interface ControlRequest {
    requestType: number;
    request: number;
    value?: number;
    index?: number;
    /** What is sent, or how many bytes shall come. */
    data: Buffer | number;
}

/** A device that is open, with an interface that has a way in and one out. */
export interface UsbConnection {
    readonly interfaceNumber: number;
    /** What comes from the device comes in packets of this length; only whole ones can be asked for. */
    readonly packetSize: number;
    address(direction: UsbDirection): number;
    /** Gives what has come. */
    control(request: ControlRequest): Promise<Buffer>;
    /** Whether all was sent. */
    send(bytes: Uint8Array): Promise<boolean>;
    /** Gives how many bytes have come; nothing when this was cancelled, or has taken too many milliseconds, or the device refuses to speak. */
    receive(buffer: Uint8Array, timeout?: number): Promise<number | undefined>;
    cancel(direction: UsbDirection): void;
    clearHalt(direction: UsbDirection): Promise<void>;
    close(): Promise<void>;
}

/** Opens a device and takes an interface from everybody else, the system's own driver included, which gets it back. Gives nothing when none fits. */
export function openUsbDevice(device: Device, isWanted: (given: Interface) => boolean, onLost: () => void): UsbConnection | undefined {
    if (device.interfaces) throw new Error('Another instrument of this application is connected to this device.');
    try {
        device.open();
        const found = device.interfaces!.find(isWanted);
        const [input, output] = (['in', 'out'] as const).map(wanted =>
            found?.endpoints.findLast(({ transferType, direction }) => transferType === BULK && direction === wanted)
        );
        if (found && input && output) {
            if (process.platform === 'linux') device.setAutoDetachKernelDriver(true);
            found.claim();
            return new BulkConnection(device, found, { in: input, out: output }, onLost);
        }
        device.close();
        return undefined;
    } catch (error) {
        if (device.interfaces) device.close();
        throw explainUsbError(error as Error, device);
    }
}

class BulkConnection implements UsbConnection {
    readonly #device: Device;
    readonly #interface: Interface;
    readonly #endpoints: Record<UsbDirection, Endpoint>;
    readonly #transfers: Record<UsbDirection, Set<Transfer>> = { in: new Set(), out: new Set() };
    readonly #noticeLoss: (device: Device) => void;

    constructor(device: Device, claimed: Interface, endpoints: Record<UsbDirection, Endpoint>, onLost: () => void) {
        this.#device = device;
        this.#interface = claimed;
        this.#endpoints = endpoints;
        this.#noticeLoss = lost => lost === device && onLost();
        device.timeout = CONTROL_TIMEOUT;
        loadUsb().on('detach', this.#noticeLoss);
    }

    get interfaceNumber(): number {
        return this.#interface.interfaceNumber;
    }

    get packetSize(): number {
        return this.#endpoints.in.descriptor.wMaxPacketSize & 0x7ff;
    }

    address(direction: UsbDirection): number {
        return this.#endpoints[direction].address;
    }

    control({ requestType, request, value = 0, index = 0, data }: ControlRequest): Promise<Buffer> {
        return new Promise((resolve, reject) => {
            this.#device.controlTransfer(requestType, request, value, index, data, (error, answer) => {
                if (error) reject(explainUsbError(error, this.#device));
                else resolve(answer instanceof Buffer ? answer : Buffer.alloc(0));
            });
        });
    }

    async send(bytes: Uint8Array): Promise<boolean> {
        return (await this.#transfer('out', bytes, 0)) === bytes.length;
    }

    receive(buffer: Uint8Array, timeout = 0): Promise<number | undefined> {
        return this.#transfer('in', buffer, timeout);
    }

    cancel(direction: UsbDirection): void {
        for (const transfer of this.#transfers[direction]) transfer.cancel();
    }

    clearHalt(direction: UsbDirection): Promise<void> {
        return new Promise(resolve => this.#endpoints[direction].clearHalt(() => resolve()));
    }

    /** To be called when nothing is on its way any more. */
    async close(): Promise<void> {
        loadUsb().off('detach', this.#noticeLoss);
        await new Promise<void>(resolve => this.#interface.release(() => resolve()));
        this.#device.close();
    }

    #transfer(direction: UsbDirection, buffer: Uint8Array, timeout: number): Promise<number | undefined> {
        const transfers = this.#transfers[direction];
        return new Promise((resolve, reject) => {
            const finish = (error: LibUSBException | undefined, length: number) => {
                transfers.delete(transfer);
                if (!error) resolve(length);
                else if (error.errno === TRANSFER_STALL) void this.clearHalt(direction).then(() => resolve(undefined));
                else if (error.errno === TRANSFER_CANCELLED || error.errno === TRANSFER_TIMED_OUT) resolve(length || undefined);
                else reject(explainUsbError(error, this.#device));
            };
            const transfer = this.#endpoints[direction].makeTransfer(timeout, (error, _, length) => finish(error, length));
            transfers.add(transfer);
            try {
                transfer.submit(buffer as Buffer);
            } catch (error) {
                finish(error as LibUSBException, 0);
            }
        });
    }
}
