/** What a parameter or an answer can be; "discrete" goes with the name of an enumeration. */
export type CommandValueType =
    | 'any'
    | 'nr1'
    | 'nr2'
    | 'nr3'
    | 'boolean'
    | 'quoted-string'
    | 'arbitrary-ascii'
    | 'list-of-quoted-string'
    | 'data-block'
    | 'non-standard-data-block'
    | 'discrete'
    | 'channel-list';

export interface CommandTypeEntry {
    /** Absent where a definition names a type that isn't known. */
    type?: CommandValueType;
    enumeration?: string;
}

export interface CommandParameter {
    name: string;
    /** A value of any of these is accepted. */
    type: CommandTypeEntry[];
    isOptional: boolean;
    description: string;
}

export interface CommandResponse {
    type: CommandTypeEntry[];
    description?: string;
}

/**
 * The command form or the query form of one command. `name` is its syntax: VOLTage has the short form VOLT, what stands
 * in brackets may be left out, "<n>" is a numeric suffix, and a query ends with "?".
 */
export interface CommandDefinition {
    name: string;
    description: string;
    /** Address of the help page. */
    helpLink?: string;
    parameters: CommandParameter[];
    /** Of a query. */
    response?: CommandResponse;
    /** The instrument answers with a data block, although this is no query. */
    sendsBackDataBlock?: boolean;
    /** The build configurations that have this command; absent means all. */
    usedIn?: string[];
}

export interface CommandEnum {
    name: string;
    members: { name: string; value: string }[];
}

export interface CommandSet {
    commands: CommandDefinition[];
    enums: CommandEnum[];
}
