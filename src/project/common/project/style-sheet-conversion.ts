import type { JsonObject } from '../model/class-info.ts';

interface CssRule {
    selectors: string[];
    /** One "name: value;" a line. */
    declarations: string;
}

/**
 * Moves the one style sheet of older dashboards into the project's styles, which have CSS of their own. What no style can take
 * ("@" rules, a text that doesn't parse) stays where it was, so that it isn't lost.
 */
export function convertStyleSheet(json: JsonObject): void {
    const general = json.settings?.general;
    if (!general || general.css === undefined) return;
    try {
        const { rules, others } = parseStyleSheet(general.css || '');
        if (rules.length) json.styles ??= [{ name: 'default', childStyles: [] }];
        for (const { selectors, declarations } of rules)
            for (const selector of selectors) addCss(json.styles, selector, declarations);
        general.css = others.join('\n') || undefined;
    } catch (error) {
        console.error('The style sheet of the project could not be converted.', error);
    }
}

function addCss(styles: JsonObject[], selector: string, declarations: string): void {
    const [first, ...inner] = selector.split(/\s+/);
    const name = first.replace(/^\./, '');
    const css = inner.length ? `${inner.join(' ')} { ${declarations} }` : declarations;
    const style = findStyle(styles, name);
    if (style) style.css = style.css ? `${style.css}\n${css}` : css;
    else styles.push({ name, css, childStyles: [] });
}

function findStyle(styles: JsonObject[], name: string): JsonObject | undefined {
    for (const style of styles) {
        const found = style.name === name ? style : findStyle(style.childStyles ?? [], name);
        if (found) return found;
    }
    return undefined;
}

/** The plain rules of a style sheet, and the texts of those that begin with "@". */
function parseStyleSheet(css: string): { rules: CssRule[]; others: string[] } {
    const rules: CssRule[] = [];
    const others: string[] = [];
    let rest = css;
    while ((rest = skipBlank(rest))) {
        const end = findEnd(rest, rest.startsWith('@') ? '{;' : '{');
        const heading = rest.slice(0, end).trim();
        const hasBlock = rest[end] === '{';
        const blockEnd = hasBlock ? findEnd(rest, '}', end + 1) : end;
        if (heading.startsWith('@')) others.push(rest.slice(0, blockEnd + 1));
        else
            rules.push({
                selectors: split(heading, ','),
                declarations: split(rest.slice(end + 1, blockEnd), ';').map(formatDeclaration).join('')
            });
        rest = rest.slice(blockEnd + 1);
    }
    return { rules, others };
}

function formatDeclaration(text: string): string {
    const colon = text.indexOf(':');
    if (colon < 0) throw new Error(`"${text}" has no value`);
    return `${text.slice(0, colon).trim()}: ${text.slice(colon + 1).trim()};\n`;
}

const skipBlank = (css: string) => css.replace(/^(?:\s|\/\*[^]*?\*\/)+/, '');

function split(css: string, separator: string): string[] {
    const parts: string[] = [];
    let rest = skipBlank(css);
    while (rest) {
        const end = findEnd(rest, separator, 0, true);
        const part = rest.slice(0, end).replace(/\/\*[^]*?\*\//g, '').trim();
        if (part) parts.push(part);
        rest = skipBlank(rest.slice(end + 1));
    }
    return parts;
}

/** The place of the first of the characters that stands outside texts, comments, brackets and inner blocks. */
function findEnd(css: string, characters: string, start = 0, mayBeMissing = false): number {
    const tokens = /\/\*[^]*?\*\/|"(?:\\[^]|[^"\\])*"|'(?:\\[^]|[^'\\])*'|[^]/g;
    tokens.lastIndex = start;
    let depth = 0;
    for (let token = tokens.exec(css); token; token = tokens.exec(css)) {
        const [text] = token;
        if (depth === 0 && characters.includes(text)) return token.index;
        if ('({['.includes(text)) depth++;
        else if (')}]'.includes(text)) depth--;
    }
    if (mayBeMissing) return css.length;
    throw new Error(`"${characters[0]}" is missing`);
}
