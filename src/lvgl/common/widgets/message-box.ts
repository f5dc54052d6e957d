/*
 * Builds message boxes in two ways: one grows piece by piece through its add methods, the other
 * takes title, text and buttons in its constructor and is complete afterwards. Both hang under a
 * parent found by parentOf(), which creates a darkening backdrop when none is given. Closing
 * depends on that choice: with a backdrop it is the backdrop that gets deleted and takes the box
 * along, otherwise the box alone.
 */
import { Align, CONTENT, DPI, Flag, percent } from '../constants/codes.ts';
import type { ImageSource } from '../draw/image.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import { Button } from './button.ts';
import { ButtonMatrix, Control } from './button-matrix.ts';
import { Image } from './image.ts';
import { Label, LongMode } from './label.ts';

const CLOSE = '\uf00d';

/** Without a parent a message stands before everything else, which it darkens. */
function parentOf(engine: Engine, parent: LvObject | undefined): LvObject {
    if (parent) return parent;
    // close() recognises this object by its kind, so the name has to stay the same in both places.
    // A bg_opa of 127 out of 255 lets about half of what lies behind shine through.
    const backdrop = new LvObject(engine, engine.topLayer, 'msgbox.backdrop');
    backdrop.setStyles({ width: percent(100), height: percent(100), bg_color: 0x9e9e9e, bg_opa: 127 });
    return backdrop;
}

/** A message of the versions from 9 on: it grows by what one adds. */
export class MessageBox extends LvObject {
    private header: LvObject | undefined;
    private footer: LvObject | undefined;
    readonly content: LvObject;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parentOf(engine, parent), 'msgbox');
        this.content = new LvObject(engine, this, 'msgbox.content');
        this.content.setSize(percent(100), CONTENT);
        if (!parent) this.center();
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    private get headerRow(): LvObject {
        // Made at first use and moved to index 0, because content already exists by then and would
        // otherwise come before it. Even reading this getter creates the row.
        if (!this.header) {
            this.header = new LvObject(this.engine, this, 'msgbox.header');
            this.header.moveInto(this, 0);
        }
        return this.header;
    }

    addTitle(text: string): Label {
        const title = new Label(this.engine, this.headerRow, 'msgbox.title');
        title.text = text;
        title.setLongMode(LongMode.scrollCircular);
        // Goes to the front of the row, so the title stands before buttons that were added
        // earlier.
        title.moveInto(this.headerRow, 0);
        return title;
    }

    addHeaderButton(icon: ImageSource | string | undefined): Button {
        const button = new Button(this.engine, this.headerRow, 'msgbox.headerButton');
        button.setStyles({ width: Math.trunc(DPI / 3), height: percent(100) });
        // Without an icon, or with an empty string, the button stays empty and the caller can fill
        // it.
        if (icon) {
            const image = new Image(this.engine, button);
            image.src = icon;
            image.align(Align.center);
        }
        return button;
    }

    addCloseButton(): Button {
        const button = this.addHeaderButton(CLOSE);
        this.engine.listen(button, ({ name }) => name === 'CLICKED' && this.close());
        return button;
    }

    addText(text: string): Label {
        const label = new Label(this.engine, this.content, 'msgbox.text');
        label.text = text;
        return label;
    }

    addFooterButton(text: string): Button {
        // One footer serves all buttons. It is created after content and so comes below it; its
        // styles are set again with each button, to the same values.
        this.footer ??= new LvObject(this.engine, this, 'msgbox.footer');
        this.footer.setStyles({ width: percent(100), height: Math.trunc(DPI / 3) });
        const button = new Button(this.engine, this.footer, 'msgbox.footerButton');
        button.setStyle('height', percent(100));
        const label = new Label(this.engine, button);
        label.text = text;
        label.center();
        return button;
    }

    close(): void {
        const { parent } = this;
        // Deleting only the box would leave the backdrop lying over everything else.
        if (parent?.kind === 'msgbox.backdrop') parent.delete();
        else this.delete();
    }
}

/** A message of version 8: everything is said at once. */
export class MessageBox8 extends LvObject {
    readonly buttons: ButtonMatrix | undefined;
    readonly closeButton: Button | undefined;

    constructor(engine: Engine, parent: LvObject | undefined, title: string, text: string, buttons: string[] | undefined, hasCloseButton: boolean) {
        super(engine, parentOf(engine, parent), 'msgbox');
        if (!parent) this.center();
        // A close button needs the title label even when the title is empty: with flex_grow 1 the
        // label takes the free width and pushes the button to the far end.
        const isTitled = title !== '' || hasCloseButton;
        if (isTitled) {
            const label = new Label(engine, this, 'msgbox.title');
            label.text = title;
            label.setLongMode(LongMode.scrollCircular);
            if (hasCloseButton) label.setStyle('flex_grow', 1);
            else label.setStyle('width', percent(100));
        }
        if (hasCloseButton) {
            this.closeButton = new Button(engine, this, 'msgbox.closeButton');
            const cross = new Label(engine, this.closeButton);
            cross.text = CLOSE;
            cross.center();
            engine.listen(this.closeButton, ({ name }) => name === 'CLICKED' && this.close());
        }
        const content = new LvObject(engine, this, 'msgbox.content');
        content.setStyles({ width: percent(100), height: CONTENT });
        if (text) {
            const label = new Label(engine, content, 'msgbox.text');
            label.text = text;
            label.setStyle('width', percent(100));
        }
        if (!buttons) return;
        this.buttons = new ButtonMatrix(engine, this, 'msgbox.buttons');
        // Lets a listener on the message itself hear which button was chosen.
        this.buttons.flags |= Flag.eventBubble;
        this.buttons.setMap(buttons);
        this.buttons.setControls(buttons.map(() => 1 | Control.clickTrigger | Control.noRepeat));
        // The width of one button is cut to a whole number before it is multiplied: with a DPI of
        // 130 that is 86 for one button and 258 for three.
        this.buttons.setSize(Math.trunc((2 * DPI) / 3) * buttons.length, this.style('text_font').lineHeight + Math.trunc(DPI / 10));
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    close(): void {
        const { parent } = this;
        if (parent?.kind === 'msgbox.backdrop') parent.delete();
        else this.delete();
    }
}
