import { CONTENT, DPI, Flag, percent } from '../constants/codes.ts';
import type { ImageSource } from '../draw/image.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import { scrollTo } from '../objects/scroll-to.ts';
import { Button } from './button.ts';
import { Image } from './image.ts';
import { Label, LongMode } from './label.ts';

/** A picture or symbol in the middle of a new button. */
function addIcon(button: Button, icon: ImageSource | string | undefined): void {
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
        if (!text) return button;
        const label = new Label(this.engine, button);
        label.text = text;
        label.setLongMode(LongMode.scrollCircular);
        label.setStyle('flex_grow', 1);
        return button;
    }
}

/** Pages side by side and one above the other, of which one fills the view. */
export class TileView extends LvObject {
    private readonly directions = new Map<LvObject, number>();
    /** The tile that fills the view, once there was a choice. */
    shown: LvObject | undefined;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'tileview');
        this.flags |= Flag.scrollOne;
        this.scrollSnapX = this.scrollSnapY = 3;
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return percent(100);
    }

    addTile(column: number, row: number, direction: number): LvObject {
        const tile = new LvObject(this.engine, this, 'tileview.tile');
        tile.setPosition(percent(column * 100), percent(row * 100));
        tile.setSize(percent(100), percent(100));
        this.directions.set(tile, direction);
        if (column === 0 && row === 0) this.scrollDirection = direction;
        return tile;
    }

    /** From each tile one can go on only where its directions lead. */
    show(tile: LvObject, isAnimated: boolean): void {
        this.engine.updateLayout(this);
        this.scrollDirection = this.directions.get(tile) ?? this.scrollDirection;
        scrollTo(this, tile.area.x1 - this.area.x1 + this.scroll.x, tile.area.y1 - this.area.y1 + this.scroll.y, isAnimated);
    }

    tileAt(column: number, row: number): LvObject | undefined {
        return this.children.find(tile => tile.style('x') === percent(column * 100) && tile.style('y') === percent(row * 100));
    }
}
