import { parseColorString } from '../../../base/common/colors.ts';
import { isLight } from '../../../base/common/readable-colors.ts';
import { safeLink, safePicture } from './note.ts';

const BLOCKS = 'address, article, blockquote, div, dl, dt, dd, h1, h2, h3, h4, h5, h6, li, ol, p, pre, section, ul';

/** Of one cell: a page may say anything. */
const MAX_COLUMNS = 100;

/** Makes of what another program has copied something that a note can hold and show. */
export function preparePastedHtml({ body }: Document): void {
    for (const picture of body.querySelectorAll('img')) replaceForeignPicture(picture);
    for (const table of body.querySelectorAll('table')) divideWideCells(table);
    for (const cell of body.querySelectorAll<HTMLTableCellElement>('td, th')) makeCellOneLine(cell);
    removePageColors(body);
}

/** The page can't show it, and its server would learn who reads the note. */
function replaceForeignPicture(picture: HTMLImageElement): void {
    const address = picture.getAttribute('src');
    if (safePicture(address)) return;
    const link = safeLink(address);
    if (!link) return picture.replaceWith(picture.alt);
    const anchor = picture.ownerDocument.createElement('a');
    anchor.href = link;
    anchor.textContent = picture.alt || link;
    picture.replaceWith(anchor);
}

/** A note has no cells over several columns or rows. Empty ones in their place keep the others in their columns. */
function divideWideCells(table: HTMLTableElement): void {
    const emptyCell = () => table.ownerDocument.createElement('td');
    /** In how many further rows a cell from above stands, by column. */
    const occupied: number[] = [];
    for (const row of table.rows) {
        let column = 0;
        const passOccupied = (): boolean => {
            if (!occupied[column]) return false;
            occupied[column++]!--;
            return true;
        };
        for (const cell of [...row.cells]) {
            while (passOccupied()) cell.before(emptyCell());
            const end = column + Math.min(cell.colSpan, MAX_COLUMNS);
            cell.after(...Array.from({ length: end - column - 1 }, emptyCell));
            while (column < end) occupied[column++] = cell.rowSpan - 1;
        }
        while (passOccupied()) row.append(emptyCell());
    }
}

/** In a note each line of a table is a cell of its own, and there are no cells for headings. */
function makeCellOneLine(cell: HTMLTableCellElement): void {
    if (cell.querySelector('table')) return;
    for (const lineBreak of cell.querySelectorAll('br')) lineBreak.replaceWith(' ');
    for (const block of cell.querySelectorAll(BLOCKS)) block.replaceWith(...block.childNodes, ' ');
    cell.normalize();
    if (cell.tagName === 'TD') return;
    const plain = cell.ownerDocument.createElement('td');
    plain.append(...cell.childNodes);
    cell.replaceWith(plain);
}

/**
 * What most of the text stands on is the paper of the page, not a mark. Without it, what was written for it can't be read:
 * black and white, links, and on dark paper every colour.
 */
function removePageColors(body: HTMLElement): void {
    const colored = [...body.querySelectorAll<HTMLElement>('[style]')];
    const paper = findPaper(body);
    const isDark = paper !== '' && !isLight(paper);
    for (const { style } of colored) if (!isMark(style.backgroundColor) || style.backgroundColor === paper) style.backgroundColor = '';
    for (const element of colored) {
        if (backgroundOf(element)) continue;
        if (isDark || isGrey(element.style.color) || element.closest('a')) element.style.color = '';
    }
}

function findPaper(body: HTMLElement): string {
    const lengths = new Map<string, number>();
    const texts = body.ownerDocument.createTreeWalker(body, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
        const background = backgroundOf(texts.currentNode.parentElement);
        lengths.set(background, (lengths.get(background) ?? 0) + texts.currentNode.textContent!.trim().length);
    }
    return [...lengths].reduce((longest, next) => (next[1] > longest[1] ? next : longest), ['', 0])[0];
}

/** The colour behind the element's text; "" for none. */
function backgroundOf(element: HTMLElement | null): string {
    if (!element) return '';
    return isMark(element.style.backgroundColor) ? element.style.backgroundColor : backgroundOf(element.parentElement);
}

/** White is paper too, wherever it is; keywords such as "inherit" are no colours. */
function isMark(background: string): boolean {
    const parsed = parseColorString(background);
    return parsed !== null && parsed.a > 0 && Math.min(parsed.r, parsed.g, parsed.b) < 240;
}

function isGrey(color: string): boolean {
    const parsed = parseColorString(color);
    return !parsed || Math.max(parsed.r, parsed.g, parsed.b) - Math.min(parsed.r, parsed.g, parsed.b) < 40;
}
