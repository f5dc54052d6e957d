import { type CSSProperties, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { Size } from '../popover/place.ts';

interface FreePlace {
    style: CSSProperties;
    /** There is room for one line. */
    isLine: boolean;
}

/** Of a column of messages. */
const WIDTH = 340;
const NARROWEST = 210;
const LOWEST = 100;
/** Of a message in one line. */
const LINE = 34;
const GAP = 16;

/** From the window's lower edge to messages over a page. */
const BOTTOM = 56;
/** Places over a page, the usual one first. */
const OVER_PAGE: readonly CSSProperties[] = [{}, { right: 'auto', left: `calc(50vw - ${WIDTH / 2}px)` }, { right: 'auto', left: GAP }];

/** Where messages cover nothing of a dialog: what must be pressed next stands there. */
function findPlaceBeside(dialog: Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>, window: Size): FreePlace {
    const below = window.height - dialog.bottom;
    if (below - 2 * GAP >= LOWEST) return { style: { bottom: GAP, maxHeight: below - 2 * GAP }, isLine: false };
    const right = window.width - dialog.right - 2 * GAP;
    if (right >= NARROWEST) return { style: { width: Math.min(WIDTH, right) }, isLine: false };
    const left = dialog.left - 2 * GAP;
    if (left >= NARROWEST) return { style: { left: GAP, right: 'auto', width: Math.min(WIDTH, left) }, isLine: false };
    const isBelow = dialog.top < LINE && below >= LINE;
    const distance = Math.max(0, ((isBelow ? below : dialog.top) - LINE) / 2);
    return { style: isBelow ? { bottom: distance } : { top: distance, bottom: 'auto' }, isLine: true };
}

const PRESSED = 'button, input, select, textarea, a[href], iframe, [role=button], [role=switch]';

/** Whether the control can be seen where the messages would cover it. */
function isCovered(control: Element, { left, top, right, bottom }: DOMRect, messages: HTMLElement): boolean {
    const place = control.getBoundingClientRect();
    const [from, to] = [Math.max(left, place.left), Math.min(right, place.right)];
    const [start, end] = [Math.max(top, place.top), Math.min(bottom, place.bottom)];
    if (from >= to || start >= end) return false;
    const seen = document.elementsFromPoint((from + to) / 2, (start + end) / 2).find(element => !messages.contains(element));
    return seen !== undefined && control.contains(seen);
}

function findPlaceOver(messages: HTMLElement): FreePlace {
    const controls = [...document.querySelectorAll(PRESSED)].filter(control => !messages.contains(control));
    // Around them is room for their shadows.
    const height = messages.offsetHeight - 2 * GAP;
    const countCovered = (left: number) => {
        const area = new DOMRect(left, innerHeight - BOTTOM - height, WIDTH, height);
        return controls.filter(control => isCovered(control, area, messages)).length;
    };
    let best = { place: 0, count: Infinity };
    for (const [place, left] of [innerWidth - GAP - WIDTH, (innerWidth - WIDTH) / 2, GAP].entries()) {
        const count = countCovered(left);
        if (count < best.count) best = { place, count };
        if (count === 0) break;
    }
    return { style: OVER_PAGE[best.place]!, isLine: false };
}

/** By these the user makes a page show something else, which is there after so many milliseconds. */
const CHANGES = ['click', 'change'];
const PAGE_TIME = 300;

/**
 * Where messages are in nobody's way: beside the dialog that has the window for itself, else where they cover the fewest controls
 * of the page. `latest` changes with the messages, and is undefined without any.
 */
export function useFreePlace(messages: RefObject<HTMLElement | null>, dialog: Element | null | undefined, latest: unknown): FreePlace {
    const [place, setPlace] = useState<FreePlace>({ style: OVER_PAGE[0]!, isLine: false });
    const findSoon = useRef(() => {});
    const isShown = latest !== undefined;
    useLayoutEffect(() => {
        if (!isShown) return;
        let timer: ReturnType<typeof setTimeout>;
        const find = () => {
            // Nothing moves away from the pointer.
            if (messages.current!.querySelector(':hover')) return findSoon.current();
            setPlace(dialog ? findPlaceBeside(dialog.getBoundingClientRect(), { width: innerWidth, height: innerHeight }) : findPlaceOver(messages.current!));
        };
        const soon = (findSoon.current = () => {
            clearTimeout(timer);
            timer = setTimeout(find, PAGE_TIME);
        });
        const change = () => {
            find();
            // What the page does about it may take a moment.
            soon();
        };
        change();
        // A dialog may grow, and some can be moved.
        const sizes = new ResizeObserver(change);
        const moves = new MutationObserver(find);
        for (const element of [document.documentElement, dialog]) if (element) sizes.observe(element);
        if (dialog) moves.observe(dialog, { attributeFilter: ['style', 'data-look'] });
        for (const type of CHANGES) document.addEventListener(type, soon, true);
        return () => {
            clearTimeout(timer);
            sizes.disconnect();
            moves.disconnect();
            for (const type of CHANGES) document.removeEventListener(type, soon, true);
        };
    }, [dialog, isShown]);
    useLayoutEffect(() => findSoon.current(), [latest]);
    return place;
}
