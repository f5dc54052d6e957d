import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { readForeignFile } from '../../../base/node/files.ts';
import { attributeOf, elementsBelow, type HtmlElement, parentOf, parseHtml, textOf } from './html-tree.ts';

/** In bytes. */
const LONGEST_PAGE = 32 << 20;

/** A place with a name, and the element around it, whose text it stands for. */
export interface Anchor {
    name: string;
    around: HtmlElement | undefined;
    text: string;
}

export interface ManualPage {
    /** The name of the file. */
    file: string;
    anchors: Anchor[];
}

/** The pages of a manual in the order of their names. One that can't be read contributes nothing. */
export async function readManual(folder: string): Promise<ManualPage[]> {
    const files = (await readdir(folder)).filter(name => name.endsWith('html')).sort();
    const pages: ManualPage[] = [];
    for (const file of files) {
        const text = await readForeignFile(join(folder, file), LONGEST_PAGE).catch(() => new Uint8Array());
        pages.push({ file, anchors: findAnchors(new TextDecoder().decode(text)) });
    }
    return pages;
}

function findAnchors(html: string): Anchor[] {
    const anchors: Anchor[] = [];
    /** Some manuals have all their anchors in one element, the page. */
    const texts = new Map<HtmlElement | undefined, string>([[undefined, '']]);
    for (const element of elementsBelow(parseHtml(html))) {
        const name = element.tagName === 'a' ? attributeOf(element, 'name') : undefined;
        if (name === undefined) continue;
        const around = parentOf(element);
        if (!texts.has(around)) texts.set(around, textOf(around!));
        anchors.push({ name, around, text: texts.get(around)! });
    }
    return anchors;
}

/** An anchor without a name or a text leads nowhere. */
export const isPlace = ({ name, text }: Anchor): boolean => name !== '' && text.trim() !== '';

/** The header of a command, without its parameters. */
export const getCommandFromSyntax = (syntax: string): string => syntax.trim().split(/\s/, 1)[0]!;
