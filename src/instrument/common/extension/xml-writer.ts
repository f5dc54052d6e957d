import { quoteAttr } from '../scpi/sdl-types.ts';

type Attributes = Readonly<Record<string, string | undefined>>;

/** An element on lines of its own, with its content below it. Attributes without a value are left out. */
export function element(name: string, attributes: Attributes = {}, content: readonly string[] = []): string {
    const start = `<${[name, ...Object.entries(attributes).flatMap(([key, value]) => (value === undefined ? [] : `${key}="${quoteAttr(value)}"`))].join(' ')}`;
    if (content.length === 0) return `${start} />`;
    return `${start}>\n${content.join('\n').replace(/^/gm, '    ')}\n</${name}>`;
}

/** An element that holds a text. */
export const textElement = (name: string, text: string | undefined): string => `<${name}>${quoteAttr(text)}</${name}>`;
