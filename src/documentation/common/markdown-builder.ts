import type { ComponentInfo } from './component-info.ts';
import type { Documented } from './documented-class.ts';
import type { HelpEntries, HelpEntry } from './help-file.ts';

/** Writes Markdown line by line. */
export class MarkdownBuilder {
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
        const end = [this.lineEnding, '\n'].find(end => text.endsWith(end)) ?? '';
        this.#lines.push(...text.slice(0, text.length - end.length).split(this.lineEnding));
    }

    get markdown(): string {
        return this.#lines.join(this.lineEnding);
    }
}

const markOf = (entry: HelpEntry | undefined) => (entry?.draft ? ' [DRAFT]' : entry?.empty ? ' [EMPTY]' : '');

/** The help file of a component with all its headings, and the texts that it has. */
export function writeHelpFile({ markdown: file, properties, inputs, outputs }: ComponentInfo): string {
    const builder = new MarkdownBuilder(file.lineEndings);
    const addSection = (title: string, isEmpty: boolean, items: readonly Documented<unknown>[], entries: HelpEntries) => {
        builder.addHeading(1, title + (isEmpty ? ' [EMPTY]' : ''));
        builder.addEmptyLine();
        for (const { name } of items) {
            const entry = entries.get(name);
            builder.addHeading(2, name + markOf(entry));
            builder.addEmptyLine();
            if (entry) builder.addRaw(entry.raw);
        }
    };
    builder.addHeading(1, `DESCRIPTION${file.description?.draft ? ' [DRAFT]' : ''}`);
    builder.addEmptyLine();
    if (file.description) builder.addRaw(file.description.raw);
    addSection('PROPERTIES', file.propertiesEmpty, properties, file.properties);
    addSection('INPUTS', file.inputsEmpty, inputs, file.inputs);
    addSection('OUTPUTS', file.outputsEmpty, outputs, file.outputs);
    builder.addHeading(1, `EXAMPLES${markOf(file.examples)}`);
    builder.addEmptyLine();
    if (file.examples && !file.examples.empty) {
        builder.addRaw(file.examples.raw);
        builder.addEmptyLine();
    }
    return builder.markdown;
}
