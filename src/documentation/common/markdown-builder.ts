/*
 * Writes help files back in the form that `parseHelpFile` reads, with a heading for each known
 * part even if it has no text yet. Both writers fill a `MarkdownBuilder` from top to bottom and
 * take the line ending from the parsed file, so that a rewritten file keeps its own. They walk the
 * parts of the component or base class, not the entries of the file, so entries under other names
 * are dropped.
 */
import { generateLVGLActionsMarkdown } from '../../lvgl-widgets/common/actions/actions-markdown.ts';
import type { ComponentInfo, ParentComponentInfo } from './component-info.ts';
import type { Documented } from './documented-class.ts';
import type { HelpEntries, HelpEntry } from './help-file.ts';

/** Writes Markdown line by line. */
export class MarkdownBuilder {
    /**
     * Lines are kept without their endings. `markdown` puts endings only between them, so a file
     * ends with a line ending only if the last line added is empty.
     */
    readonly #lines: string[] = [];

    constructor(readonly lineEnding: string) {}

    addLine(text: string): void {
        this.#lines.push(text);
    }

    addEmptyLine(): void {
        this.addLine('');
    }

    addHeading(level: number, text: string): void {
        this.addLine(`${'#'.repeat(level)} ${text}`);
    }

    /** A text of several lines, which may end with the end of a line. */
    addRaw(text: string): void {
        // One ending is cut off, because joining the lines adds it again. With "\n", the text
        // "One.\n\n" becomes the lines "One." and "", which keeps the blank line before the next
        // heading. The builder's own ending is tried first, so that "\r\n" is removed whole.
        const end = [this.lineEnding, '\n'].find(end => text.endsWith(end)) ?? '';
        this.#lines.push(...text.slice(0, text.length - end.length).split(this.lineEnding));
    }

    get markdown(): string {
        return this.#lines.join(this.lineEnding);
    }
}

/** A text that is made of what the application knows. */
export const getGeneratedText = ({ componentClass }: ComponentInfo, property: string): string | undefined =>
    componentClass.name === 'LVGLActionComponent' && property === 'Actions' ? generateLVGLActionsMarkdown() : undefined;

/**
 * A draft mark wins over an empty one, since a heading carries one mark at most.
 */
const markOf = (entry: HelpEntry | undefined) => (entry?.draft ? ' [DRAFT]' : entry?.empty ? ' [EMPTY]' : '');

/** The help file of a component with all its headings, and the texts that it has. */
export function writeHelpFile(component: ComponentInfo): string {
    const { markdown: file } = component;
    const builder = new MarkdownBuilder(file.lineEndings);
    const addSection = (title: string, isEmpty: boolean, items: readonly Documented<unknown>[], entries: HelpEntries) => {
        builder.addHeading(1, title + (isEmpty ? ' [EMPTY]' : ''));
        builder.addEmptyLine();
        for (const { name } of items) {
            // Generated text replaces what the file says, and its heading gets no mark, because
            // `entry` then stays undefined.
            const generated = title === 'PROPERTIES' ? getGeneratedText(component, name) : undefined;
            const entry = generated === undefined ? entries.get(name) : undefined;
            builder.addHeading(2, name + markOf(entry));
            builder.addEmptyLine();
            const text = generated ?? entry?.raw;
            // An entry marked [EMPTY] has an empty `raw`, which still adds one more blank line. A
            // part without an entry gets just its heading and one blank line.
            if (text !== undefined) builder.addRaw(text);
        }
    };
    builder.addHeading(1, `DESCRIPTION${file.description?.draft ? ' [DRAFT]' : ''}`);
    builder.addEmptyLine();
    if (file.description) builder.addRaw(file.description.raw);
    addSection('PROPERTIES', file.propertiesEmpty, component.properties, file.properties);
    addSection('INPUTS', file.inputsEmpty, component.inputs, file.inputs);
    addSection('OUTPUTS', file.outputsEmpty, component.outputs, file.outputs);
    builder.addHeading(1, `EXAMPLES${markOf(file.examples)}`);
    builder.addEmptyLine();
    if (file.examples && !file.examples.empty) {
        builder.addRaw(file.examples.raw);
        builder.addEmptyLine();
    }
    return builder.markdown;
}

/** The same for a base class, which has properties only. */
export function writeBaseHelpFile({ markdown: { lineEndings, properties: entries }, properties }: ParentComponentInfo): string {
    const builder = new MarkdownBuilder(lineEndings);
    builder.addHeading(1, 'PROPERTIES');
    builder.addEmptyLine();
    properties.forEach(({ name }, index) => {
        const entry = entries.get(name);
        builder.addHeading(2, name + markOf(entry));
        builder.addEmptyLine();
        // Unlike in `writeHelpFile`, an entry marked [EMPTY] adds no second blank line here.
        if (!entry || entry.empty) return;
        builder.addRaw(entry.raw);
        // `addRaw` has removed the ending of the last text, so this empty line gives the file its
        // final line ending. If the last property has no text, the empty line after its heading
        // does the same.
        if (index === properties.length - 1) builder.addEmptyLine();
    });
    return builder.markdown;
}
