import * as v from 'valibot';
import { FOCUS_TAKEN } from '../../common/foreign-pages.ts';
import { APPLICATION_HOST, CONTENT_HOST } from '../../common/origins.ts';
import { isBrowserKey } from '../../common/windows/browser-keys.ts';
import { FRAME_MENU } from '../../common/windows/frame-menu.ts';
import type { BrowserPipe } from './browser-pipe.ts';
import { openLink } from './open-outside.ts';

const BINDING = 'brivonFrame';

const MOST_VAIN_WISHES = 1000;

/** A world of its own in each frame: scripts of the frame see nothing of it. */
const WORLD = 'Brivon';

/**
 * Runs in frames: keys of the browser, links that lead elsewhere and the wish for a menu are passed on instead of having
 * their usual effect.
 */
const watchFrame = (isMac: boolean) => `if (!globalThis.isWatched) {
    globalThis.isWatched = true;
    const isBrowserKey = ${isBrowserKey};
    const tell = message => ${BINDING}(JSON.stringify(message));
    const clicked = event => event.isTrusted && tell({ clicked: true });
    let lastPress = -Infinity;
    addEventListener('pointerdown', event => {
        clicked(event);
        if (event.isTrusted) lastPress = event.timeStamp;
    }, true);
    addEventListener('focus', event => event.target === window && event.timeStamp - lastPress > 1000 && tell({ tookFocus: true }), true);
    addEventListener('blur', event => event.target === window && (lastPress = -Infinity), true);
    // By keys there is no press before it.
    addEventListener('click', event => event.detail === 0 && clicked(event), true);
    addEventListener('keydown', event => {
        if (!event.isTrusted || !isBrowserKey(event, ${isMac}, true)) return;
        event.preventDefault();
        const { key, code, altKey, ctrlKey, metaKey, shiftKey, repeat } = event;
        tell({ pressed: { key, code, altKey, ctrlKey, metaKey, shiftKey, repeat } });
    }, true);
    addEventListener('wheel', event => event.ctrlKey && event.preventDefault(), { capture: true, passive: false });
    const linkOf = event => {
        const link = event.composedPath().find(element => element.localName === 'a' && element.href);
        return link && link.origin !== location.origin && !/^(javascript|blob|data|about):$/.test(link.protocol) ? link.href : '';
    };
    addEventListener('click', event => {
        const link = linkOf(event);
        if (!event.isTrusted || !link) return;
        event.preventDefault();
        tell({ link });
    });
    addEventListener('contextmenu', event => {
        if (!event.isTrusted || event.defaultPrevented) return;
        event.preventDefault();
        tell({ menu: { x: event.clientX, y: event.clientY, text: getSelection().toString(), link: linkOf(event) } });
    });
}`;

const told = v.union([
    v.object({ clicked: v.literal(true) }),
    v.object({ tookFocus: v.literal(true) }),
    v.object({
        pressed: v.object({
            key: v.string(),
            code: v.string(),
            ...Object.fromEntries(['altKey', 'ctrlKey', 'metaKey', 'shiftKey', 'repeat'].map(name => [name, v.boolean()]))
        })
    }),
    v.object({ link: v.string() }),
    v.object({ menu: v.object({ x: v.number(), y: v.number(), text: v.string(), link: v.string() }) })
]);

/** What happens in a frame, as an event of the window around it. */
function describeEvent(message: Extract<v.InferOutput<typeof told>, { tookFocus: true } | { menu: object } | { pressed: object }>): string {
    const [type, name, init] =
        'menu' in message ? ['CustomEvent', FRAME_MENU, { detail: message.menu }] : 'pressed' in message ? ['KeyboardEvent', 'keydown', message.pressed] : ['Event', FOCUS_TAKEN, {}];
    return `${type}('${name}', ${JSON.stringify({ ...init, bubbles: true, cancelable: true })})`;
}

/**
 * Frames with content of others are pages of their own for the browser, which would reload, print or search them by its
 * keys. Pressed there, keys count as pressed in the window around the frame.
 */
export class ForeignFrames {
    #pipe: BrowserPipe;
    /** The session of the window around each frame, by the frame's own. */
    #windows = new Map<string, string>();
    /** Those that may open a window: one for each click. */
    #clicked = new Set<string>();
    /** How often each frame has asked for a window without one. */
    #vainWishes = new Map<string, number>();

    constructor(pipe: BrowserPipe) {
        this.#pipe = pipe;
        pipe.on('Runtime.bindingCalled', ({ name, payload }, frame) => name === BINDING && this.#told(frame, payload));
        pipe.on('Page.windowOpen', ({ url, userGesture }, frame) => {
            if (userGesture && this.#clicked.delete(frame)) this.#open(url, frame);
            else this.#refuse(frame);
        });
        pipe.on('Target.detachedFromTarget', ({ sessionId }) => [this.#windows, this.#clicked, this.#vainWishes].forEach(frames => frames.delete(sessionId)));
    }

    /** Follows the frames of a page, or those within a frame. */
    watch(session: string): Promise<unknown> {
        const filter = [{ type: 'iframe' }, { exclude: true }];
        return this.#pipe.send('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true, filter }, session);
    }

    /** The frame waits until it is being watched. */
    async attached(frame: string, parent: string): Promise<void> {
        this.#windows.set(frame, this.#windows.get(parent) ?? parent);
        const source = watchFrame(process.platform === 'darwin');
        await Promise.allSettled([
            this.#pipe.send('Page.enable', {}, frame),
            this.#pipe.send('Runtime.enable', {}, frame),
            this.#pipe.send('Runtime.addBinding', { name: BINDING, executionContextName: WORLD }, frame),
            this.#pipe.send('Page.addScriptToEvaluateOnNewDocument', { source, worldName: WORLD, runImmediately: true }, frame),
            this.watch(frame),
            this.#pipe.send('Runtime.runIfWaitingForDebugger', {}, frame)
        ]);
    }

    /** A frame gets no window, and the application is nothing for the user's own browser. Other pages of the same content open in the frame. */
    #open(url: string, frame: string) {
        const { hostname } = new URL(url);
        if (hostname === APPLICATION_HOST) return;
        if (hostname !== CONTENT_HOST) return openLink(url);
        this.#pipe.send('Runtime.evaluate', { expression: `location.href = ${JSON.stringify(url)}` }, frame).catch(() => {});
    }

    /** To hear of each wish of a page that has no end of them would take all of this process's time. */
    #refuse(frame: string) {
        const wishes = (this.#vainWishes.get(frame) ?? 0) + 1;
        this.#vainWishes.set(frame, wishes);
        if (wishes === MOST_VAIN_WISHES) this.#pipe.send('Page.disable', {}, frame).catch(() => {});
    }

    #told(frame: string, payload: string) {
        const window = this.#windows.get(frame);
        const message = v.safeParse(told, JSON.parse(payload));
        if (window === undefined || !message.success) return;
        if ('clicked' in message.output) return void this.#clicked.add(frame);
        if ('link' in message.output) return void (this.#clicked.delete(frame) && openLink(message.output.link));
        const event = `new ${describeEvent(message.output)}`;
        const expression = `(document.activeElement ?? document.body).dispatchEvent(${event})`;
        this.#pipe.send('Runtime.evaluate', { expression }, window).catch(() => {});
    }
}
