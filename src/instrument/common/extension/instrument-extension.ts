import { INSTRUMENT_EXTENSION_TYPE } from '../../../platform/common/extensions/extension-descriptor.ts';
import type { CommandLineEnding, CommandsProtocol } from '../instrument-record.ts';
import type { InstrumentProperties } from './instrument-properties.ts';

/** The extension of the maker's own bench instrument. */
export const ZARBO_INSTRUMENT_EXTENSION_ID = '7b1e4c52-90f3-4d0b-a6c8-52e1f7c3b9de';

/** The "brivon" section of an instrument extension's package file. */
export interface InstrumentExtensionSection {
    properties?: InstrumentProperties;
    /** Records of shortcuts that come with the instrument. */
    shortcuts?: Record<string, unknown>[];
    /** Entry i stands for the file "d<i>.qel-project". */
    dashboards?: { title: string; icon?: string | undefined }[] | undefined;
    /** The command set of an extension without definition files; help links are relative to "docs". */
    instrumentCommands?: { command: string; helpLink?: string }[];
    moreDescription?: string;
    /** The lowest version of the application that can use the extension. */
    minVersion?: string;
}

/** An instrument extension as it was read from its folder. */
export interface InstrumentExtensionDescriptor {
    id: string;
    extensionType: typeof INSTRUMENT_EXTENSION_TYPE;
    preInstalled: boolean;
    name: string;
    displayName?: string;
    shortName: string;
    description: string;
    moreDescription?: string;
    version: string;
    author: string;
    /** The name of the picture in the folder; absent when there is none. */
    image?: string;
    properties: InstrumentExtensionSection;
    /** Its properties can be changed, and it can be exported again. */
    isEditable: boolean;
    isDirty: boolean;
    revisionNumber: string;
    supportedModels: string;
    revisionComments: string;
    commandsProtocol: CommandsProtocol;
    commandLineEnding: CommandLineEnding;
    download?: string;
    sha256?: string;
    installationFolderPath?: string;
}

/** What is true of an instrument whose extension doesn't say otherwise. */
export const DEFAULT_INSTRUMENT_PROPERTIES = {
    properties: {
        connection: {
            ethernet: { port: 5025 },
            serial: {
                baudRates: [4800, 9600, 19200, 38400, 57600, 74880, 115200],
                defaultBaudRate: 9600,
                defaultDataBits: 8,
                defaultStopBits: 1,
                defaultParity: 'none',
                defaultFlowControl: 'none'
            }
        },
        channels: [
            { maxVoltage: 40, maxCurrent: 5 },
            { maxVoltage: 40, maxCurrent: 5 }
        ]
    }
} satisfies InstrumentExtensionSection;

export const EMPTY_INSTRUMENT_PROPERTIES: InstrumentExtensionSection = { properties: {} };

/** Stands for an extension that is missing or can't be loaded. */
export function getUnknownInstrumentExtension(id: string): InstrumentExtensionDescriptor {
    return {
        id,
        extensionType: INSTRUMENT_EXTENSION_TYPE,
        preInstalled: false,
        name: 'Unknown instrument',
        shortName: '',
        description: '',
        version: 'no version',
        author: 'no author',
        properties: {},
        isEditable: false,
        isDirty: false,
        revisionNumber: '',
        supportedModels: '',
        revisionComments: '',
        commandsProtocol: 'SCPI',
        commandLineEnding: 'no-line-ending'
    };
}
