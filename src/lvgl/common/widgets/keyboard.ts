/*
 * Shows a matrix of keys for the current mode and turns a chosen key into an edit of the linked
 * text area, a change of mode or an event. Every change of mode, layout or popovers ends in
 * show(), which picks a layout and hands its texts, then its controls, to the button matrix. A
 * choice comes back through handle() as VALUE_CHANGED, and the text of the chosen button alone
 * decides what happens. The text area is optional: without one, mode keys and closing keys still
 * work.
 */
import { Flag, percent, State } from '../constants/codes.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import type { LvObject } from '../objects/object.ts';
import { ButtonMatrix, Control } from './button-matrix.ts';
import type { TextArea } from './text-area.ts';

export const KeyboardMode = { lower: 0, upper: 1, special: 2, number: 3 } as const;

/**
 * Hides the built-in Symbol in this module. handle() compares the texts of keys with these
 * strings, so a layout from setLayout() gets a working backspace or arrow only by using the same
 * ones.
 */
const Symbol = { backspace: '\uf55a', newLine: '\uf8a2', keyboard: '\uf11c', close: '\uf00d', left: '\uf053', right: '\uf054', ok: '\uf00c' };
const special = Control.noRepeat | Control.clickTrigger | Control.checked;
const { checked } = Control;

/**
 * Texts contain '\n' where a row ends, controls don't: the first row of letters has 12 texts
 * before its '\n' and 12 controls, and the next control belongs to the first key of the second
 * row.
 */
interface Layout {
    texts: string[];
    controls: number[];
}

const letters = (otherCase: string, rows: [string, string, string], close: string): Layout => ({
    texts: ['1#', ...rows[0], Symbol.backspace, '\n', otherCase, ...rows[1], Symbol.newLine, '\n', '_', '-', ...rows[2], '.', ',', ':', '\n', close, Symbol.left, ' ', Symbol.right, Symbol.ok],
    controls: [
        special | 5, ...Array<number>(10).fill(4), checked | 7,
        special | 6, ...Array<number>(9).fill(3), checked | 7,
        ...[1, 1].map(width => checked | width), ...Array<number>(7).fill(1), ...[1, 1, 1].map(width => checked | width),
        special | 2, checked | 2, 6, checked | 2, special | 2
    ]
});

const capitals = (close: string) => letters('abc', ['QWERTYUIOP', 'ASDFGHJKL', 'ZXCVBNM'], close);
const capitals9 = capitals(Symbol.close);

const layouts: { [mode: number]: Layout } = {
    [KeyboardMode.lower]: letters('ABC', ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'], Symbol.keyboard),
    [KeyboardMode.upper]: capitals(Symbol.keyboard),
    [KeyboardMode.special]: {
        texts: [...'1234567890', Symbol.backspace, '\n', 'abc', ...'+&/*=%!?#<>', '\n', ...'\\@$(){}[];"\'', '\n', Symbol.keyboard, Symbol.left, ' ', Symbol.right, Symbol.ok],
        controls: [...Array<number>(10).fill(1), checked | 2, special | 2, ...Array<number>(11).fill(1), ...Array<number>(12).fill(1), special | 2, checked | 2, 6, checked | 2, special | 2]
    },
    [KeyboardMode.number]: {
        texts: [...'123', Symbol.keyboard, '\n', ...'456', Symbol.ok, '\n', ...'789', Symbol.backspace, '\n', '+/-', '0', '.', Symbol.left, Symbol.right],
        controls: [1, 1, 1, special | 2, 1, 1, 1, special | 2, 1, 1, 1, 2, 1, 1, 1, 1, 1]
    }
};

export class Keyboard extends ButtonMatrix {
    private layout: number = KeyboardMode.lower;
    private target: TextArea | undefined;
    private hasPopovers = false;
    private readonly own: { [mode: number]: Layout } = {};

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'keyboard');
        this.flags &= ~Flag.clickFocusable;
        this.show();
    }

    override get defaultWidth() {
        return percent(100);
    }
    override get defaultHeight() {
        return percent(50);
    }

    get mode() {
        return this.layout;
    }
    set mode(mode: number) {
        this.layout = mode;
        this.show();
    }

    /** Gives a mode another set of keys. */
    setLayout(mode: number, texts: string[], controls: number[]): void {
        this.own[mode] = { texts, controls };
        this.show();
    }

    /** Writes into the text area, or changes the keys. */
    override handle(event: LvEvent): void {
        super.handle(event);
        const key = event.name === 'VALUE_CHANGED' && event.target === this ? this.buttons[this.selected]?.text : undefined;
        if (key === undefined) return;
        const modes: { [text: string]: number } = { abc: KeyboardMode.lower, ABC: KeyboardMode.upper, '1#': KeyboardMode.special };
        // Read once, before any event goes out: if a listener of READY or CANCEL links another
        // text area, the second event still goes to the one that was linked when the key was
        // chosen.
        const { textArea } = this;
        if (key in modes) this.mode = modes[key]!;
        else if (key === Symbol.keyboard || key === Symbol.close || key === Symbol.ok) {
            const name = key === Symbol.ok ? 'READY' : 'CANCEL';
            this.send(name);
            textArea?.send(name);
        } else if (!textArea) return;
        else if (key === Symbol.newLine) textArea.endLine();
        else if (key === '+/-') textArea.changeSign();
        else if (key === Symbol.left || key === Symbol.right) textArea.cursorPosition = Math.max(0, textArea.cursorPosition + (key === Symbol.left ? -1 : 1));
        else if (key === Symbol.backspace) textArea.deleteCharacter(true);
        else textArea.insert(key);
    }

    /** Letters and signs show above the finger while they are pressed, and count when it leaves. */
    setPopovers(hasPopovers: boolean): void {
        this.hasPopovers = hasPopovers;
        this.show();
    }

    private show(): void {
        const usual = this.layout === KeyboardMode.upper && !this.engine.traits.isVersion8 ? capitals9 : layouts[this.layout];
        // A layout given by setLayout() wins over the built-in one. A mode with neither shows the
        // lower case letters, while the mode getter still returns the number that was set.
        const layout = this.own[this.layout] ?? usual ?? layouts[KeyboardMode.lower]!;
        this.setMap(layout.texts);
        // Reads this.buttons, so setMap() has to come first, or the texts would belong to the
        // former layout. The space key needs its own test, since its control is a bare 6 without
        // flags.
        const isPlain = (index: number) => layout.controls[index]! < Control.hidden && this.buttons[index]?.text !== ' ';
        this.setControls(layout.controls.map((control, index) => (this.hasPopovers && isPlain(index) ? control | Control.popover : control)));
    }

    get textArea(): TextArea | undefined {
        return this.target?.isDeleted ? undefined : this.target;
    }

    set textArea(textArea: TextArea | undefined) {
        // From 9.2.2 to 9.4.0 LVGL lets the keyboard look focused in place of the text area.
        const { isVersion8, keyboardsGiveFocus } = this.engine.traits;
        // The old text area gives up the focused state before the new one takes it. In the other
        // order, linking the same text area again would leave it unfocused. A deleted one is
        // skipped, because the getter yields undefined for it.
        if (keyboardsGiveFocus) this.textArea?.setState(State.focused, false);
        this.target = textArea;
        if (!isVersion8) (keyboardsGiveFocus ? textArea : this)?.setState(State.focused, textArea !== undefined);
    }
}
