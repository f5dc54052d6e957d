/*
 * Who is quick still clicks or types for what was there before a dialog or a tab came or went. That does nothing in the dialog, nor in what
 * lies below it.
 */

/** In milliseconds. Who has paused so long has seen the question. */
const PAUSE = 500;

/** The dialog or the tab that holds an element. */
const findPlace = (target: EventTarget | null) => (target instanceof Element ? target.closest('.dialog-layer, .floating-panel, main') : null);

const ignore = (event: Event) => {
    event.preventDefault();
    event.stopImmediatePropagation();
};

/** Where the first click of a double click went. */
let clicked: Element | null = null;

const onMouse = (event: MouseEvent) => {
    const place = findPlace(event.target);
    if (event.detail === 1) clicked = place;
    else if (event.detail > 1 && place !== clicked) ignore(event);
};

const isTyping = ({ key, ctrlKey, metaKey, altKey, isComposing }: KeyboardEvent) => (key.length === 1 || isComposing) && !ctrlKey && !metaKey && !altKey;

const NOTHING = { time: -Infinity, question: null as Element | null, isTyping: false };
let last = NOTHING;

/** A text that was under way ends with a pause, a click, or another key: Delete and Enter in one breath are meant so. */
const onKeyDown = (event: KeyboardEvent) => {
    const target = event.target as Element;
    const question = target.closest?.('[role=alertdialog]') ?? null;
    const isPressing = event.key === ' ' && !question && target.closest?.('button, [role=button]') !== null;
    const isText = isTyping(event) && !isPressing;
    const isMeant = !question || question === last.question || event.timeStamp - last.time > PAUSE || !(isText || last.isTyping);
    last = { time: event.timeStamp, question: isMeant ? question : last.question, isTyping: isText };
    if (!isMeant) ignore(event);
};

/** Keeps dialogs from what wasn't meant for them. To be called once in each page, before anything else listens. */
export function ignoreStrayInput(): void {
    for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) addEventListener(type, onMouse, true);
    addEventListener('keydown', onKeyDown, true);
    addEventListener('pointerdown', () => (last = NOTHING), true);
}
