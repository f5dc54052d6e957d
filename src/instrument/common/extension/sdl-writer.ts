/*
 * Writes commands and enumerations as the text of an SDL file, the counterpart of the reader in
 * this folder. Names are first brought into the syntax of the file, then sorted into common and
 * subsystem commands, and `commandsToTree` joins the forms of a command and arranges them by
 * mnemonic. The tree is written recursively, from the innermost elements outwards: the helpers
 * return finished XML text that their callers put into the enclosing element. The records passed
 * in aren't changed.
 */
import type { CommandDefinition, CommandEnum, CommandParameter, CommandResponse } from '../scpi/command-definition.ts';
import { commandsToTree, type MnemonicNode, type SyntaxEntry, type TreeCommand } from '../scpi/mnemonic-tree.ts';
import { getSdlParameterType, getSdlResponseType, getSdlSemanticTypeForParameter, getSdlSemanticTypeForResponse } from '../scpi/sdl-types.ts';
import { element, textElement } from './xml-writer.ts';

const NAMESPACE = 'http://brivon/schemas/SCPIDL/2008';

/** The file with the commands of an instrument. Help links are written as they are. */
export function buildSdl(commands: readonly CommandDefinition[], enums: readonly CommandEnum[], friendlyName = ''): string {
    const attributes = {
        xmlns: NAMESPACE,
        documentVersion: '1.0',
        friendlyName,
        schemaVersion: '1.2',
        'xmlns:xsi': 'http://www.w3.org/2001/XMLSchema-instance',
        'xsi:schemaLocation': `${NAMESPACE} ScpiDefinitionLanguage.xsd`
    };
    // Done before the tree is built, so that "SOURce[1|2]" goes in as "SOURce[<n>]". The copies
    // leave the caller's records alone.
    const definitions = commands.map(command => ({ ...command, name: toSyntax(command.name) }));
    // "*IDN?" is common; a name with an asterisk and a colon goes to the subsystems.
    const isCommon = ({ name }: CommandDefinition) => /^\*[^:]+$/.test(name);
    const root = element('ScpiDefinition', attributes, [
        element('GlobalDefinitions', {}, enums.map(buildEnum)),
        element('CommonCommands', {}, buildCommonCommands(definitions.filter(isCommon))),
        element('SubsystemCommands', {}, buildNode(commandsToTree(definitions.filter(command => !isCommon(command))), 'RootNode'))
    ]);
    return `<?xml version="1.0" encoding="UTF-8" standalone="no"?>\n${root}\n`;
}

/** Manuals list the numbers that a suffix can be, as in "SOURce[1|2]"; the file knows suffixes of any number. */
const toSyntax = (name: string): string => name.trim().replace(/(?<=[A-Za-z])\[\d+(\|\d+)*\]/g, '[<n>]');

const buildEnum = ({ name, members }: CommandEnum): string =>
    element(
        'Enum',
        { name },
        members.map(member => element('Member', { mnemonic: member.name, value: member.value }))
    );

/** A command and its question are one entry, whatever subsystems they stand in. */
const buildCommonCommands = (commands: CommandDefinition[]): string[] =>
    (commandsToTree(commands).nodes ?? []).map(({ mnemonic, command }) => element('CommonCommand', { mnemonic: mnemonic.slice(1) }, buildCommand(command!)));

/**
 * `childName` holds for the direct children alone: the top level is written as RootNode and
 * everything deeper as Node. The node's own command comes before its children.
 */
function buildNode({ command, nodes = [] }: MnemonicNode, childName: string): string[] {
    const children = nodes.map(child => {
        const { mnemonic, optional, numericSuffix } = child;
        // Attributes that are undefined are left out, so `default` appears on optional nodes only,
        // which the reader recognizes by the value "true".
        const attributes = { aliases: getAliases(mnemonic), default: optional ? 'true' : undefined, numericSuffix, mnemonic };
        return element(childName, attributes, buildNode(child, 'Node'));
    });
    return command ? [element('SubsystemCommand', {}, buildCommand(command)), ...children] : children;
}

/** The short form: VOLT of VOLTage. */
export const getAliases = (mnemonic: string): string => {
    // Finds the first character that isn't its own upper case: index 4 in VOLTage. Digits don't
    // end the short form, and a mnemonic without lower case is its own alias.
    const end = [...mnemonic].findIndex(character => character !== character.toUpperCase());
    return end < 0 ? mnemonic : mnemonic.slice(0, end);
};

function buildCommand({ description, commandSyntax, querySyntax }: TreeCommand): string[] {
    // A form without an address gets no link. The name tells the reader which form a page belongs
    // to.
    const links = [commandSyntax, querySyntax].filter(syntax => syntax?.url).map(syntax => element('HelpLink', { name: syntax!.name, url: syntax!.url }));
    const content = [textElement('Synopsis', description), element('HelpLinks', {}, links)];
    if (commandSyntax) {
        // The reader parses this as a number, so it must be "1" and not "true"; a missing
        // attribute reads as false.
        const attributes = { sendsBackDataBlock: commandSyntax.sendsBackDataBlock ? '1' : undefined };
        content.push(element('CommandSyntaxes', {}, [element('CommandSyntax', attributes, buildParameters(commandSyntax))]));
    }
    if (querySyntax) {
        // A query with no known response still gets a Response, with an empty ResponseType. Read
        // back, that is an entry without a type.
        const responses = element('Responses', {}, [buildResponse(querySyntax.response ?? { type: [] })]);
        content.push(element('QuerySyntaxes', {}, [element('QuerySyntax', {}, [...buildParameters(querySyntax), responses])]));
    }
    return content;
}

/**
 * No parameters means no Parameters element, rather than an empty one.
 */
const buildParameters = ({ parameters }: SyntaxEntry): string[] => (parameters.length ? [element('Parameters', {}, parameters.map(buildParameter))] : []);

function buildParameter(parameter: CommandParameter): string {
    const { name, isOptional, description = '' } = parameter;
    // The flag is always written, as "true" or "false", both of which the reader's `readFlag` can
    // parse.
    const attributes = { name, optional: String(Boolean(isOptional)), semanticType: getSdlSemanticTypeForParameter(parameter), description };
    return element('Parameter', attributes, [element('ParameterType', {}, parameter.type.map(getSdlParameterType))]);
}

function buildResponse(response: CommandResponse): string {
    const attributes = { name: 'result', semanticType: getSdlSemanticTypeForResponse(response), description: response.description ?? '' };
    return element('Response', attributes, [element('ResponseType', {}, response.type.map(getSdlResponseType))]);
}
