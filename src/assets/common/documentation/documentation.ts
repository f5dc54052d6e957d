import * as v from 'valibot';
import { service } from '../../../platform/common/database/service.ts';
import type { ValueType } from '../scpi/value-types.ts';

/* What the HTML pages of an instrument's manual say of its commands. */

export interface DocumentedParameter {
    name: string;
    type: ValueType[];
    isOptional: boolean;
}

export interface DocumentedCommand {
    name: string;
    /** The page in the folder of the manual, with an anchor. */
    helpLink: string;
    parameters: DocumentedParameter[];
}

export interface DocumentedSubsystem {
    name: string;
    helpLink: string;
    commands: DocumentedCommand[];
}

export interface DocumentedEnum {
    name: string;
    members: { name: string; value: string }[];
}

/** Something in a page that could not be understood. */
export interface DocumentationMessage {
    file: string;
    command: string;
    message: string;
    syntax?: string;
}

export interface ScpiDocumentation {
    /** In the order in which they were read. */
    subsystems: DocumentedSubsystem[];
    /** Those that parameters need and that are not among the known ones. */
    newEnums: DocumentedEnum[];
    messages: DocumentationMessage[];
}

const knownEnum = v.object({ name: v.string(), members: v.array(v.string()) });

export type KnownEnum = v.InferOutput<typeof knownEnum>;

/** Reads the manual in a folder. The enumerations are those that parameters can name. */
export const readScpiDocumentation = service<ScpiDocumentation>()('assets/read-scpi-documentation', v.object({ folder: v.string(), enums: v.array(knownEnum) }));

/** The same for an instrument that doesn't speak SCPI: only names and help links. */
export const readCommandsDocumentation = service<Omit<DocumentedCommand, 'parameters'>[]>()('assets/read-commands-documentation', v.object({ folder: v.string() }));
