/*
 * Turns the Markdown of help texts into the body markup of an ODT document. The marked library
 * splits a text into lexemes, and lexemesToODT and lexemeToODT call each other down that tree and
 * join the strings they get. A mode travels along and says where the output will stand, because a
 * list item is walked three times: for its paragraph, for the blocks below it and for its nested
 * lists. One Context goes through all calls and carries the list numbers, the depth of lists, the
 * stacking order and the pictures used.
 */
import { marked, type Token, type Tokens } from 'marked';
import type { ComponentInfo } from '../component-info.ts';
import type { HelpEntry } from '../help-file.ts';

export interface PictureSize {
    readonly width: number;
    readonly height: number;
}

/**
 * The keys must be the same signs as in the pattern of escapeXml, which takes it for granted that
 * each match has an entry.
 */
const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/**
 * All signs are replaced in one pass, so the ampersand of an entity just written is not escaped
 * again. Quotes are included because the result also goes into attributes.
 */
export const escapeXml = (text: string): string => text.replace(/[&<>"]/g, sign => ESCAPES[sign]!);

/**
 * In millimetres, unlike the sizes in Context.imageSizes.
 */
const WIDEST = 165;
/** 165 pixels are so many millimetres. */
const MM_OF_165_PIXELS = 43.66;

/** What the parts of one document share. */
export class Context {
    /**
     * Raised by getListID and not set back, so ids stay unique among all texts converted with the
     * same Context.
     */
    listCounter = 1;
    /**
     * 0 outside of lists. listToODT raises it on entry and lowers it before returning, so the
     * outermost list has level 1.
     */
    listLevel = 0;
    zIndex = 1;
    /** The file names of the pictures that the document shows. */
    readonly usedImages = new Set<string>();

    constructor(
        readonly componentInfo: ComponentInfo,
        /** In pixels, by file names. */
        readonly imageSizes: ReadonlyMap<string, PictureSize>
    ) {}

    /**
     * For a first list, "Button (LVGL)" gives "list_Button__LVGL_1": the space and both brackets
     * become underscores, then the counter follows.
     */
    getListID(): string {
        // An id is one word.
        return `list_${this.componentInfo.name.replace(/[^\p{L}\p{N}_.-]/gu, '_')}${this.listCounter++}`;
    }

    /** The frame of a picture, as large as it is on a screen, or as wide as the page. */
    generateImage(source: string): string {
        // Folders in the source don't count. Without a slash, lastIndexOf gives -1 and the slice
        // starts at 0, which keeps the whole name.
        const fileName = source.slice(source.lastIndexOf('/') + 1);
        const size = this.imageSizes.get(fileName);
        if (!size) throw new Error(`There is no picture "${fileName}"`);
        this.usedImages.add(fileName);
        // 330 pixels become round(43.66 * 330 / 165) = 87 mm. The height then follows from the
        // rounded and limited width: 87 * 200 / 330 gives 53 mm.
        const width = Math.min(WIDEST, Math.round((MM_OF_165_PIXELS * size.width) / 165));
        return makeFrame('fr2', `image_${fileName}`, fileName, { width, height: Math.round((width * size.height) / size.width) }, `text:anchor-type="paragraph" draw:z-index="${this.zIndex++}"`);
    }
}

/** A picture of the package, with its size in millimetres. */
export const makeFrame = (style: string, name: string, fileName: string, { width, height }: PictureSize, place: string): string =>
    `<draw:frame draw:style-name="${style}" draw:name="${escapeXml(name)}" ${place} svg:width="${width}mm" svg:height="${height}mm">` +
    `<draw:image xlink:href="Pictures/${escapeXml(fileName)}" xlink:type="simple" xlink:show="embed" xlink:actuate="onLoad"/></draw:frame>`;

/** What a help text is in a text document. */
export function markdownToODT(context: Context, entry: HelpEntry | undefined): string {
    return entry && !entry.empty ? lexemesToODT(context, marked.lexer(entry.raw), 'normal') : '';
}

/** Inside the paragraph of a list's item no block can stand; what is nested in the item follows it. */
type Mode = 'normal' | 'item' | 'nested';

const makeParagraph = (style: string, content: string) => `<text:p text:style-name="${style}">${content}</text:p>`;
const makeSpan = (style: string, content: string) => `<text:span text:style-name="${style}">${content}</text:span>`;

/**
 * In nested mode only the lists directly among the lexemes give output; the rest of the item has
 * been written by the two other walks.
 */
export function lexemesToODT(context: Context, lexemes: readonly Token[], mode: Mode): string {
    return lexemes.map(lexeme => (mode === 'nested' && lexeme.type !== 'list' ? '' : lexemeToODT(context, lexeme as Tokens.Generic, mode))).join('');
}

function lexemeToODT(context: Context, lexeme: Tokens.Generic, mode: Mode): string {
    const { type, text, tokens } = lexeme;
    // A function, so that children are converted only in the cases that use them. Converting has
    // effects: it counts lists and records pictures.
    const inline = () => (tokens?.length ? lexemesToODT(context, tokens, mode) : escapeXml(text as string));
    switch (type) {
        case 'paragraph':
            // The item's own paragraph is already open around this content, and paragraphs can't
            // be nested.
            return mode === 'item' ? inline() : makeParagraph('Standard', inline());
        case 'text':
            // Such a text reaches normal mode as a block of a list item, where no paragraph
            // surrounds it yet.
            return mode === 'normal' && isOnlyImage(lexeme) ? makeParagraph('Standard', inline()) : inline();
        case 'escape':
            return escapeXml(text as string);
        case 'codespan':
            return makeSpan('backtick', escapeXml(text as string));
        case 'code':
            return codeToODT(text as string);
        case 'em':
            return makeSpan('T1', inline());
        case 'strong':
            return makeSpan('strong', inline());
        case 'space':
        case 'br':
            return '';
        case 'image':
            return context.generateImage(lexeme.href as string);
        case 'link':
            return `${inline()} (${linkToODT(lexeme.href as string)})`;
        case 'list':
            // Left out here because listToODT walks the same tokens again in nested mode and
            // writes the list then.
            return mode === 'item' ? '' : listToODT(context, lexeme as Tokens.List);
        default:
            console.warn(`Unknown lexeme in ${context.componentInfo.name}`, lexeme);
            return '';
    }
}

/**
 * Each line becomes a paragraph of its own, since line breaks in XML text count as mere white
 * space. Every run of four spaces becomes a tab, so eight leading spaces give two tabs.
 */
const codeToODT = (code: string) =>
    code
        .split('\n')
        .map(line => makeParagraph('cmd_code', escapeXml(line).replaceAll('    ', '<text:tab/>')))
        .join('');

const linkToODT = (target: string) =>
    '<text:a xlink:type="simple" text:style-name="Internet_20_link" text:visited-style-name="Visited_20_Internet_20_Link" ' +
    `xlink:href="${escapeXml(target)}">link</text:a>`;

const isOnlyImage = ({ type, tokens }: Tokens.Generic) => (type === 'text' || type === 'paragraph') && tokens?.length === 1 && tokens[0]!.type === 'image';

/** What stands below an item's paragraph. */
const isBlock = (lexeme: Token) => lexeme.type === 'code' || isOnlyImage(lexeme as Tokens.Generic);

/** Nested lists are flattened into the outer one: each item after the item that holds it. */
function listToODT(context: Context, { items }: Tokens.List): string {
    context.listLevel++;
    const level = context.listLevel;
    // Only the outermost list is written as a list element, so only that one uses up a number.
    const id = level === 1 ? context.getListID() : '';
    // The first item is tested before the last, so a list with a single item gets the Start style.
    // Nested items get no Start or End, as they stand amid the outer list.
    const styleOf = (index: number) => {
        const place = level > 1 ? '' : index === 0 ? '_20_Start' : index === items.length - 1 ? '_20_End' : '';
        return `List_20_${level}${place}`;
    };
    const content = items
        .map(({ tokens }, index) => {
            // Code and lone pictures are filtered out for the next step; nested lists stay in, but
            // give nothing in item mode.
            const paragraph = makeParagraph(styleOf(index), lexemesToODT(context, tokens.filter(token => !isBlock(token)), 'item'));
            const blocks = lexemesToODT(context, tokens.filter(isBlock), 'normal');
            // Nested items follow the closing tag of their parent: if b holds c and d, the items
            // b, c and d become siblings, told apart by the level in their style names.
            return `<text:list-item>${paragraph}${blocks}</text:list-item>${lexemesToODT(context, tokens, 'nested')}`;
        })
        .join('');
    context.listLevel--;
    // A nested list returns bare items, which the outermost call encloses together with its own.
    return level === 1 ? `<text:list xml:id="${id}" text:style-name="List_20_1">${content}</text:list>` : content;
}
