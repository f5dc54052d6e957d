import type { DocumentedCommand, DocumentedSubsystem, KnownEnum, ScpiDocumentation } from '../../common/documentation/documentation.ts';
import { CommandParameters } from './command-parameters.ts';
import { childElements, findAround, findFirst, type HtmlElement, isCell, siblingsAfter, textOf } from './html-tree.ts';
import { getCommandFromSyntax, isPlace, type ManualPage, readManual } from './manual-pages.ts';

const SUBSYSTEM = '_scpi_subsys_';
const COMMAND = '_scpi_';

/** In letters, of commands and of titles. An anchor that stands in the page itself has all of it for a text. */
const LONGEST_NAME = 200;

/** Finds the commands of an instrument in its manual, whose pages have one of two layouts. */
export async function readScpiManual(folder: string, enums: readonly KnownEnum[]): Promise<ScpiDocumentation> {
    const parameters = new CommandParameters(enums);
    const subsystems = (await readManual(folder)).flatMap(page => {
        const hasMarks = page.anchors.some(({ name }) => name.startsWith(COMMAND));
        return hasMarks ? readMarkedPage(page, parameters) : readPlainPage(page, parameters);
    });
    const { newEnums, messages } = parameters;
    return { subsystems, newEnums, messages };
}

/** A page is a subsystem. Each of its commands has a heading and below it a table, which begins with the syntax. */
function readPlainPage({ file, anchors: [title, ...headings] }: ManualPage, parameters: CommandParameters): DocumentedSubsystem[] {
    if (!title || title.text.trim() === '') return [];
    const commands = new Map<string, DocumentedCommand>();
    for (const heading of headings.filter(isPlace)) {
        const table = isScpiCommand(heading.text) ? findTableBelow(heading.around!) : undefined;
        for (const syntax of table ? findSyntaxes(table) : []) {
            const name = getCommandFromSyntax(syntax);
            const found = parameters.read(syntax, table, file);
            const known = commands.get(name);
            if (!known) commands.set(name, { name, helpLink: `${file}#${heading.name}`, parameters: found });
            else if (found.length > known.parameters.length) known.parameters = found;
        }
    }
    return [{ name: title.text.slice(0, LONGEST_NAME), helpLink: file, commands: [...commands.values()] }];
}

/** Whether the last word of a heading can be a command, as in "2.4 *IDN?" but not in "Relays (option)". */
function isScpiCommand(heading: string): boolean {
    const word = heading.trimEnd().slice(-LONGEST_NAME).split(/\s/).at(-1)!;
    return word.length >= 4 && /[A-Z]{3}/.test(word) && !/[()]/.test(word);
}

function findTableBelow(heading: HtmlElement): HtmlElement | undefined {
    for (const sibling of siblingsAfter(heading)) if (sibling.tagName === 'table') return sibling;
    return undefined;
}

/** The command and its question stand in the first two paragraphs. */
function findSyntaxes(table: HtmlElement): string[] {
    const row = findFirst(table, 'tr');
    const [title, syntaxes] = row ? childElements(row).filter(isCell) : [];
    if (!title || !syntaxes || !textOf(title).includes('Syntax')) return [];
    return childElements(syntaxes)
        .filter(({ tagName }) => tagName === 'p')
        .slice(0, 2)
        .map(textOf)
        .filter(text => text.trim() !== '');
}

/** Anchors say by their names where subsystems begin and where syntaxes stand; the others are what help links lead to. */
function readMarkedPage({ file, anchors }: ManualPage, parameters: CommandParameters): DocumentedSubsystem[] {
    const subsystems: DocumentedSubsystem[] = [];
    let lastPlain: string | undefined;
    for (const { name, text, around } of anchors.filter(isPlace)) {
        const subsystem = subsystems.at(-1);
        if (name.startsWith(SUBSYSTEM)) subsystems.push({ name: text.slice(0, LONGEST_NAME), helpLink: file, commands: [] });
        else if (subsystem && name.startsWith(COMMAND))
            subsystem.commands.push({ name: getCommandFromSyntax(text), helpLink: `${file}#${lastPlain ?? name}`, parameters: parameters.read(text, findAround(around!, 'table'), file) });
        else lastPlain = name;
    }
    return subsystems;
}
