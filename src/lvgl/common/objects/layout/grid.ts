import { BaseDirection, CONTENT, Flag, LONGEST } from '../../constants/codes.ts';
import { moveBy, resize } from '../geometry.ts';
import type { LvObject } from '../object.ts';

const Place = { start: 0, center: 1, end: 2, stretch: 3, evenly: 4, around: 5, between: 6 } as const;
/** Track lengths with a meaning of their own, as LVGL 9 writes them. */
export const GRID_CONTENT = LONGEST - 101;
const FIRST_SHARE = LONGEST - 100;
const isShare = (length: number) => length >= FIRST_SHARE && length < LONGEST;

interface Tracks {
    starts: number[];
    lengths: number[];
}

/** Places children in the cells that their styles name. Answers whether one moved. */
export function updateGrid(container: LvObject): boolean {
    const columns = findTracks(container, true);
    const rows = findTracks(container, false);
    if (columns.lengths.length === 0 || rows.lengths.length === 0) return false;
    const x = container.area.x1 + container.space('left') - container.scroll.x;
    const y = container.area.y1 + container.space('top') - container.scroll.y;
    let hasChanged = false;
    for (const item of container.children) {
        if (item.has(Flag.hidden | Flag.ignoreLayout | Flag.floating)) continue;
        if (placeItem(item, columns, rows, x, y)) hasChanged = true;
    }
    return hasChanged;
}

function findTracks(container: LvObject, isColumn: boolean): Tracks {
    const template = container.style(isColumn ? 'grid_column_dsc_array' : 'grid_row_dsc_array');
    if (!Array.isArray(template)) return { starts: [], lengths: [] };
    const gap = container.style(isColumn ? 'pad_column' : 'pad_row');
    const followsContent = container.style(isColumn ? 'width' : 'height') === CONTENT && !container.isSizedByLayout[isColumn ? 'width' : 'height'];
    const room = isColumn ? container.contentWidth : container.contentHeight;
    const lengths = template.map((length, index) => (length === GRID_CONTENT ? longestIn(container, index, isColumn) : isShare(length) ? 0 : length));

    const shares = template.map((length, index) => ({ index, parts: isShare(length) ? length - FIRST_SHARE : 0 })).filter(({ parts }) => parts > 0);
    const rest = followsContent ? 0 : Math.max(0, room - gap * (lengths.length - 1) - lengths.reduce((sum, length) => sum + length, 0));
    const shared = (container.engine.traits.isVersion8 ? shareOut8 : shareOut)(
        rest,
        shares.map(({ parts }) => parts)
    );
    shares.forEach(({ index }, i) => (lengths[index] = shared[i]!));
    return { lengths, starts: placeTracks(container, lengths, gap, followsContent, room, isColumn) };
}

/** Rounds share after share, so that the last one takes up what is left. */
function shareOut(room: number, shares: number[]): number[] {
    let parts = shares.reduce((sum, count) => sum + count, 0);
    return shares.map(count => {
        const share = Math.trunc((room * count + (parts >> 1)) / parts);
        room -= share;
        parts -= count;
        return share;
    });
}

/** Version 8 rounds all down and loses a pixel now and then. */
function shareOut8(room: number, shares: number[]): number[] {
    const parts = shares.reduce((sum, count) => sum + count, 0);
    return shares.map((count, index) => (index < shares.length - 1 ? Math.trunc((room * count) / parts) : room - Math.trunc((room * (parts - count)) / parts)));
}

/** The longest item that lies in this track alone. */
function longestIn(container: LvObject, index: number, isColumn: boolean): number {
    const items = container.children.filter(
        item =>
            !item.has(Flag.hidden | Flag.ignoreLayout | Flag.floating) &&
            item.style(isColumn ? 'grid_cell_column_pos' : 'grid_cell_row_pos') === index &&
            item.style(isColumn ? 'grid_cell_column_span' : 'grid_cell_row_span') <= 1
    );
    return Math.max(0, ...items.map(item => (isColumn ? item.width : item.height)));
}

function placeTracks(container: LvObject, lengths: number[], gap: number, followsContent: boolean, room: number, isColumn: boolean): number[] {
    const place = followsContent ? Place.start : container.style(isColumn ? 'grid_column_align' : 'grid_row_align');
    const rest = room - lengths.reduce((sum, length) => sum + length, 0);
    const count = lengths.length;
    const withGaps = rest - gap * (count - 1);
    let at = 0;
    if (place === Place.center) at = Math.trunc(withGaps / 2);
    else if (place === Place.end) at = withGaps;
    // LVGL stretches no tracks. Version 8 puts them at the start; later ones have no place for them, and nothing in them is seen.
    else if (place === Place.stretch && !container.engine.traits.isVersion8) at = withGaps - room - (isColumn ? container.width : container.height);
    else if (place === Place.between && count > 1) gap = Math.trunc(rest / (count - 1));
    else if (place === Place.around) {
        gap = Math.trunc(rest / count);
        at = Math.trunc(gap / 2);
    } else if (place === Place.evenly) at = gap = Math.trunc(rest / (count + 1));

    const isBackwards = isColumn && container.style('base_dir') === BaseDirection.rightToLeft;
    const starts = lengths.map(length => {
        const start = at;
        at += length + gap;
        return start;
    });
    return isBackwards ? starts.map((start, index) => room - start - lengths[index]!) : starts;
}

function placeItem(item: LvObject, columns: Tracks, rows: Tracks, x: number, y: number): boolean {
    const across = place(item, columns, 'column');
    const down = place(item, rows, 'row');
    item.isSizedByLayout.width = across.isStretched;
    item.isSizedByLayout.height = down.isStretched;
    let hasChanged = resize(item, across.length, down.length);
    const left = x + across.at + item.resolve('translate_x', item.width);
    const top = y + down.at + item.resolve('translate_y', item.height);
    if (left !== item.area.x1 || top !== item.area.y1) {
        moveBy(item, left - item.area.x1, top - item.area.y1);
        hasChanged = true;
    }
    return hasChanged;
}

function place(item: LvObject, { starts, lengths }: Tracks, direction: 'column' | 'row'): { at: number; length: number; isStretched: boolean } {
    const isColumn = direction === 'column';
    const first = Math.min(item.style(`grid_cell_${direction}_pos`), starts.length - 1);
    const last = Math.min(first + Math.max(1, item.style(`grid_cell_${direction}_span`)), starts.length) - 1;
    const start = Math.min(starts[first]!, starts[last]!);
    const room = Math.max(starts[first]! + lengths[first]!, starts[last]! + lengths[last]!) - start;
    const before = item.style(isColumn ? 'margin_left' : 'margin_top');
    const after = item.style(isColumn ? 'margin_right' : 'margin_bottom');
    const length = isColumn ? item.width : item.height;
    let align: number = item.style(isColumn ? 'grid_cell_x_align' : 'grid_cell_y_align');
    if (isColumn && item.parent!.style('base_dir') === BaseDirection.rightToLeft)
        align = align === Place.start ? Place.end : align === Place.end ? Place.start : align;
    if (align === Place.stretch) return { at: start + before, length: room - before - after, isStretched: true };
    if (align === Place.center) return { at: start + Math.trunc((room - length) / 2 + (before - after) / 2), length, isStretched: false };
    if (align === Place.end) return { at: start + room - length - after, length, isStretched: false };
    return { at: start + before, length, isStretched: false };
}
