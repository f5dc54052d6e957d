/*
 * Builds three containers out of plain objects, labels, buttons and pictures: a window, a list and
 * a view of tiles. The window and the list only create and style children, which they hand back to
 * the caller. The tile view also keeps state: it remembers the directions of its tiles and, after
 * show or at the end of a scroll, allows just those of the tile in view.
 */
import { CONTENT, Direction, DPI, Flag, percent, ScrollSnap } from '../constants/codes.ts';
import type { ImageSource } from '../draw/image.ts';
import type { Point } from '../draw/line.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { LvObject } from '../objects/object.ts';
import { scrollEnd, scrollTo } from '../objects/scroll-to.ts';
import { Button } from './button.ts';
import { Image } from './image.ts';
import { Label, LongMode } from './label.ts';

/** A picture or symbol in the middle of a new button. */
function addIcon(button: Button, icon: ImageSource | string | undefined): void {
    // An empty string counts as no icon, and the button then stays without a child.
    if (!icon) return;
    const image = new Image(button.engine, button);
    image.src = icon;
    image.center();
}

/** A header over a content. */
export class Win extends LvObject {
    readonly header: LvObject;
    readonly content: LvObject;

    constructor(engine: Engine, parent: LvObject | undefined, headerHeight?: number) {
        super(engine, parent, 'win');
        this.header = new LvObject(engine, this, 'win.header');
        this.content = new LvObject(engine, this, 'win.content');
        // Without a given height the header keeps the one from its other styles; 0 is taken as a
        // height.
        if (headerHeight !== undefined) this.header.setStyle('height', headerHeight);
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return percent(100);
    }

    addTitle(text: string): Label {
        const title = new Label(this.engine, this.header, 'win.title');
        title.setLongMode(LongMode.dot);
        title.text = text;
        return title;
    }

    addButton(icon: ImageSource | string | undefined, width: number): Button {
        const button = new Button(this.engine, this.header, 'win.button');
        button.setStyle('width', width);
        addIcon(button, icon);
        return button;
    }
}

export class List extends LvObject {
    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'list');
    }

    override get defaultWidth() {
        return Math.trunc((DPI * 3) / 2);
    }
    override get defaultHeight() {
        return DPI * 2;
    }

    addText(text: string): Label {
        const label = new Label(this.engine, this, 'list.text');
        label.setStyles({ width: percent(100), height: CONTENT });
        label.setLongMode(LongMode.scrollCircular);
        label.text = text;
        return label;
    }

    addButton(icon: ImageSource | string | undefined, text: string): Button {
        const button = new Button(this.engine, this, 'list.button');
        button.setStyles({ width: percent(100), height: CONTENT });
        if (icon) new Image(this.engine, button).src = icon;
        // An empty text leaves a button with at most an icon, without an empty label beside it.
        if (!text) return button;
        const label = new Label(this.engine, button);
        label.text = text;
        label.setLongMode(LongMode.scrollCircular);
        // The label takes the width that the icon leaves over, and longer text scrolls within it.
        label.setStyle('flex_grow', 1);
        return button;
    }
}

/** Pages side by side and one above the other, of which one fills the view. */
export class TileView extends LvObject {
    private readonly directions = new Map<LvObject, number>();
    /** The tile that fills the view, once somebody has chosen one. */
    shown: LvObject | undefined;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'tileview');
        this.flags |= Flag.scrollOne;
        this.scrollSnapX = this.scrollSnapY = ScrollSnap.center;
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return percent(100);
    }

    addTile(column: number, row: number, direction: number): LvObject {
        const tile = new LvObject(this.engine, this, 'tileview.tile');
        // Tiles lie on a grid in percent of the view, so column 2 stands at 200% and follows when
        // the view changes its size.
        tile.setPosition(percent(column * 100), percent(row * 100));
        tile.setSize(percent(100), percent(100));
        this.directions.set(tile, direction);
        // An unscrolled view stands on the tile at 0, 0, so that tile's directions apply from the
        // start.
        if (column === 0 && row === 0) this.scrollDirection = direction;
        return tile;
    }

    /** From each tile one can go on only where its directions lead. */
    show(tile: LvObject, isAnimated: boolean): void {
        // The places come from laid-out areas, so a tile that was just added needs the layout
        // first.
        this.engine.updateLayout(this);
        this.shown = tile;
        this.scrollDirection = this.directions.get(tile) ?? this.scrollDirection;
        const { x, y } = this.placeOf(tile);
        scrollTo(this, x, y, isAnimated);
    }

    /** How far the content has to be scrolled for a tile. */
    private placeOf({ area }: LvObject): Point {
        // A tile's area moves with the scrolling, so the scroll is added back. In a view at x 10,
        // scrolled by 200, a tile at x 210 has the place 400, however far one scrolls.
        return { x: area.x1 - this.contentArea.x1 + this.scroll.x, y: area.y1 - this.contentArea.y1 + this.scroll.y };
    }

    /** Whoever has scrolled, the tile that has come, or will come, is the shown one. */
    override handle({ name }: LvEvent): void {
        if (name !== 'SCROLL_END') return;
        // Rounds where the scroll ends to a whole page: with a length of 200, 290 becomes 200 and
        // 310 becomes 400.
        const nearest = (axis: 'x' | 'y', length: number) => Math.trunc((scrollEnd(this, axis) + (length >> 1)) / length) * length;
        const [x, y] = [nearest('x', this.contentWidth), nearest('y', this.contentHeight)];
        const tile = this.children.find(each => {
            const place = this.placeOf(each);
            return place.x === x && place.y === y;
        });
        // Where no tile lies, one may scroll in all directions to get away again; shown then keeps
        // its value and no event is sent.
        this.scrollDirection = (tile && this.directions.get(tile)) ?? Direction.all;
        if (!tile) return;
        this.shown = tile;
        this.send('VALUE_CHANGED');
    }

    tileAt(column: number, row: number): LvObject | undefined {
        // Compares the styles that addTile has set and not the areas, so it needs no layout.
        return this.children.find(tile => tile.style('x') === percent(column * 100) && tile.style('y') === percent(row * 100));
    }
}
