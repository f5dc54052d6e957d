import { makeObservable, observableRef, runInAction } from 'mobx';
import { bindShortcuts } from '../../../shortcuts/browser/bind-shortcuts.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { isInActiveTab } from '../../../ui/browser/docking/is-in-active-tab.ts';
import type { ShortcutsStore } from './shortcuts-store.ts';

type Shortcuts = Pick<ShortcutsStore, 'instrumentShortcuts'>;

/**
 * The shortcuts bars of this window. The keys of the one that the user works with are bound; of several candidates, of
 * the one that was shown last.
 */
export class ShortcutsToolbarRegistry {
    activeShortcutsToolbar: HTMLElement | undefined = undefined;
    #toolbars = new Map<HTMLElement, { store: Shortcuts; execute: (shortcut: IShortcut) => void }>();
    #unbind: (() => void) | undefined;
    #isDue = false;
    /** Bars in hidden tabs have no size. */
    #sizes = new ResizeObserver(() => this.#update());

    constructor() {
        makeObservable(this, { activeShortcutsToolbar: observableRef });
        // Both can make another tab the one that the user works in.
        for (const event of ['focusin', 'pointerup']) document.addEventListener(event, () => this.#update(), true);
    }

    /** Call the returned function when the bar goes away. */
    registerShortcutsToolbar(element: HTMLElement, store: Shortcuts, execute: (shortcut: IShortcut) => void): () => void {
        this.#toolbars.set(element, { store, execute });
        this.#sizes.observe(element);
        return () => {
            this.#toolbars.delete(element);
            this.#sizes.unobserve(element);
            if (element === this.activeShortcutsToolbar) this.#activate(undefined);
            this.#update();
        };
    }

    findActiveShortcutsToolbar(): void {
        const visible = [...this.#toolbars.keys()].filter(({ offsetWidth, offsetHeight }) => offsetWidth > 0 && offsetHeight > 0);
        const active = visible.findLast(element => this.#toolbars.size === 1 || isInActiveTab(element));
        if (active !== this.activeShortcutsToolbar) this.#activate(active);
    }

    #activate(element: HTMLElement | undefined): void {
        runInAction(() => (this.activeShortcutsToolbar = element));
        this.#unbind?.();
        const toolbar = element && this.#toolbars.get(element);
        this.#unbind = toolbar && bindShortcuts(toolbar.store.instrumentShortcuts, toolbar.execute);
    }

    /** Once per frame, after the views have been drawn. */
    #update(): void {
        if (this.#isDue || (this.#toolbars.size === 0 && !this.activeShortcutsToolbar)) return;
        this.#isDue = true;
        requestAnimationFrame(() => {
            this.#isDue = false;
            this.findActiveShortcutsToolbar();
        });
    }
}

export const shortcutsToolbarRegistry = new ShortcutsToolbarRegistry();
