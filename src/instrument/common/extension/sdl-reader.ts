/*
 * Turns a parsed SDL document into records of commands and enumerations. `buildCommands` reads the
 * common commands first and then walks the subsystem tree, where a command's name grows from the
 * mnemonics on the way down. An entry yields up to two records, a command form and a query form,
 * which get their help pages once both are known. Enumerations are read apart: parameters and
 * responses refer to them by name, and nothing here checks that the name exists.
 */
import type { XmlElement } from '../../../base/common/xml.ts';
import type { CommandDefinition, CommandEnum, CommandParameter, CommandResponse, CommandTypeEntry, CommandValueType } from '../scpi/command-definition.ts';
import { getHelpAddress } from './help-links.ts';

/** The enumerations of an SDL document. */
export function buildEnums(root: XmlElement): CommandEnum[] {
    return root
        .descendants('GlobalDefinitions')
        .flatMap(definitions => definitions.descendants('Enum'))
        .map(element => ({
            name: element.attribute('name') ?? '',
            members: element.descendants('Member').map(member => ({
                name: member.attribute('mnemonic') ?? '',
                value: member.attribute('value') ?? ''
            }))
        }));
}

/** The commands and queries of an SDL document. Help links begin with the address of the help pages. */
export function buildCommands(root: XmlElement, docsUrl: string): CommandDefinition[] {
    // A document with another root gives an empty list, not an error.
    if (root.name !== 'ScpiDefinition') return [];
    const commands: CommandDefinition[] = [];
    for (const element of root.child('CommonCommands')?.childrenNamed('CommonCommand') ?? []) {
        const mnemonic = element.attribute('mnemonic');
        // The file holds the mnemonic without its asterisk: "IDN" becomes "*IDN".
        if (mnemonic) commands.push(...readCommand(`*${mnemonic}`, element, docsUrl));
    }
    for (const node of root.child('SubsystemCommands')?.childrenNamed('RootNode') ?? []) commands.push(...readNode('', node, docsUrl));
    return commands;
}

/** The commands of all nodes below come before the node's own. */
function readNode(prefix: string, node: XmlElement, docsUrl: string): CommandDefinition[] {
    const mnemonic = node.attribute('mnemonic');
    // Without a mnemonic no name can be built, so the node is dropped with everything below it.
    if (!mnemonic) return [];
    // Any other value, or none, means that the mnemonic takes no number.
    const suffix = { mandatory: '<n>', optional: '[<n>]' }[node.attribute('numericSuffix') ?? ''] ?? '';
    // The colon belongs to the node, so it falls inside the brackets of an optional one. Below
    // "SOURce<n>", an optional LEVel gives "SOURce<n>[:LEVel]"; at the root there is no prefix and
    // thus no colon.
    const text = (prefix && ':') + mnemonic + suffix;
    const name = prefix + (node.attribute('default') === 'true' ? `[${text}]` : text);
    return [
        ...node.childrenNamed('Node').flatMap(child => readNode(name, child, docsUrl)),
        ...node.childrenNamed('SubsystemCommand').flatMap(command => readCommand(name, command, docsUrl))
    ];
}

/** The command form and the query form, as far as there are both. */
function readCommand(name: string, element: XmlElement, docsUrl: string): CommandDefinition[] {
    const description = readText(element.child('Synopsis')?.text);
    const forms: CommandDefinition[] = [];
    const command = firstChild(element.child('CommandSyntaxes'), 'CommandSyntax');
    if (command) {
        // "1" gives true. "0" gives false, and so does an absent attribute, since parseInt then
        // returns NaN.
        const sendsBackDataBlock = Boolean(Number.parseInt(command.attribute('sendsBackDataBlock') ?? ''));
        forms.push({ name, description, parameters: readParameters(command), sendsBackDataBlock });
    }
    const query = firstChild(element.child('QuerySyntaxes'), 'QuerySyntax');
    if (query) {
        const response = readResponse(query);
        forms.push({ name: `${name}?`, description, parameters: readParameters(query), response, sendsBackDataBlock: false });
    }
    // Must come after both forms are in the list, as it writes the links into these same records.
    linkHelp(forms, element, docsUrl);
    return forms;
}

/**
 * Looks at the very first child alone: further syntaxes are ignored, and a first child of another
 * name counts as no syntax.
 */
const firstChild = (element: XmlElement | undefined, name: string) =>
    element?.children[0]?.name === name ? element.children[0] : undefined;

/** A form takes the help page named like itself, or else the first one. */
function linkHelp(forms: CommandDefinition[], element: XmlElement, docsUrl: string): void {
    // Links without a name are dropped here, which is what allows the `!` below.
    const links = (element.child('HelpLinks')?.childrenNamed('HelpLink') ?? []).filter(link => link.attribute('name'));
    for (const form of forms) {
        // Among several links of the same name the last one wins. A query "VOLT?" without a page
        // of its own shares the first link, and with no links at all `helpLink` stays absent.
        const link = links.findLast(link => compareName(form.name, link.attribute('name')!)) ?? links[0];
        if (link) form.helpLink = getHelpAddress(docsUrl, link.attribute('url') ?? '');
    }
}

/** Names are the same with or without a leading colon, or one behind a leading bracket. */
function compareName(name: string, other: string): boolean {
    // ":VOLT" becomes "VOLT", and "[:SOUR]:VOLT" becomes "[SOUR]:VOLT". Upper and lower case still
    // matter.
    const normalize = (text: string) => text.replace(/^\[:/, '[').replace(/^:/, '');
    return normalize(name) === normalize(other);
}

function readParameters(syntax: XmlElement): CommandParameter[] {
    // The groups are joined before they are numbered, so a parameter without a name is called by
    // its place among all of the syntax, counted from 0.
    return syntax
        .descendants('Parameters')
        .flatMap(parameters => parameters.descendants('Parameter'))
        .map((element, index) => ({
            name: element.attribute('name') ?? String(index),
            type: readParameterTypes(element),
            isOptional: readFlag(element.attribute('optional')),
            description: readText(element.attribute('description'))
        }));
}

/** Lines end in the way that attributes can hold. */
const readText = (text = ''): string => text.replaceAll('\r', '\n');

function readFlag(text = 'false'): boolean {
    try {
        // Accepts "true" and "false" as well as "1" and "0". Text that isn't JSON, such as "True"
        // or an empty attribute, throws and ends up as not optional, with a warning.
        return Boolean(JSON.parse(text));
    } catch {
        console.warn(`"${text}" doesn't tell whether a parameter is optional`);
        return false;
    }
}

/**
 * A parameter can accept several types, so the checks add to a list, which stays empty when no
 * known element is found.
 */
function readParameterTypes(parameter: XmlElement): CommandTypeEntry[] {
    const has = (name: string) => parameter.descendants(name).length > 0;
    // Whatever else is listed adds nothing to "any".
    if (has('Any')) return [{ type: 'any' }];
    const types: CommandTypeEntry[] = [];
    // The integer element is looked for first: a parameter that has both numeric elements becomes
    // "nr1" or "boolean", without "nr2".
    if (has('NonDecimalNumeric')) types.push({ type: isBoolean(parameter) ? 'boolean' : 'nr1' });
    else if (has('DecimalNumeric')) types.push({ type: 'nr2' });
    if (has('String')) types.push({ type: 'quoted-string' });
    if (has('DataBlock')) types.push({ type: 'data-block' });
    const enumeration = readEnumReference(parameter);
    if (enumeration) types.push({ type: 'discrete', enumeration });
    if (parameter.descendants('Expression').some(expression => expression.descendants('ChannelList').length > 0))
        types.push({ type: 'channel-list' });
    if (has('ArbitraryBlock')) types.push({ type: 'data-block' });
    return types;
}

/** Its element is that of integers. */
const isBoolean = (element: XmlElement): boolean => element.attribute('semanticType') === 'Boolean';

/**
 * Takes the first reference when there are several; undefined when there is none.
 */
const readEnumReference = (element: XmlElement) =>
    element.descendants('Character').flatMap(character => character.descendants('EnumRef'))[0]?.attribute('name');

/** In the order in which they are looked for. */
const RESPONSE_TYPES: [element: string, type: CommandValueType][] = [
    ['Any', 'any'],
    ['NR1Numeric', 'nr1'],
    ['NR2Numeric', 'nr2'],
    ['NR3Numeric', 'nr3'],
    ['String', 'quoted-string'],
    ['ArbitraryAscii', 'arbitrary-ascii'],
    ['ListOfQuotedString', 'list-of-quoted-string'],
    ['DataBlock', 'data-block'],
    ['DefiniteLengthArbitraryBlock', 'data-block'],
    ['NonStandardDataBlock', 'non-standard-data-block']
];

/**
 * Unlike a parameter, a response gets exactly one type entry, found across all Response elements
 * together, while the description comes from the first of them.
 */
function readResponse(syntax: XmlElement): CommandResponse {
    const responses = syntax.descendants('Responses').flatMap(element => element.descendants('Response'));
    const types = responses.flatMap(response => response.descendants('ResponseType'));
    const description = responses[0] && readText(responses[0].attribute('description'));
    // The order of the table decides, not that of the document: a response with both String and
    // NR1Numeric is "nr1".
    const found = RESPONSE_TYPES.find(([name]) => types.some(type => type.descendants(name).length > 0));
    // A type can be found only inside a response, so `responses[0]` exists here.
    if (found) return { type: [{ type: found[1] === 'nr1' && isBoolean(responses[0]!) ? 'boolean' : found[1] }], description };
    const enumeration = types.map(readEnumReference).find(name => name !== undefined);
    // An entry without a type stands for a response whose kind isn't known.
    return { type: [enumeration === undefined ? {} : { type: 'discrete', enumeration }], description };
}
