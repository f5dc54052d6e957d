import { FOCUS_RULE, FOCUS_TAKEN } from '../../../platform/common/foreign-pages.ts';

/** Whether the browser keeps the focus from frames by itself. Chromium alone can tell which rules it knows. */
export const isFocusRuleKnown = (): boolean => (document as { featurePolicy?: { features(): string[] } }).featurePolicy?.features().includes(FOCUS_RULE) ?? false;

/** In milliseconds. */
const JUST_NOW = 1000;

/**
 * A page that gives itself the focus gets what the user types elsewhere. The browser's rule against that leaves out some seconds after a
 * click in the page; then the application tells of it. With a browser that doesn't know the rule, where the pointer is has to tell.
 */
export function guardFocus(frame: HTMLIFrameElement, onTheft: () => void): () => void {
    const listening = new AbortController();
    const isRuleKnown = isFocusRuleKnown();
    const listen = <Type extends keyof WindowEventMap>(type: Type, hear: (event: WindowEventMap[Type]) => void) =>
        addEventListener(type, hear, { capture: true, signal: listening.signal });
    /** By a key, or by a view that gives it back. */
    let isGiven = false;
    let isPointerOver = !matchMedia('(any-hover: hover)').matches;
    let lastFocused: HTMLElement | undefined;
    let leftAt = -Infinity;
    let takenAt = -Infinity;
    let isThief = false;
    const giveBack = () => lastFocused?.focus({ preventScroll: true });
    const takeBack = () => {
        // Who comes back to the application finds the focus where it was: in the page, perhaps.
        const isTaken = isRuleKnown ? Math.abs(takenAt - leftAt) < JUST_NOW : !isPointerOver;
        if (document.activeElement !== frame || isGiven || !isTaken || listening.signal.aborted) return;
        takenAt = -Infinity;
        isThief = true;
        frame.blur();
        giveBack();
        onTheft();
    };
    listen('pointerover', ({ target, pointerType }) => void (pointerType === 'mouse' && (isPointerOver = target === frame)));
    listen('keydown', ({ key }) => void (isGiven = key === 'Tab'));
    listen('focusin', ({ target }) => {
        if (target === frame) return;
        isGiven = false;
        lastFocused = target as HTMLElement;
    });
    // The focus goes to a frame, or to another window. What the pointer did before is told with the next picture.
    listen('blur', ({ target, timeStamp }) => {
        if (target !== window) return;
        leftAt = timeStamp;
        requestAnimationFrame(takeBack);
    });
    addEventListener(
        FOCUS_TAKEN,
        ({ timeStamp }) => {
            takenAt = timeStamp;
            requestAnimationFrame(takeBack);
        },
        { signal: listening.signal }
    );
    frame.focus = options => {
        isGiven = true;
        HTMLElement.prototype.focus.call(frame, options);
    };
    return () => {
        listening.abort();
        // It went with the focus.
        if (isThief && document.activeElement === document.body) giveBack();
    };
}
