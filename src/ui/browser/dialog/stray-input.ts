/*
 * Who is quick still clicks or types for what was there before a dialog or a tab came or went. That does nothing in the dialog, nor in what
 * lies below it.
 */

import { isTextField } from '../text-field.ts';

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

const findQuestion = (target: EventTarget | null) => (target as Element | null)?.closest?.('[role=alertdialog]') ?? null;

/** The question that has the focus, and since when. The user has looked at it once he goes through its buttons. */
let asked = { question: null as Element | null, since: 0 };

const onFocus = ({ target, timeStamp }: FocusEvent) => {
    const question = findQuestion(target);
    if (question !== asked.question) asked = { question, since: timeStamp };
};

/** Keys that only change others, or begin a letter. */
const HELD = ['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'CapsLock', 'Dead', 'Process'];

/** Blanks are letters, too. */
const isLetter = ({ key, ctrlKey, metaKey, altKey, isComposing }: KeyboardEvent) => (key.length === 1 || isComposing) && !ctrlKey && !metaKey && !altKey;

/** When the text that is under way had its last letter. It ends with a click, or another key: Delete and Enter in one breath are meant so. */
let typed = -Infinity;

const onKeyDown = (event: KeyboardEvent) => {
    const { target, key, timeStamp } = event;
    if (HELD.includes(key)) return;
    const question = findQuestion(target);
    // Elsewhere a letter is a key like others, which may have led to the question.
    const isText = isLetter(event) && (question !== null || isTextField(target as Element));
    const isTypingOn = typed > -Infinity && timeStamp - Math.max(typed, asked.since) <= PAUSE;
    // Letters answer nothing, but a blank follows them sooner or later.
    const isStray = question && (isTypingOn || (isText && (key !== ' ' || timeStamp - asked.since <= PAUSE)));
    if (isStray) ignore(event);
    else if (key === 'Tab') asked.since = -Infinity;
    if (isText && (isStray || !question)) typed = timeStamp;
    else if (!isStray) typed = -Infinity;
};

/** Keeps dialogs from what wasn't meant for them. To be called once in each page, before anything else listens. */
export function ignoreStrayInput(): void {
    for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) addEventListener(type, onMouse, true);
    addEventListener('keydown', onKeyDown, true);
    addEventListener('focusin', onFocus, true);
    addEventListener('pointerdown', () => (typed = -Infinity), true);
}
