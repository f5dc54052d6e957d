import { parseXmlString, type XmlElement } from '../../../base/common/xml.ts';

/* Texts on their way to translators and back: XLIFF 1.2 and 2.0. */

export interface Translations {
    sourceLanguage: string;
    targetLanguage: string;
    units: { id: string; source: string; target: string }[];
}

export type XliffVersion = '1.2' | '2.0';

/** The one file that a document has here. */
const GROUP = 'default';

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', '\r': '&#13;', '\n': '&#10;', '\t': '&#9;' };

/** Line ends in attributes would be read back as blanks. */
const attribute = (text: string) => `"${text.replace(/[&<>"\r\n\t]/g, character => ESCAPES[character]!)}"`;
const content = (text: string) => text.replace(/[&<>\r]/g, character => ESCAPES[character]!);

const FORBIDDEN = /[\0-\x08\v\f\x0e-\x1f\ufffe\uffff\ud800-\udfff]/u;

/** Fails for texts with characters that no XML document can hold. */
export function writeXliff({ sourceLanguage, targetLanguage, units }: Translations, version: XliffVersion): string {
    for (const { id, source, target } of units)
        if (FORBIDDEN.test(id + source + target)) throw new Error(`The text "${id}" has a control character, which XLIFF files can't hold`);
    const [source, target] = [attribute(sourceLanguage), attribute(targetLanguage)];
    const lines =
        version === '1.2'
            ? [
                  '<xliff version="1.2" xmlns="urn:oasis:names:tc:xliff:document:1.2">',
                  `  <file original="${GROUP}" datatype="plaintext" source-language=${source} target-language=${target}>`,
                  '    <body>',
                  ...units.map(unit => `      <trans-unit id=${attribute(unit.id)} xml:space="preserve">${texts(unit)}</trans-unit>`),
                  '    </body>',
                  '  </file>'
              ]
            : [
                  `<xliff version="2.0" srcLang=${source} trgLang=${target} xmlns="urn:oasis:names:tc:xliff:document:2.0">`,
                  `  <file id="${GROUP}">`,
                  ...units.map(unit => `    <unit id=${attribute(unit.id)} xml:space="preserve"><segment>${texts(unit)}</segment></unit>`),
                  '  </file>'
              ];
    return ['<?xml version="1.0" encoding="UTF-8"?>', ...lines, '</xliff>', ''].join('\n');
}

const texts = (unit: { source: string; target: string }) => `<source>${content(unit.source)}</source><target>${content(unit.target)}</target>`;

/** Reads either version. The names of elements may stand behind a prefix. */
export function readXliff(text: string): Translations {
    const root = parseXmlString(text);
    const [, prefix] = /^((?:[^:]+:)?)xliff$/.exec(root?.name ?? '') ?? [];
    if (!root || prefix === undefined) throw new Error('This is no XLIFF file');
    const isNew = root.attribute('version')?.startsWith('2') ?? false;
    const file = root.childrenNamed(`${prefix}file`).find(file => file.attribute(isNew ? 'id' : 'original') === GROUP);
    if (!file) throw new Error(`The XLIFF file has no part named "${GROUP}"`);
    const [languages, names] = isNew ? [root, ['srcLang', 'trgLang']] : [file, ['source-language', 'target-language']];
    const toUnit = (unit: XmlElement) => ({ id: unit.attribute('id') ?? '', ...(isNew ? joinSegments(unit, prefix) : textsOf(unit, prefix)) });
    return {
        sourceLanguage: languages.attribute(names[0]!) ?? '',
        targetLanguage: languages.attribute(names[1]!) ?? '',
        units: file.descendants(prefix + (isNew ? 'unit' : 'trans-unit'), { outermost: true }).map(toUnit)
    };
}

/** Translators' programs mark parts of a text: what they hold belongs to it. */
const textsOf = (element: XmlElement, prefix: string) => ({
    source: element.child(`${prefix}source`)?.wholeText ?? '',
    target: element.child(`${prefix}target`)?.wholeText ?? ''
});

/** They also cut it into segments, with what needs no translation between them. A text with an untranslated segment has no translation yet. */
function joinSegments(unit: XmlElement, prefix: string) {
    const parts = unit.children.flatMap(part => {
        const { source, target } = textsOf(part, prefix);
        const isPlain = part.name === `${prefix}ignorable` || source.trim() === '';
        return isPlain || part.name === `${prefix}segment` ? { source, target: target || (isPlain ? source : '') } : [];
    });
    const isTranslated = parts.every(({ source, target }) => target || !source);
    return { source: parts.map(({ source }) => source).join(''), target: isTranslated ? parts.map(({ target }) => target).join('') : '' };
}
