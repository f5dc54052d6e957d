import { readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** A style sheet that brings its fonts along: the page that is printed reaches no files, and in another font its texts take other room. */
export async function readPrintedStyleSheet(file: string): Promise<string> {
    const text = await readFile(file, 'utf8');
    const names = new Set(Array.from(text.matchAll(FONT), ([, name]) => name!));
    const fonts = new Map(await Promise.all(Array.from(names, async name => [name, await readFile(join(dirname(file), name), 'base64')] as const)));
    return text.replace(FONT, (_, name: string) => `url("data:font/woff2;base64,${fonts.get(name)}")`);
}

const FONT = /url\("?\.\/([\w.-]+\.woff2)"?\)/g;
