import { flushSync } from 'react-dom';
import { RowHeights, type RowKey } from './row-heights.ts';

/**
 * What stays still when rows come and go:
 * - `position`: the scroll position, whichever rows stand there then (a table that is sorted anew);
 * - `row`: the row at the top of the view, unless the view is at the very top, which then shows what is new there;
 * - `end`: the row at the top of the view, always; and a view that stands at the end follows what is added there.
 */
export type RowAnchor = 'position' | 'row' | 'end';

export interface RowWindowOptions {
    count: number;
    /** Identity of a row; it must not change while the row exists. */
    keyAt: (index: number) => RowKey;
    /** The height of a row if all are equally high, otherwise a good guess. */
    rowHeight: number;
    anchor?: RowAnchor;
    /** More rows are still to be read at the end: with the anchor `end`, a view that stands there does not follow them. */
    hasMore?: boolean;
    /** Height of what lies over the first pixels of the view, such as a header that stays in place. */
    coveredTop?: () => number;
    /** A row that is brought into view keeps this distance from both ends, so that its neighbours can be seen too. */
    margin?: number;
}

/** Of lists, trees and tables: `--row` of the style sheets. */
export const ROW_HEIGHT = 24;

export type RowAlignment = 'nearest' | 'start' | 'center' | 'end';

interface View {
    /** Distance from the top of the first row to the top of the visible area. */
    top: number;
    height: number;
}

/** Rows beyond both ends of the view are drawn too, so that scrolling finds them ready. */
const SPARE_PIXELS = 480;
const LEAST_SPARE_PIXELS = 160;

/** So many rows can be drawn before it is known whether they can be seen. */
const FEW_ROWS = 40;

/**
 * Decides which of many rows are drawn, measures them once they are, and keeps the reader's place while rows are added
 * or change their height. It works in whichever enclosing element scrolls. Each drawn row is a child of the holder
 * with the attribute `data-row` (its index) and without outer margins.
 */
export class RowWindow {
    /** Drawn are the rows from `first` up to, not including, `end`; `before` and `after` stand for the others. */
    first = 0;
    end = 0;
    before = 0;
    after = 0;

    private readonly heights: RowHeights;
    private options: RowWindowOptions;
    private holder: HTMLElement | undefined;
    private scroller: HTMLElement | undefined;
    private place: { index: number; key: RowKey; distance: number } | undefined;
    /** The row that has the focus or is being dragged. */
    private held: { index: number; key: RowKey } | undefined;
    private goal: { index: number; alignment: RowAlignment } | undefined;
    private atEnd: boolean;
    private lastScroll = { top: 0, height: 0, viewHeight: 0 };
    private width = 0;
    private redrawing = false;

    constructor(
        options: RowWindowOptions,
        private readonly requestRedraw: () => void
    ) {
        this.options = options;
        this.heights = new RowHeights(options.rowHeight);
        this.atEnd = options.anchor === 'end';
        this.setOptions(options);
        const guess = Math.min(options.count, FEW_ROWS);
        this.draw(this.atEnd ? options.count - guess : 0, this.atEnd ? options.count : guess);
    }

    /** Called with every drawing. Only drawings that the owner began can bring other rows. */
    setOptions(options: RowWindowOptions): void {
        const { place } = this;
        const own = this.redrawing && options.count === this.options.count && (!place || options.keyAt(place.index) === place.key);
        this.redrawing = false;
        this.options = options;
        if (own) return;
        this.heights.setRows(options.count, options.keyAt);
        if (this.held) this.held = this.find(this.held);
        const before = place?.index ?? 0;
        this.followPlace();
        // The rows that are drawn stay drawn when others come or go above them.
        const shift = (this.place?.index ?? before) - before;
        if (shift) this.draw(this.first + shift, this.end + shift);
        const added = options.count - this.end;
        if (added < 0) this.draw(Math.max(0, this.first + added), options.count);
        // A few that follow at the end are drawn with the others: by a guess of their height, those would go and come back.
        else if (this.atEnd && added <= FEW_ROWS) this.draw(this.first, options.count);
    }

    /** Takes the element whose children the rows are. Returns the way to let it go. */
    attach(holder: HTMLElement): () => void {
        this.holder = holder;
        this.scroller = scrollingParent(holder);
        const onScroll = (event: Event) => {
            if (event.target instanceof Node && event.target.contains(holder)) this.onScroll();
        };
        const observer = new ResizeObserver(() => flushSync(() => this.settle()));
        observer.observe(holder);
        observer.observe(this.scroller);
        document.addEventListener('scroll', onScroll, { capture: true, passive: true });
        const letGo = this.followHeld(holder);
        return () => {
            letGo();
            observer.disconnect();
            document.removeEventListener('scroll', onScroll, { capture: true });
            this.holder = undefined;
        };
    }

    /**
     * A row that is drawn although it is far from the view. What is typed in it would be lost without it, and a drag
     * that began there would never end.
     */
    get outside(): { index: number; before: number; after: number } | undefined {
        const index = this.held?.index;
        if (index === undefined || (index >= this.first && index < this.end)) return undefined;
        const isAbove = index < this.first;
        const start = isAbove ? 0 : this.heights.offsetOf(this.end);
        const end = isAbove ? this.before : this.heights.total;
        return { index, before: this.heights.offsetOf(index) - start, after: end - this.heights.offsetOf(index + 1) };
    }

    /** Brings a row into view, `nearest` by the least movement. */
    scrollTo(index: number, alignment: RowAlignment = 'nearest'): void {
        if (index < 0 || index >= this.options.count) return;
        this.atEnd = false;
        this.goal = { index, alignment };
        this.redraw();
    }

    scrollToEnd(): void {
        this.goal = undefined;
        this.atEnd = true;
        this.redraw();
    }

    /** How many rows such as those in the view fit into it whole. */
    get page(): number {
        const view = this.look();
        if (!view) return 1;
        const [first, last] = [this.heights.indexAt(view.top + this.covered), this.heights.indexAt(view.top + view.height - 1)];
        const height = this.heights.offsetOf(last + 1) - this.heights.offsetOf(first);
        return Math.max(1, Math.floor(((view.height - this.covered) * (last + 1 - first)) / height));
    }

    /** Whether the view stands at the end and shows what is added there. */
    get isFollowing(): boolean {
        return this.atEnd;
    }

    /** The row at the top of the view or, for a view that follows what is added at the end, the last one. */
    get position(): number {
        return this.atEnd ? Math.max(0, this.options.count - 1) : (this.place?.index ?? 0);
    }

    /** Called after every drawing: takes note of real heights, then draws again or moves the view where needed. */
    settle(): void {
        this.measure();
        const view = this.look();
        if (!view) return;
        const top = this.wantedTop(view);
        if (this.drawFor(top, view.height)) {
            this.redraw();
            return;
        }
        if (Math.abs(top - view.top) >= 1) this.scroller!.scrollTop += top - view.top;
        this.goal = undefined;
        this.remember(this.look() ?? view);
        if (this.trim(top, view.height)) this.redraw();
    }

    private followHeld(holder: HTMLElement): () => void {
        let isDragging = false;
        const hold = (target: EventTarget | null) => {
            const row = (target as Element | null)?.closest?.<HTMLElement>('[data-row]');
            const index = row && holder.contains(row) ? Number(row.dataset.row) : undefined;
            this.held = index === undefined ? undefined : { index, key: this.options.keyAt(index) };
        };
        const events = {
            focusin: (event: Event) => isDragging || hold(event.target),
            focusout: (event: Event) => isDragging || hold((event as FocusEvent).relatedTarget),
            dragstart: (event: Event) => {
                isDragging = true;
                hold(event.target);
            },
            dragend: () => {
                isDragging = false;
                hold(document.activeElement);
            }
        };
        for (const [name, handler] of Object.entries(events)) holder.addEventListener(name, handler);
        return () => {
            for (const [name, handler] of Object.entries(events)) holder.removeEventListener(name, handler);
        };
    }

    private onScroll(): void {
        const view = this.look();
        if (!view || this.goal) return;
        this.remember(view);
        if (this.drawFor(view.top, view.height)) flushSync(() => this.redraw());
    }

    private redraw(): void {
        this.redrawing = true;
        this.requestRedraw();
    }

    private measure(): void {
        if (!this.holder || this.holder.clientWidth === 0) return;
        if (this.holder.clientWidth !== this.width) this.heights.clear();
        this.width = this.holder.clientWidth;
        for (const row of this.holder.children) {
            const index = row instanceof HTMLElement ? row.dataset.row : undefined;
            // The computed height keeps fractions, and a dialog that grows while it opens does not distort it.
            if (index !== undefined) this.heights.measure(Number(index), parseFloat(getComputedStyle(row).height));
        }
    }

    /** The part of the rows that can be seen; nothing while the view is hidden. */
    private look(): View | undefined {
        if (!this.holder || !this.scroller) return undefined;
        const box = this.scroller.getBoundingClientRect();
        const top = this.scroller === document.scrollingElement ? 0 : box.top + this.scroller.clientTop;
        const height = Math.min(this.scroller.clientHeight, window.innerHeight);
        return height === 0 || this.holder.clientWidth === 0 ? undefined : { top: top - this.holder.getBoundingClientRect().top, height };
    }

    private get covered(): number {
        return this.options.coveredTop?.() ?? 0;
    }

    private wantedTop(view: View): number {
        if (this.goal) return this.topFor(this.goal.index, this.goal.alignment, view);
        if (this.atEnd) return Math.max(Math.min(view.top, 0), this.heights.total - view.height + this.below());
        if (!this.place) return view.top;
        return this.heights.offsetOf(this.place.index) + this.place.distance;
    }

    private topFor(index: number, alignment: RowAlignment, view: View): number {
        const start = this.heights.offsetOf(index) - this.covered;
        const end = this.heights.offsetOf(index + 1) - view.height;
        if (alignment === 'start') return start;
        if (alignment === 'end') return end;
        if (alignment === 'center') return (start + end) / 2;
        const { margin = 0 } = this.options;
        return start - margin < view.top ? start - margin : Math.max(end + margin, view.top);
    }

    /** What the scrolling element holds below the rows. */
    private below(): number {
        const scroller = this.scroller!;
        const end = scroller.scrollHeight - scroller.scrollTop + scroller.getBoundingClientRect().top + scroller.clientTop;
        return Math.max(0, end - this.holder!.getBoundingClientRect().bottom);
    }

    private remember(view: View): void {
        const { scrollTop, scrollHeight, clientHeight } = this.scroller!;
        // The content may have grown since the view stood at its end, or the view shrunk; only the reader's own scrolling leaves it.
        const { top, height, viewHeight } = this.lastScroll;
        const stayed = this.atEnd && (scrollHeight !== height || clientHeight !== viewHeight) && scrollTop >= top;
        const { anchor, hasMore } = this.options;
        const standsThere = scrollHeight - scrollTop - clientHeight <= 2;
        this.atEnd = anchor === 'end' && !hasMore && (stayed || standsThere);
        // Until it has followed, further events are compared with where it stood.
        if (standsThere || !this.atEnd) this.lastScroll = { top: scrollTop, height: scrollHeight, viewHeight: clientHeight };
        const atStart = view.top <= 0 && anchor !== 'end';
        if (atStart || this.options.count === 0) {
            this.place = undefined;
            return;
        }
        // Browsers scroll by whole pixels: less than one of a row is not what the reader looks at.
        const index = this.heights.indexAt(view.top + 1);
        this.place = { index, key: this.options.keyAt(index), distance: view.top - this.heights.offsetOf(index) };
    }

    /** Finds the row at the top of the view again, near to where it was. */
    private followPlace(): void {
        const { place } = this;
        const { anchor } = this.options;
        if (!place) return;
        const found = anchor === 'position' ? undefined : this.find(place);
        // Without the row the view stays where it is.
        this.place = found && { ...place, index: found.index };
    }

    /** Where a row is now, near to where it was. */
    private find({ index, key }: { index: number; key: RowKey }): { index: number; key: RowKey } | undefined {
        const { count, keyAt } = this.options;
        for (let step = 0; step < count + index; step++) {
            for (const at of [index + step, index - step]) if (at >= 0 && at < count && keyAt(at) === key) return { index: at, key };
        }
        return undefined;
    }

    /** Chooses the rows to draw for a view, and tells whether that differs from what is drawn. */
    private drawFor(top: number, height: number): boolean {
        const [first, end] = this.covers(top, height, LEAST_SPARE_PIXELS);
        const far = this.end - this.first > 3 * (end - first) + FEW_ROWS;
        if (first < this.first || end > this.end || far) return this.draw(...this.covers(top, height, SPARE_PIXELS));
        return this.draw(this.first, this.end);
    }

    /** Leaves out high rows far from a view at rest: laying out many times more than can be seen takes long. */
    private trim(top: number, height: number): boolean {
        const drawn = this.heights.offsetOf(this.end) - this.heights.offsetOf(this.first);
        return drawn > 3 * (height + 2 * SPARE_PIXELS) && this.draw(...this.covers(top, height, SPARE_PIXELS));
    }

    private covers(top: number, height: number, spare: number): [first: number, end: number] {
        return [this.heights.indexAt(top - spare), Math.min(this.options.count, this.heights.indexAt(top + height + spare) + 1)];
    }

    private draw(first: number, end: number): boolean {
        const next = {
            first: Math.max(0, first),
            end: Math.max(0, end),
            before: this.heights.offsetOf(Math.max(0, first)),
            after: this.heights.total - this.heights.offsetOf(Math.max(0, end))
        };
        const changed =
            next.first !== this.first ||
            next.end !== this.end ||
            Math.abs(next.before - this.before) >= 0.1 ||
            Math.abs(next.after - this.after) >= 0.1;
        if (changed) Object.assign(this, next);
        return changed;
    }
}

function scrollingParent(element: HTMLElement): HTMLElement {
    for (let parent = element.parentElement; parent; parent = parent.parentElement) {
        const { overflowY } = getComputedStyle(parent);
        if (overflowY === 'auto' || overflowY === 'scroll') return parent;
    }
    return document.scrollingElement as HTMLElement;
}
