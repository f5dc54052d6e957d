/*
 * Turns key names, letters and pointer places into events written to the socket of the X server.
 * Opening one shakes hands, asks for the number of the extension and loads the keyboard map, and
 * the input methods depend on all three. After that they only write and wait for no answer.
 * Answers are read just while preparing, in the order of the requests, since each read takes its
 * bytes off the front of one buffer.
 */
import { connect, type Socket } from 'node:net';

/**
 * "Plus" has a name because "+" separates the keys of a combination. The last entry adds F1 as
 * 0xffbe up to F12 as 0xffc9. A key that isn't listed goes by its character code.
 */
const KEYSYMS: Record<string, number> = {
    Control: 0xffe3,
    Shift: 0xffe1,
    Alt: 0xffe9,
    Escape: 0xff1b,
    Enter: 0xff0d,
    Tab: 0xff09,
    Delete: 0xffff,
    ArrowLeft: 0xff51,
    ArrowUp: 0xff52,
    ArrowRight: 0xff53,
    ArrowDown: 0xff54,
    Plus: 0x2b,
    '\n': 0xff0d,
    ...Object.fromEntries(Array.from({ length: 12 }, (_, index) => [`F${index + 1}`, 0xffbe + index]))
};

const KEY_DOWN = 2;
const KEY_UP = 3;
const BUTTON_DOWN = 4;
const BUTTON_UP = 5;
const POINTER_MOVED = 6;

/**
 * A keyboard and a pointer plugged into the screen, for what only real input shows: keys that a page is sent through the
 * debugging connection never reach the browser itself. Speaks the X protocol, with its XTEST extension.
 */
export class ScreenInput {
    #socket: Socket;
    #received = Buffer.alloc(0);
    /**
     * Replaced by whichever read is waiting. There is room for one, so reads must follow each
     * other.
     */
    #wake = () => {};
    #extension = 0;
    #keycodes = new Map<number, number>();
    /** What is typed with Shift. */
    #shifted = new Set<number>();

    static async open(display = process.env.DISPLAY!): Promise<ScreenInput> {
        const input = new ScreenInput(connect(`/tmp/.X11-unix/X${/:(\d+)/.exec(display)![1]}`));
        await input.#prepare();
        return input;
    }

    private constructor(socket: Socket) {
        this.#socket = socket;
        socket.on('data', data => {
            this.#received = Buffer.concat([this.#received, data]);
            this.#wake();
        });
    }

    /** Presses a combination such as "Control+Shift+N" the way fingers do. */
    async press(combination: string): Promise<void> {
        // Letters are looked up in lower case, as Shift is a key of its own here: "Shift+N" gives
        // Shift and "n".
        this.#strike(combination.split('+').map(name => KEYSYMS[name] ?? name.toLowerCase().charCodeAt(0)));
        await new Promise(resolve => setTimeout(resolve, 60));
    }

    /** Types one letter, or Enter for the end of a line. */
    typeLetter(letter: string): void {
        const keysym = KEYSYMS[letter] ?? letter.charCodeAt(0);
        this.#strike(this.#shifted.has(keysym) ? [KEYSYMS.Shift!, keysym] : [keysym]);
    }

    holdKey(name: string, isDown: boolean): void {
        this.#fake(isDown ? KEY_DOWN : KEY_UP, this.#keycodes.get(KEYSYMS[name]!)!);
    }

    holdButton(isDown: boolean): void {
        this.#fake(isDown ? BUTTON_DOWN : BUTTON_UP, 1);
    }

    /** Without a window manager, keys go to the window under the pointer. */
    movePointer(x: number, y: number): void {
        this.#fake(POINTER_MOVED, 0, x, y);
    }

    close(): void {
        this.#socket.destroy();
    }

    async #prepare() {
        this.#socket.write(Buffer.from([0x6c, 0, 11, 0, 0, 0, 0, 0, 0, 0, 0, 0]));
        const setup = await this.#read(8);
        // The first eight bytes tell how much follows, counted in units of four bytes.
        const details = await this.#read(setup.readUInt16LE(6) * 4);
        const [firstKeycode, lastKeycode] = [details[26]!, details[27]!];

        // Five letters, filled up to eight bytes because requests are measured in fours.
        const name = Buffer.from('XTEST\0\0\0');
        this.#send(98, 0, [5, 0, 0, 0, ...name]);
        this.#extension = (await this.#read(32))[9]!;

        const count = lastKeycode - firstKeycode + 1;
        this.#send(101, 0, [firstKeycode, count, 0, 0]);
        const answer = await this.#read(32);
        const keysyms = await this.#read(answer.readUInt32LE(4) * 4);
        const perKeycode = answer[1]!;
        // Runs backwards so that the lowest keycode and column win when a symbol occurs more than
        // once. With 8 as first keycode and 7 columns, index 15 is column 1 of keycode 10, typed
        // with Shift, and index 14 is its plain column.
        for (let index = count * perKeycode - 1; index >= 0; index--) {
            const keysym = keysyms.readUInt32LE(index * 4);
            this.#keycodes.set(keysym, firstKeycode + Math.floor(index / perKeycode));
            if (index % perKeycode === 1) this.#shifted.add(keysym);
            else if (index % perKeycode === 0) this.#shifted.delete(keysym);
        }
    }

    #strike(keysyms: number[]) {
        const keycodes = keysyms.map(keysym => this.#keycodes.get(keysym)!);
        for (const keycode of keycodes) this.#fake(KEY_DOWN, keycode);
        // The key pressed last is let go first, so Control or Shift is held until the letter is
        // up.
        for (const keycode of keycodes.reverse()) this.#fake(KEY_UP, keycode);
    }

    #fake(type: number, detail: number, x = 0, y = 0) {
        const event = Buffer.alloc(32);
        event[0] = type;
        event[1] = detail;
        event.writeInt16LE(x, 20);
        event.writeInt16LE(y, 22);
        this.#send(this.#extension, 2, event);
    }

    #send(opcode: number, detail: number, rest: Iterable<number>) {
        const body = Buffer.from([...rest]);
        const head = Buffer.from([opcode, detail, 0, 0]);
        // The length counts the head too: an event of 32 bytes gives 1 + 8 = 9.
        head.writeUInt16LE(1 + body.length / 4, 2);
        this.#socket.write(Buffer.concat([head, body]));
    }

    async #read(length: number): Promise<Buffer> {
        // Data comes in pieces of any size, so the length is checked again after each.
        while (this.#received.length < length) await new Promise<void>(resolve => (this.#wake = resolve));
        const part = this.#received.subarray(0, length);
        this.#received = this.#received.subarray(length);
        return part;
    }
}
