/*
 * Fills in what an instrument extension leaves unsaid about connecting to an instrument and
 * sending files to it. The functions take properties as `readInstrumentProperties` returns them,
 * where a value that can't be used is undefined; the `??` and the destructuring defaults rely on
 * that. Nothing is kept between calls, and the extension's record isn't changed.
 */
import { type ConnectionParameters, type ConnectionType, DEFAULT_DELAY, DEFAULT_TIMEOUT } from '../connection-parameters.ts';
import type { UploadInstructions } from '../upload-instructions.ts';
import { DEFAULT_INSTRUMENT_PROPERTIES } from './instrument-extension.ts';
import type { InstrumentProperties } from './instrument-properties.ts';

const DEFAULTS = DEFAULT_INSTRUMENT_PROPERTIES.properties.connection;

/** Used where an extension gives no limits of its own: points, seconds, and significant digits. */
export const LIST_LIMITS = {
    maxPoints: 256,
    minDwell: 0.0001,
    maxDwell: 65535,
    dwellDigits: 4,
    voltageDigits: 3,
    currentDigits: 3
};

/** How an instrument of this kind is connected for the first time. */
export function getDefaultConnectionParameters({ connection = {} }: InstrumentProperties): ConnectionParameters {
    const { ethernet, serial, usbtmc } = connection;
    // The order of this list decides, not that of the extension: one that describes both serial
    // and usbtmc starts with serial.
    const declared = (['ethernet', 'serial', 'usbtmc'] as const).find(type => connection[type]);
    // Values fall back one by one: an extension that gives a baud rate alone still gets 8 data
    // bits and no parity.
    return {
        type: declared ?? 'ethernet',
        ethernetParameters: { address: 'localhost', port: ethernet?.port ?? DEFAULTS.ethernet.port },
        serialParameters: {
            port: '',
            baudRate: serial?.defaultBaudRate ?? DEFAULTS.serial.defaultBaudRate,
            dataBits: serial?.defaultDataBits ?? DEFAULTS.serial.defaultDataBits,
            stopBits: serial?.defaultStopBits ?? DEFAULTS.serial.defaultStopBits,
            parity: serial?.defaultParity ?? DEFAULTS.serial.defaultParity,
            flowControl: serial?.defaultFlowControl ?? DEFAULTS.serial.defaultFlowControl
        },
        usbtmcParameters: { idVendor: readUsbId(usbtmc?.idVendor), idProduct: readUsbId(usbtmc?.idProduct) },
        visaParameters: { resource: '' },
        webSimulatorParameters: { id: '' },
        timeout: DEFAULT_TIMEOUT,
        delay: DEFAULT_DELAY
    };
}

function readUsbId(id: number | string | undefined): number {
    // Without a radix, parseInt reads "0x0483" as hexadecimal, 1155, and "1155" as decimal. Text
    // that yields no number gives NaN, which `||` turns into 0, as it does for an absent id.
    return typeof id === 'number' ? id : Number.parseInt(id ?? '') || 0;
}

/** The kinds of connection that the extension describes; those that every instrument may have when it describes none. */
export function getAvailableConnections({ connection = {} }: InstrumentProperties): ConnectionType[] {
    const described = [
        connection.ethernet && 'ethernet',
        connection.serial && 'serial',
        connection.usbtmc && 'usbtmc',
        connection.webSimulator && 'web-simulator'
    ].filter(type => type !== undefined) as ConnectionType[];
    // Describing one kind rules out the others: with usbtmc alone, ethernet and serial aren't
    // offered.
    return described.length > 0 ? described : ['ethernet', 'serial', 'usbtmc'];
}

/**
 * The extension's list replaces the default one as a whole; the two aren't merged.
 */
export function getSerialBaudRates({ connection }: InstrumentProperties): number[] {
    return connection?.serial?.baudRates ?? DEFAULTS.serial.baudRates;
}

/** How files are sent to an instrument of this kind; nothing when its extension doesn't tell. */
export function getDefaultFileUploadInstructions({ fileDownload }: InstrumentProperties): UploadInstructions | undefined {
    // An empty `fileDownload` object still gives instructions, with empty command templates and
    // chunks of 1024.
    return (
        fileDownload && {
            sourceFilePath: '',
            destinationFileName: '',
            destinationFolderPath: '/',
            shortFileName: fileDownload.shortFileName ?? true,
            startCommandTemplate: fileDownload.startCommand ?? '',
            fileSizeCommandTemplate: fileDownload.fileSizeCommand ?? '',
            sendChunkCommandTemplate: fileDownload.sendChunkCommand ?? '',
            finishCommandTemplate: fileDownload.finishCommand ?? '',
            abortCommandTemplate: fileDownload.abortCommand ?? '',
            chunkSize: fileDownload.chunkSize ?? 1024,
            favoriteDestinationPaths: fileDownload.favoriteDestinationPaths
        }
    );
}
