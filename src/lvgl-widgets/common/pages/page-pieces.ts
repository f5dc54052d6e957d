import { createAtom, Reaction, untracked } from 'mobx';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import type { LVGLPageRuntime } from './lvgl-page-runtime.ts';

/** The objects of a page, or of a widget in it. They are made anew when something changes that was read for them, but not for what they hold. */
interface Piece {
    readonly widget: LVGLWidget | undefined;
    readonly around: Contents | undefined;
    readonly isPart: boolean;
    readonly reaction: Reaction;
    /** Memory that goes with it. */
    readonly pointers: number[];
    object: number;
    contents?: Contents;
    isOutdated: boolean;
}

/** The widgets in an object, each a piece of its own. */
interface Contents {
    readonly owner: Piece;
    readonly object: number;
    /** How many objects LVGL has put there itself. */
    readonly first: number;
    readonly getWidgets: () => readonly LVGLWidget[];
    readonly reaction: Reaction;
    pieces: Piece[];
}

/** Knows of which pieces an edited page consists, and makes only those anew that have changed. It follows the project while a reaction asks for that. */
export class PagePieces {
    private readonly changes = createAtom('pieces of an LVGL page', undefined, () => this.stop());
    private page: Piece | undefined;
    /** The one that is being made. */
    private current: Piece | undefined;
    private readonly outdated = new Set<Contents>();
    private isComplete = true;
    private hasChanged = false;
    /** How long objects may be made in one go, and until when that is. */
    private time = Infinity;
    private end: number | undefined;

    constructor(
        private readonly runtime: LVGLPageRuntime,
        private readonly createPage: () => number,
        private readonly onGone: (widget: LVGLWidget, object: number) => void
    ) {}

    /** Makes what isn't there yet, or isn't as the project has it now. Answers whether all is there: when its time is over, a reaction that calls it goes on later. */
    update(mustBeWhole: () => boolean, milliseconds: number): boolean {
        this.changes.reportObserved();
        // What changes faster than it can be made would never be there.
        this.time = this.isComplete || !this.hasChanged ? milliseconds : Infinity;
        this.end = undefined;
        this.hasChanged = false;
        untracked(() => {
            for (const contents of this.outdated) if (hasParts(contents)) this.markOutdated(contents.owner);
            const mayRenew = this.page && !this.page.isOutdated && !mustBeWhole();
            if (mayRenew) for (const contents of [...this.outdated]) if (this.outdated.has(contents) && !isInOutdated(contents)) this.renew(contents);
            // What has just come may ask for the whole page.
            if (!mayRenew || mustBeWhole()) this.makePage();
        });
        this.isComplete = this.outdated.size === 0;
        // A reaction that runs doesn't hear of changes yet.
        if (!this.isComplete) queueMicrotask(() => this.changes.reportChanged());
        return this.isComplete;
    }

    private get isTimeOver(): boolean {
        const now = performance.now();
        this.end ??= now + this.time;
        return now > this.end;
    }

    /** Makes the widgets in an object of the piece that is being made. */
    fill(object: number, getWidgets: () => readonly LVGLWidget[]): void {
        const owner = this.current!;
        // The first one that comes makes the piece anew.
        if (untracked(() => getWidgets().length) === 0) return void getWidgets().length;
        const reaction = new Reaction('widgets in an LVGL object', () => this.report(() => this.outdated.add(contents)));
        const contents: Contents = { owner, object, first: this.runtime.call('lv_obj_get_child_count', object), getWidgets, reaction, pieces: [] };
        owner.contents = contents;
        untracked(() => this.makeMissing(contents, this.readWidgets(contents)));
    }

    /** Lets widgets be made anew. */
    outdate(widgets: ReadonlySet<LVGLWidget>): void {
        for (const piece of this.page ? piecesIn(this.page) : []) if (piece.widget && widgets.has(piece.widget)) this.markOutdated(piece);
    }

    private markOutdated(piece: Piece): void {
        piece.isOutdated = true;
        if (piece.around) this.outdated.add(piece.around);
    }

    private report(mark: () => void): void {
        mark();
        this.hasChanged = true;
        this.changes.reportChanged();
    }

    private makePage(): void {
        const pointers = this.page ? this.forget(this.page) : [];
        this.page = this.make(undefined, undefined, this.createPage);
        this.runtime.freePointers(pointers);
    }

    private make(widget: LVGLWidget | undefined, around: Contents | undefined, create: () => number): Piece {
        const { runtime, current } = this;
        const { pointers } = runtime;
        let problem: { error: unknown } | undefined;
        const reaction = new Reaction('a piece of an LVGL page', () => this.report(() => this.markOutdated(piece)), error => (problem = { error }));
        const piece: Piece = { widget, around, isPart: widget?.isPart ?? false, reaction, pointers: [], object: 0, isOutdated: false };
        this.current = piece;
        runtime.pointers = piece.pointers;
        reaction.track(() => (piece.object = create()));
        this.current = current;
        runtime.pointers = pointers;
        if (problem) throw problem.error;
        return piece;
    }

    private readWidgets({ reaction, getWidgets }: Contents): readonly LVGLWidget[] {
        let widgets: readonly LVGLWidget[] = [];
        reaction.track(() => (widgets = [...getWidgets()]));
        return widgets;
    }

    private makeMissing(contents: Contents, widgets: readonly LVGLWidget[]): void {
        const known = new Map(contents.pieces.map(piece => [piece.widget, piece]));
        const mayWait = !widgets.some(({ isPart }) => isPart);
        contents.pieces = [];
        for (const widget of widgets) {
            const piece = known.get(widget);
            if (piece) contents.pieces.push(piece);
            else if (mayWait && this.isTimeOver) this.outdated.add(contents);
            else contents.pieces.push(this.make(widget, contents, () => widget.lvglCreate(this.runtime, contents.object)));
        }
    }

    private renew(contents: Contents): void {
        const { runtime } = this;
        const { object, first } = contents;
        this.outdated.delete(contents);
        const widgets = this.readWidgets(contents);
        const present = new Set(widgets);
        const isLeft = ({ widget, isOutdated }: Piece) => !isOutdated && present.has(widget!);
        // The last one is the quickest to go.
        for (const piece of contents.pieces.filter(piece => !isLeft(piece)).reverse()) this.remove(piece);
        contents.pieces = contents.pieces.filter(isLeft);
        this.makeMissing(contents, widgets);
        for (const [index, piece] of contents.pieces.entries())
            if (runtime.call('lv_obj_get_child', object, first + index) !== piece.object) runtime.call('lv_obj_move_to_index', piece.object, first + index);
    }

    private remove(piece: Piece): void {
        const pointers = this.forget(piece);
        this.runtime.call('lv_obj_delete', piece.object);
        this.runtime.freePointers(pointers);
    }

    /** Answers the memory that is free as soon as the object is gone. */
    private forget(forgotten: Piece): number[] {
        return piecesIn(forgotten).flatMap(piece => {
            this.unfollow(piece);
            if (piece.widget) this.onGone(piece.widget, piece.object);
            return piece.pointers;
        });
    }

    private unfollow({ reaction, contents }: Piece): void {
        reaction.dispose();
        if (!contents) return;
        contents.reaction.dispose();
        this.outdated.delete(contents);
    }

    private stop(): void {
        if (!this.page) return;
        for (const piece of piecesIn(this.page)) this.unfollow(piece);
        this.page.isOutdated = true;
    }
}

const piecesIn = (piece: Piece): Piece[] => [piece, ...(piece.contents?.pieces.flatMap(piecesIn) ?? [])];

/** Such objects are made anew with the one that they are in. */
const hasParts = ({ pieces, getWidgets }: Contents) => pieces.some(({ isPart }) => isPart) || getWidgets().some(({ isPart }) => isPart);

const isInOutdated = ({ owner }: Contents): boolean => owner.isOutdated || (owner.around !== undefined && isInOutdated(owner.around));
