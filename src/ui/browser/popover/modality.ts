import { observable, runInAction } from 'mobx';

/** What the window is blocked by, oldest first. Only the newest takes part. */
const blockers: HTMLElement[] = [];
const newest = observable.box<HTMLElement | undefined>(undefined, { deep: false });

/** The dialog that has the window for itself. Observable. */
export const findOpenDialog = (): Element | null | undefined => newest.get()?.querySelector('[aria-modal]');

/** Overlays (menus, toasts) mark themselves with data-overlay: they stay usable above whatever blocks the window. */
function updateInert(): void {
    const top = blockers.at(-1);
    runInAction(() => newest.set(top));
    for (const element of document.body.children) {
        if (element instanceof HTMLElement && !('overlay' in element.dataset)) element.inert = top !== undefined && element !== top;
    }
}

/** Whether no dialog has the window for itself. */
export const isWindowFree = (): boolean => blockers.length === 0;

/** Whether keys that are pressed anywhere can be meant for the element: it is visible, and nothing blocks it. */
export const isWithinReach = (element: Element): boolean => element.checkVisibility() && !element.closest('[inert]');

/** Where the focus came from, for each element that will give it back. */
const origins = new Map<HTMLElement, HTMLElement | null>();

/** Call the answer when the element goes: the focus that it holds returns to where it is now. */
export function returnFocus(element: HTMLElement): () => void {
    origins.set(element, document.activeElement as HTMLElement | null);
    return () => {
        const origin = origins.get(element);
        origins.delete(element);
        // What was opened from here and stays has to go back further.
        for (const [other, place] of origins) if (element.contains(place)) origins.set(other, origin!);
        const active = document.activeElement;
        if (!active || active === document.body || element.contains(active)) origin?.focus({ preventScroll: true });
    };
}

/** What has the focus may go or be disabled. The page gets no keys then: they would act in what lies below. */
function keepFocus({ relatedTarget }: FocusEvent): void {
    if (relatedTarget) return;
    queueMicrotask(() => {
        if (document.activeElement === document.body) blockers.at(-1)?.querySelector<HTMLElement>('[aria-modal]')?.focus({ preventScroll: true });
    });
}

/**
 * Keeps pointer, keyboard and assistive technology inside one child of the page's body until the returned function is
 * called, which also puts the focus back where it came from.
 */
export function blockWindow(element: HTMLElement): () => void {
    const giveBack = returnFocus(element);
    blockers.push(element);
    updateInert();
    document.addEventListener('focusout', keepFocus);
    let released = false;
    return () => {
        if (released) return;
        released = true;
        blockers.splice(blockers.indexOf(element), 1);
        updateInert();
        giveBack();
    };
}

const FOCUSABLE = 'a[href], button, input, select, textarea, [contenteditable=true], [tabindex]';
const FIELDS = 'input, textarea, select, [role=listbox], [role=grid], [role=tree], button';

const canTakeFocus = (element: HTMLElement) =>
    element.tabIndex >= 0 && !element.matches(':disabled') && element.checkVisibility({ visibilityProperty: true });

/** Tab goes round inside the container instead of leaving the page. */
export function cycleFocus(container: HTMLElement, event: { key: string; shiftKey: boolean; preventDefault(): void }): void {
    if (event.key !== 'Tab') return;
    const elements = [...container.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(canTakeFocus);
    const [from, to] = event.shiftKey ? [elements[0], elements.at(-1)] : [elements.at(-1), elements[0]];
    if (!to || (document.activeElement !== from && document.activeElement !== container)) return;
    event.preventDefault();
    to.focus();
}

/**
 * Focuses what the user most likely wants to use first: what is marked with data-first-focus, else an editor of rich text,
 * else the first field. The text of a one-line field is selected, ready to be replaced; of a "stem" all but its ending.
 */
export function focusFirst(body: HTMLElement, fallback?: HTMLElement | null): void {
    const marked = body.querySelector<HTMLElement>('[data-first-focus]');
    const candidates = [marked, ...(marked?.querySelectorAll<HTMLElement>(FIELDS) ?? []), body.querySelector<HTMLElement>('.ql-editor')];
    const target = [...candidates, ...body.querySelectorAll<HTMLElement>(FIELDS)].find(element => element && canTakeFocus(element)) ?? fallback;
    // Where it has the focus already, the user may be typing.
    if (!target || target === document.activeElement) return;
    target.focus({ preventScroll: true });
    if (!(target instanceof HTMLInputElement)) return;
    target.select();
    const end = target.value.lastIndexOf('.');
    if (target.dataset.firstFocus === 'stem' && end > 0) target.setSelectionRange(0, end);
}
