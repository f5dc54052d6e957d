import { action, computed, makeObservable, observable } from 'mobx';
import { LONGEST_TIME } from '../../../base/common/delay.ts';
import { guid } from '../../../base/common/guid.ts';
import { type ConnectionParameters, type ConnectionType, DEFAULT_DELAY, DEFAULT_TIMEOUT } from '../../common/connection-parameters.ts';
import type { SerialPortInfo, UsbDeviceInfo } from '../../common/connection-service.ts';

/** The kinds of connection that work, in the order in which they are offered. */
export const INTERFACE_NAMES: Partial<Record<ConnectionType, string>> = { ethernet: 'Ethernet', serial: 'Serial', usbtmc: 'USBTMC', 'web-simulator': 'WebSimulator', visa: 'VISA' };

interface Range {
    min: number;
    max: number;
}

export const PORTS: Range = { min: 1, max: 65535 };
/** Without any time, every question would fail. */
export const TIMEOUTS: Range = { min: 1, max: LONGEST_TIME };
export const DELAYS: Range = { min: 0, max: LONGEST_TIME };

export const isInRange = (value: number, { min, max }: Range): boolean => value >= min && value <= max;

/** Whether all is there that a connection of this type needs. */
export function isValidConnectionParameters(parameters: ConnectionParameters | undefined): boolean {
    if (!parameters) return false;
    const { ethernetParameters, serialParameters, usbtmcParameters, visaParameters, timeout = DEFAULT_TIMEOUT, delay = DEFAULT_DELAY } = parameters;
    if (!isInRange(timeout, TIMEOUTS) || !isInRange(delay, DELAYS)) return false;
    switch (parameters.type) {
        case 'ethernet':
            return ethernetParameters.address !== '' && Number.isInteger(ethernetParameters.port) && isInRange(ethernetParameters.port, PORTS);
        case 'serial':
            return serialParameters.port !== '';
        case 'usbtmc':
            return usbtmcParameters.idVendor !== 0 && usbtmcParameters.idProduct !== 0;
        case 'visa':
            return visaParameters.resource !== '';
        case 'web-simulator':
            return true;
    }
}

type UsbtmcParameters = ConnectionParameters['usbtmcParameters'];

/** What the fields of a connection form hold, as the user left them. */
interface Fields {
    type: ConnectionType | undefined;
    address: string;
    port: string;
    serialPort: string;
    baudRate: string;
    dataBits: string;
    stopBits: string;
    parity: string;
    flowControl: string;
    usbDevice: UsbtmcParameters;
    resource: string;
    timeout: string;
    delay: string;
}

/** What is plugged in, as far as that is known. */
interface PluggedIn {
    serialPorts: { readonly devices: readonly SerialPortInfo[] | undefined };
    usbDevices: { readonly devices: readonly UsbDeviceInfo[] | undefined };
    visaResources: { readonly names: readonly string[] | null | undefined };
}

/** What a connection form holds. The parameters that it stands for follow every edit. */
export class ConnectionForm {
    fields: Fields;
    readonly types: readonly ConnectionType[];
    readonly #pluggedIn: PluggedIn;
    /** Every connection to a simulator starts one of its own. */
    readonly #simulatorId = guid();
    /** Carries what the form doesn't show, such as the parameters of other kinds of connection. */
    #given: ConnectionParameters;

    constructor(given: ConnectionParameters, availableConnections: readonly ConnectionType[], pluggedIn: PluggedIn) {
        // By VISA every instrument may be reached.
        this.types = [...new Set([...availableConnections, 'visa' as const])].filter(type => type in INTERFACE_NAMES);
        this.#pluggedIn = pluggedIn;
        this.#given = given;
        this.fields = this.#read(given);
        makeObservable(this, { fields: observable, parameters: computed, set: action, load: action });
    }

    set(changes: Partial<Fields>): void {
        Object.assign(this.fields, changes);
    }

    /** Shows other parameters. Its own, coming back from where they were reported to, change nothing. */
    load(given: ConnectionParameters): void {
        if (isSame(given, this.#given) || isSame(given, this.parameters)) return;
        this.#given = given;
        this.set(this.#read(given));
    }

    /** A port that isn't there now counts as none, and comes back with its device. */
    get serialPort(): string {
        const { serialPort } = this.fields;
        const { devices } = this.#pluggedIn.serialPorts;
        return !devices || devices.some(({ path }) => path === serialPort) ? serialPort : '';
    }

    /** The same for a USB device. As long as none was chosen, the only instrument that is there is it. */
    get usbDevice(): UsbtmcParameters | undefined {
        const { usbDevice } = this.fields;
        const { devices } = this.#pluggedIn.usbDevices;
        if (!devices) return usbDevice;
        const instruments = devices.filter(({ isInstrument }) => isInstrument);
        const found = usbDevice.idVendor === 0 && instruments.length === 1 ? instruments[0] : devices.find(device => isUsbDevice(device, usbDevice));
        return found && toUsbtmcParameters(found);
    }

    /** A number that can't be read is NaN: then they aren't valid. */
    get parameters(): ConnectionParameters {
        const { fields } = this;
        const parameters = { ...this.#given, type: fields.type ?? this.#given.type, timeout: toNumber(fields.timeout), delay: toNumber(fields.delay) };
        // As in a web address, "[::1]" may stand in brackets.
        const address = fields.address.trim().replace(/^\[(.*)\]$/, '$1');
        if (fields.type === 'ethernet') parameters.ethernetParameters = { address, port: toNumber(fields.port) };
        if (fields.type === 'web-simulator') parameters.webSimulatorParameters = { id: this.#simulatorId };
        if (fields.type === 'usbtmc') parameters.usbtmcParameters = this.usbDevice ?? { idVendor: 0, idProduct: 0 };
        // Without a library no resource can be reached.
        if (fields.type === 'visa') parameters.visaParameters = { resource: this.#pluggedIn.visaResources.names === null ? '' : fields.resource.trim() };
        if (fields.type === 'serial')
            parameters.serialParameters = {
                port: this.serialPort,
                baudRate: toNumber(fields.baudRate),
                dataBits: toNumber(fields.dataBits),
                stopBits: toNumber(fields.stopBits),
                parity: fields.parity,
                flowControl: fields.flowControl
            };
        return parameters;
    }

    #read({ type, ethernetParameters, serialParameters, usbtmcParameters, visaParameters, timeout, delay }: ConnectionParameters): Fields {
        return {
            type: this.types.includes(type) ? type : this.types[0],
            address: ethernetParameters.address,
            port: String(ethernetParameters.port),
            serialPort: serialParameters.port,
            baudRate: String(serialParameters.baudRate),
            dataBits: String(serialParameters.dataBits ?? 8),
            stopBits: String(serialParameters.stopBits ?? 1),
            parity: serialParameters.parity ?? 'none',
            flowControl: serialParameters.flowControl ?? 'none',
            usbDevice: usbtmcParameters,
            resource: visaParameters.resource,
            timeout: String(timeout ?? DEFAULT_TIMEOUT),
            delay: String(delay ?? DEFAULT_DELAY)
        };
    }
}

export const toUsbtmcParameters = ({ idVendor, idProduct, serialNumber }: UsbDeviceInfo): UsbtmcParameters => ({
    idVendor,
    idProduct,
    ...(serialNumber !== undefined && { serialNumber })
});

/** Who was chosen without a serial number may be any of this kind. */
export const isUsbDevice = (device: UsbDeviceInfo, { idVendor, idProduct, serialNumber }: UsbtmcParameters): boolean =>
    device.idVendor === idVendor && device.idProduct === idProduct && (serialNumber === undefined || device.serialNumber === serialNumber);

export const toNumber = (text: string): number => (text.trim() === '' ? NaN : Number(text));

const isSame = (a: ConnectionParameters, b: ConnectionParameters): boolean => JSON.stringify(a) === JSON.stringify(b);
