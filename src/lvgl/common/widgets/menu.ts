/*
 * Builds a menu that shows one page at a time under a header with title and back button.
 * Navigation neither creates nor destroys pages: it moves them between a hidden storage and the
 * visible main object, and a stack of visited pages remembers the way. Going forward and going
 * back both pass through show(), which moves the pages, refreshes the header and then sends
 * VALUE_CHANGED.
 */
import { CONTENT, DPI, Flag, percent } from '../constants/codes.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import { Button } from './button.ts';
import { Image } from './image.ts';
import { Label } from './label.ts';

const LEFT = '\uf053';

export class MenuPage extends LvObject {
    constructor(
        engine: Engine,
        parent: LvObject,
        readonly title: string
    ) {
        super(engine, parent, 'menu.page');
        this.flags |= Flag.eventBubble;
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return CONTENT;
    }
}

/** A row of a page, a group of rows, or the space between groups. */
export class MenuPart extends LvObject {
    constructor(engine: Engine, parent: LvObject | undefined, kind: 'menu.container' | 'menu.section' | 'menu.separator') {
        super(engine, parent, kind);
        if (kind !== 'menu.container') this.flags &= ~Flag.clickable;
    }

    override get defaultWidth() {
        return this.kind === 'menu.separator' ? CONTENT : percent(100);
    }
    override get defaultHeight() {
        return CONTENT;
    }
}

/** Pages of which one shows, under a header with its title and a way back. */
export class Menu extends LvObject {
    private readonly main: LvObject;
    private readonly header: LvObject;
    private readonly back: Button;
    private readonly title: Label;
    private readonly storage: LvObject;
    private page: MenuPage | undefined;
    private readonly visited: MenuPage[] = [];
    private hasRootBackButton = false;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'menu');
        this.storage = new LvObject(engine, this, 'menu.storage');
        this.storage.setFlag(Flag.hidden, true);
        this.main = new LvObject(engine, this, 'menu.main');
        this.main.setStyles({ height: percent(100), flex_grow: 1, layout: 1, flex_flow: 1 });
        this.header = new LvObject(engine, this.main, 'menu.mainHeader');
        this.back = new Button(engine, this.header, 'menu.headerBackButton');
        new Image(engine, this.back).src = LEFT;
        this.title = new Label(engine, this.header);
        engine.listen(this.back, ({ name }) => name === 'CLICKED' && this.goBack());
        // The way back joins the default group before it is hidden: so it can have the focus.
        engine.welcomeNewcomers();
        // Clicks on the back button climb through header and main to the menu. This matters for a
        // root back button: goBack() does nothing with fewer than two visited pages, but a
        // listener on the menu can still react.
        for (const each of [this.main, this.header, this.back]) each.flags |= Flag.eventBubble;
        this.update();
    }

    override get defaultWidth() {
        return Math.trunc((DPI * 3) / 2);
    }
    override get defaultHeight() {
        return DPI * 2;
    }

    addPage(title: string): MenuPage {
        return new MenuPage(this.engine, this.storage, title);
    }

    setRootBackButton(hasRootBackButton: boolean): void {
        this.hasRootBackButton = hasRootBackButton;
        this.update();
    }

    get shownPage(): LvObject | undefined {
        return this.page;
    }

    setPage(page: MenuPage | undefined): void {
        // Choosing the shown page again would push it twice, and one step back would then lead to
        // the same page.
        if (page === this.page) return;
        if (page) this.visited.push(page);
        this.show(page);
    }

    /** A click on an object leads to a page, and the focus goes on there. */
    addWay(from: LvObject, page: MenuPage): void {
        const { engine } = this;
        from.setFlag(Flag.clickable | Flag.scrollOnFocus, true);
        engine.listen(from, ({ name }) => {
            if (name !== 'CLICKED') return;
            // The page moves into main before the focus steps on, so the step is taken with the
            // new page in place. Without a default group only the page changes.
            this.setPage(page);
            engine.defaultGroup?.step(1);
        });
    }

    private goBack(): void {
        // The last entry is the page being left, so with a single entry there is nowhere to go.
        // From [A, B] the pop leaves [A], and A is shown again without being pushed.
        if (this.visited.length < 2) return;
        this.visited.pop();
        this.show(this.visited.at(-1));
    }

    private show(page: MenuPage | undefined): void {
        // The old page leaves main before the new one is added at the end, which puts the new one
        // after the header. A deleted page isn't moved.
        if (this.page && !this.page.isDeleted) this.page.moveInto(this.storage, this.storage.children.length);
        this.page = page;
        page?.moveInto(this.main, this.main.children.length);
        this.update();
        this.send('VALUE_CHANGED');
    }

    private update(): void {
        const title = this.page?.title ?? '';
        const hasBack = this.hasRootBackButton || this.visited.length > 1;
        this.title.text = title;
        this.title.setFlag(Flag.hidden, title === '');
        this.back.setFlag(Flag.hidden, !hasBack);
        // A root back button keeps the header visible even on a page without a title.
        this.header.setFlag(Flag.hidden, title === '' && !hasBack);
    }
}
