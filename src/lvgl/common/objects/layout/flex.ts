/*
 * Splits the children of a container into tracks, which are rows or columns, and moves each child
 * to its place. The constructor reads flow, gaps and room once, so a FlexLayout serves a single
 * pass. place() has the tracks found first, then spreads them over the cross side and hands each
 * to placeTrack, which lets growing items take their length before any item of that track is
 * moved. distribute() turns free room into a start and a gap for both directions. The answer is
 * true when an item was resized, too, not only when one moved.
 */
import { BaseDirection, CONTENT, Flag } from '../../constants/codes.ts';
import { moveBy, resize } from '../geometry.ts';
import type { LvObject } from '../object.ts';
import { clampLength } from './clamp-length.ts';

/**
 * Bits that add up: 0 is a plain row, 5 a column that wraps, 13 the same with its children
 * reversed.
 */
const Flow = { column: 1, wrap: 4, reverse: 8 } as const;
/**
 * The order matters: distribute() takes everything from "evenly" on as a way to share room between
 * several things.
 */
const Place = { start: 0, end: 1, center: 2, evenly: 3, around: 4, between: 5 } as const;

/** Objects side by side, with what they need together. */
interface Track {
    items: LvObject[];
    /** All items that don't grow, with the gaps. */
    fixedLength: number;
    /**
     * The whole room as soon as one item grows, otherwise the same as fixedLength.
     */
    length: number;
    /**
     * That of the thickest item with its margins, measured before growing items are resized.
     */
    thickness: number;
    grows: boolean;
}

/** Places children in rows or columns; "main" is along them, "cross" over them. Answers whether one moved. */
export function updateFlex(container: LvObject): boolean {
    return new FlexLayout(container).place();
}

class FlexLayout {
    private readonly isRow: boolean;
    private readonly isReverse: boolean;
    private readonly wraps: boolean;
    private readonly isRightToLeft: boolean;
    private readonly itemGap: number;
    private readonly trackGap: number;
    private readonly room: number;

    constructor(private readonly container: LvObject) {
        const flow = container.style('flex_flow');
        this.isRow = (flow & Flow.column) === 0;
        this.isReverse = (flow & Flow.reverse) !== 0;
        this.isRightToLeft = container.style('base_dir') === BaseDirection.rightToLeft;
        this.itemGap = container.style(this.isRow ? 'pad_column' : 'pad_row');
        this.trackGap = container.style(this.isRow ? 'pad_row' : 'pad_column');
        this.room = this.isRow ? container.contentWidth : container.contentHeight;
        // Where the length follows from the children there is nothing to wrap at.
        this.wraps = (flow & Flow.wrap) !== 0 && container.style(this.isRow ? 'width' : 'height') !== CONTENT;
    }

    place(): boolean {
        const { container, isRow, isRightToLeft } = this;
        const tracks = this.findTracks();
        let x = container.area.x1 + container.space('left') - container.scroll.x;
        let y = container.area.y1 + container.space('top') - container.scroll.y;

        const cross = isRow ? 'height' : 'width';
        // A cross side that follows the content has no free room to share out, so the tracks begin
        // at the start. If an outer layout has set that side, its size is real and the style for
        // track places counts.
        const followsContent = container.style(cross) === CONTENT && !container.isSizedByLayout[cross];
        let trackPlace: number = followsContent ? Place.start : container.style('flex_track_place');
        // Where there is nothing between tracks, the only one begins at the start; items are centred then, and in version 8 tracks, too.
        if (trackPlace === Place.between && tracks.length === 1 && !container.engine.traits.isVersion8) trackPlace = Place.start;
        // Columns then run from the right, so start and end change sides. Rows stay stacked from
        // the top.
        if (isRightToLeft && !isRow) trackPlace = trackPlace === Place.start ? Place.end : trackPlace === Place.end ? Place.start : trackPlace;
        // Beginning at minus one gap leaves gaps only between tracks: 20 and 30 thick with a gap
        // of 5 make -5 + 25 + 35 = 55.
        const total = tracks.reduce((sum, track) => sum + track.thickness + this.trackGap, -this.trackGap);
        const { start, gap } = distribute(trackPlace, isRow ? container.contentHeight : container.contentWidth, total, tracks.length);

        // From the right, "across" is the right edge of the next track, and its thickness comes
        // off before placing. With tracks of 20 and 30, a gap of 5 and a start of 0 it begins at
        // 55; the tracks land at 35 and 0.
        let across = start + (isRightToLeft && !isRow ? total : 0);
        let hasMoved = false;
        for (const track of tracks) {
            if (isRightToLeft && !isRow) across -= track.thickness;
            if (this.placeTrack(track, x + (isRow ? 0 : across), y + (isRow ? across : 0))) hasMoved = true;
            across += isRightToLeft && !isRow ? -gap - this.trackGap : track.thickness + gap + this.trackGap;
        }
        return hasMoved;
    }

    private lengthOf(item: LvObject): number {
        return this.isRow
            ? item.width + item.style('margin_left') + item.style('margin_right')
            : item.height + item.style('margin_top') + item.style('margin_bottom');
    }

    private thicknessOf(item: LvObject): number {
        return this.isRow
            ? item.height + item.style('margin_top') + item.style('margin_bottom')
            : item.width + item.style('margin_left') + item.style('margin_right');
    }

    private findTracks(): Track[] {
        const tracks: Track[] = [];
        let track: Track | undefined;
        const children = this.isReverse ? [...this.container.children].reverse() : this.container.children;
        for (const item of children) {
            const isFirstOfNext = item.has(Flag.flexInNewTrack);
            if (item.has(Flag.hidden | Flag.ignoreLayout | Flag.floating)) {
                // An item that is left out still ends the track when it carries the flag, so the
                // next one that is placed opens a new track.
                if (isFirstOfNext) track = undefined;
                continue;
            }
            const grows = item.style('flex_grow') > 0;
            const length = grows ? 0 : this.lengthOf(item);
            // fixedLength already includes the gap before this item. With room 100, gap 10 and
            // items of 45, the second fits exactly, as 55 + 45 = 100, and the third wraps. An item
            // that grows counts as 0 and doesn't wrap by itself.
            const isFull = track && !grows && this.wraps && track.fixedLength + length > this.room;
            if (!track || isFull || isFirstOfNext) tracks.push((track = { items: [], fixedLength: 0, length: 0, thickness: 0, grows: false }));
            track.items.push(item);
            track.fixedLength += length + this.itemGap;
            track.thickness = Math.max(track.thickness, this.thicknessOf(item));
            if (grows) track.grows = true;
        }
        for (const each of tracks) {
            // Takes off the gap that was added after the last item.
            each.fixedLength -= this.itemGap;
            each.length = each.grows ? this.room : each.fixedLength;
        }
        return tracks;
    }

    /** Shares out what the fixed items leave, so that the last one takes up the rest. An item that reaches its limit leaves it to the others. */
    private growItems({ items, fixedLength }: Track): boolean {
        const side = this.isRow ? 'width' : 'height';
        const growing = new Set(items.filter(item => item.style('flex_grow') > 0));
        const roundsEach = this.container.engine.traits.growRoundsEach;
        let room = this.room - fixedLength;
        let hasResized = false;
        while (growing.size > 0) {
            let parts = [...growing].reduce((sum, item) => sum + item.style('flex_grow'), 0);
            let rest = room;
            const shares = [...growing].map(item => {
                const own = item.style('flex_grow');
                // Three equal items in a room of 100 get 33, 34 and 33 when each share is rounded,
                // and 33, 33 and 34 otherwise.
                const share = roundsEach ? Math.trunc((rest * own + (parts >> 1)) / parts) : Math.trunc(rest / parts) * own;
                const length = Math.max(0, clampLength(item, side, share, this.room));
                rest -= roundsEach ? share : length;
                parts -= own;
                return { item, share, length };
            });
            // If a limit changed any share, only those items are settled and the others share
            // anew. With room 100 and two equal items, one of them at most 30, the first round
            // settles 30 and the second gives the other 70. Each round settles at least one, so
            // the loop ends.
            const limited = shares.filter(({ share, length }) => share !== length);
            for (const { item, length } of limited.length > 0 ? limited : shares) {
                // Marked before resizing. When the item is a flex container itself, place() reads
                // this to know that its size is given and doesn't follow its content.
                item.isSizedByLayout[side] = true;
                if (resize(item, this.isRow ? length : item.width, this.isRow ? item.height : length)) hasResized = true;
                growing.delete(item);
                room -= length;
            }
        }
        return hasResized;
    }

    private placeTrack(track: Track, x: number, y: number): boolean {
        const { container, isRow, itemGap } = this;
        // An item that grew in an earlier pass may not grow now, and would otherwise still count
        // as sized by its parent.
        for (const item of track.items) if (item.style('flex_grow') === 0) item.isSizedByLayout.width = item.isSizedByLayout.height = false;
        let hasChanged = track.grows && this.growItems(track);
        // A track with growing items counts as full, so start and gap are 0 even where limits left
        // some room.
        const { start, gap } = distribute(container.style('flex_main_place'), this.room, track.length, track.items.length);
        const isBackwards = isRow && this.isRightToLeft;
        // From the right, "along" is the right edge of the next item. In a width of 200, items of
        // 50 and 30 with a gap of 10 land at 150 and 110.
        let along = isBackwards ? container.contentWidth - start : start;
        const crossPlace = container.style('flex_cross_place');
        for (const item of track.items) {
            // Read again, as growing may have changed the item. Centred, 10 in a track of 21 goes
            // to (22 - 10) / 2 = 6, the same as in a track of 22.
            const thickness = this.thicknessOf(item);
            // Rounded up, so that a centred item doesn't tremble when the track grows by a pixel.
            const across =
                crossPlace === Place.center
                    ? Math.trunc((((track.thickness + 1) & ~1) - thickness) / 2)
                    : crossPlace === Place.end
                      ? track.thickness - thickness
                      : 0;
            if (isBackwards) along -= this.lengthOf(item);
            // The translation isn't part of lengthOf, so it shifts this item alone and its
            // neighbours stay where they are.
            const left = x + (isRow ? along : across) + item.style('margin_left') + item.resolve('translate_x', item.width);
            const top = y + (isRow ? across : along) + item.style('margin_top') + item.resolve('translate_y', item.height);
            if (left !== item.area.x1 || top !== item.area.y1) {
                moveBy(item, left - item.area.x1, top - item.area.y1);
                hasChanged = true;
            }
            along += isBackwards ? -itemGap - gap : this.lengthOf(item) + itemGap + gap;
        }
        return hasChanged;
    }
}

/** Where the first of some things goes, and what is put between them beside their own gap. */
function distribute(place: number, room: number, length: number, count: number): { start: number; gap: number } {
    // Negative when the things need more than there is: 120 in a room of 100 begins at -10 when
    // centred and at -20 at the end.
    const rest = room - length;
    // A single thing has no neighbour to keep apart from, so it is centred. This also keeps count
    // - 1 from being zero below.
    if (count <= 1 && place >= Place.evenly) place = Place.center;
    if (place === Place.center) return { start: Math.trunc(rest / 2), gap: 0 };
    if (place === Place.end) return { start: rest, gap: 0 };
    // Pixels that can't be shared stay at the end: 100 among four things gives gaps of 33 and
    // leaves one over.
    if (place === Place.between) return { start: 0, gap: Math.trunc(rest / (count - 1)) };
    // Half a gap goes before the first: a rest of 100 with four things gives gaps of 25 and a
    // start of 12.
    if (place === Place.around) return { start: Math.trunc(Math.trunc(rest / count) / 2), gap: Math.trunc(rest / count) };
    if (place === Place.evenly) return { start: Math.trunc(rest / (count + 1)), gap: Math.trunc(rest / (count + 1)) };
    return { start: 0, gap: 0 };
}
