/** An element of an XML document. */
export class XmlElement {
    readonly name: string;
    readonly attributes: ReadonlyMap<string, string>;
    readonly children: XmlElement[] = [];
    /** What the element holds, in its order. */
    readonly content: (string | XmlElement)[] = [];
    /** The text that stands directly in the element. */
    text = '';

    constructor(name: string, attributes: ReadonlyMap<string, string>) {
        this.name = name;
        this.attributes = attributes;
    }

    /** The text of the element and of all within it. */
    get wholeText(): string {
        const parts: string[] = [];
        const rest = this.content.toReversed();
        for (let part = rest.pop(); part !== undefined; part = rest.pop()) {
            if (typeof part === 'string') parts.push(part);
            else for (const inner of part.content.toReversed()) rest.push(inner);
        }
        return parts.join('');
    }

    attribute(name: string): string | undefined {
        return this.attributes.get(name);
    }

    /** The first element at a path of child names. */
    child(...path: string[]): XmlElement | undefined {
        return path.reduce<XmlElement | undefined>((element, name) => element?.children.find(child => child.name === name), this);
    }

    childrenNamed(name: string): XmlElement[] {
        return this.children.filter(child => child.name === name);
    }

    addText(text: string): void {
        this.text += text;
        this.content.push(text);
    }

    addChild(child: XmlElement): void {
        this.children.push(child);
        this.content.push(child);
    }

    /** Every element of the name below this one, at any depth, in document order. The outermost ones alone hold no text twice. */
    descendants(name: string, { outermost = false } = {}): XmlElement[] {
        const found: XmlElement[] = [];
        const rest = this.children.toReversed();
        for (let element = rest.pop(); element; element = rest.pop()) {
            const isFound = element.name === name;
            if (isFound) found.push(element);
            if (!isFound || !outermost) for (const child of element.children.toReversed()) rest.push(child);
        }
        return found;
    }
}

const TOKEN = /<!--[^]*?-->|<\?[^]*?\?>|<!\[CDATA\[([^]*?)\]\]>|<!DOCTYPE[^[>]*(?:\[[^\]]*\]\s*)?>|<(\/?)([^\s/>!?<="']+)((?:\s+[^\s=>/]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))*)\s*(\/?)>|([^<]+)/gy;
const ATTRIBUTE = /([^\s=]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/g;

/** The root of an XML document; nothing when the text is none. Documents can refer to nothing outside themselves. */
export function parseXmlString(text: string): XmlElement | undefined {
    const document = new XmlElement('', new Map());
    const open = [document];
    const source = text.replace(/^\uFEFF/, '').replace(/\r\n?/g, '\n').trim();
    TOKEN.lastIndex = 0;
    while (TOKEN.lastIndex < source.length) {
        const match = TOKEN.exec(source);
        if (!match) return undefined;
        const [, cdata, isEnd, name, attributes, isEmpty, content] = match;
        const element = open.at(-1)!;
        if (content !== undefined) element.addText(unescape(content));
        else if (cdata !== undefined) element.addText(cdata);
        else if (isEnd) {
            if (element.name !== name || open.length === 1) return undefined;
            open.pop();
        } else if (name) {
            const child = new XmlElement(name, parseAttributes(attributes));
            element.addChild(child);
            if (!isEmpty) open.push(child);
        }
    }
    const isWhole = open.length === 1 && document.children.length === 1 && document.text.trim() === '';
    return isWhole ? document.children[0] : undefined;
}

function parseAttributes(text: string): Map<string, string> {
    return new Map([...text.matchAll(ATTRIBUTE)].map(([, name, double, single]) => [name, unescape(double ?? single)]));
}

const ENTITIES: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };

function unescape(text: string): string {
    return text.replace(/&(?:#(\d+)|#x([\da-f]+)|(amp|lt|gt|quot|apos));/gi, (whole, decimal, hexadecimal, name) => {
        if (name) return ENTITIES[name.toLowerCase()];
        const code = decimal ? Number(decimal) : Number.parseInt(hexadecimal, 16);
        return code <= 0x10ffff ? String.fromCodePoint(code) : whole;
    });
}
