import * as v from 'valibot';
import { isRecord } from '../../base/common/is-record.ts';
import { areConnectionParameters, type ConnectionParameters } from './connection-parameters.ts';
import { type UploadInstructions, uploadInstructionsSchema } from './upload-instructions.ts';

export type CommandsProtocol = 'SCPI' | 'PROPRIETARY';

/** What ends a command line, by the name that is stored. */
export const COMMAND_LINE_ENDING = {
    'no-line-ending': '',
    newline: '\n',
    'carriage-return': '\r',
    'both-nl-and-cr': '\r\n'
} as const;

export type CommandLineEnding = keyof typeof COMMAND_LINE_ENDING;

export function isCommandLineEnding(value: unknown): value is CommandLineEnding {
    return typeof value === 'string' && Object.hasOwn(COMMAND_LINE_ENDING, value);
}

/** An instrument that the user has added, as it is stored. */
export interface InstrumentRecord {
    id: string;
    uuid: string;
    instrumentExtensionId: string;
    /** The name given by the user. */
    label?: string;
    /** The last answer to "*IDN?". */
    idn?: string;
    /** How it was connected last; absent when it never was. */
    lastConnection?: ConnectionParameters;
    /** Connect as soon as the application starts. */
    autoConnect: boolean;
    lastFileUploadInstructions?: UploadInstructions;
    selectedShortcutGroups: string[];
    recordHistory: boolean;
    /** What extensions and start pages keep, by their names. */
    custom: Record<string, unknown>;
    commandsProtocol: CommandsProtocol;
    commandLineEnding: CommandLineEnding;
}

type StoredFields = { [Name in keyof InstrumentRecord]?: InstrumentRecord[Name] | null };

/** A stored row with what older or newly made ones lack. */
export function completeInstrumentRecord(row: StoredFields & { id: string }): InstrumentRecord {
    const commandsProtocol = row.commandsProtocol ?? 'SCPI';
    return {
        id: row.id,
        uuid: row.uuid ?? '',
        instrumentExtensionId: row.instrumentExtensionId ?? '',
        label: row.label ?? undefined,
        idn: row.idn || undefined,
        lastConnection: areConnectionParameters(row.lastConnection) ? row.lastConnection : undefined,
        autoConnect: row.autoConnect ?? false,
        lastFileUploadInstructions: v.is(uploadInstructionsSchema, row.lastFileUploadInstructions) ? row.lastFileUploadInstructions : undefined,
        selectedShortcutGroups: v.is(v.array(v.string()), row.selectedShortcutGroups) ? row.selectedShortcutGroups : ['Default'],
        recordHistory: row.recordHistory ?? true,
        custom: isRecord(row.custom) ? row.custom : {},
        commandsProtocol,
        commandLineEnding: row.commandLineEnding ?? (commandsProtocol === 'SCPI' ? 'newline' : 'no-line-ending')
    };
}
