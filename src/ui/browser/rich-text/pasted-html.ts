import { parseColorString } from '../../../base/common/colors.ts';
import { safeLink, safePicture } from './note.ts';

const BLOCKS = 'address, article, blockquote, div, dl, dt, dd, h1, h2, h3, h4, h5, h6, li, ol, p, pre, section, ul';

/** Makes of what another program has copied something that a note can hold and show. */
export function preparePastedHtml({ body }: Document): void {
    for (const picture of body.querySelectorAll('img')) replaceForeignPicture(picture);
    for (const cell of body.querySelectorAll<HTMLTableCellElement>('td, th')) makeCellOneLine(cell);
    const colored = body.querySelectorAll<HTMLElement>('[style]');
    for (const { style } of colored) if (isPaper(style.backgroundColor)) style.backgroundColor = '';
    for (const element of colored) if (isGrey(element.style.color) && !hasBackground(element)) element.style.color = '';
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

/** Black and white are the colours of the page that it comes from. On a note, or in another theme, they can't be read. */
function isGrey(color: string): boolean {
    const parsed = parseColorString(color);
    return !parsed || Math.max(parsed.r, parsed.g, parsed.b) - Math.min(parsed.r, parsed.g, parsed.b) < 24;
}

function isPaper(color: string): boolean {
    const parsed = parseColorString(color);
    return !parsed || parsed.a === 0 || Math.min(parsed.r, parsed.g, parsed.b) > 240;
}

const hasBackground = (element: HTMLElement | null): boolean =>
    element !== null && (element.style.backgroundColor !== '' || hasBackground(element.parentElement));
