/*
 * Gives tabs their shared defaults and the switch between active and inactive. Setting `active` to
 * true runs the subclass's `activate` and keeps the function it returns, which is called when the
 * tab becomes inactive again. Requests to come to the front or to close go to the window's tabs.
 */
import { computed, makeObservable, observable } from 'mobx';
import type { ReactNode } from 'react';
import type { IconDescription } from '../icon/icon.tsx';
import { tellFailure } from '../toast/tell-failure.ts';
import type { ITab } from './tab.ts';
import { getTabs } from './window-tabs.ts';

/** What most tabs have in common. A tab that has commands or keys binds them in `activate`, which returns how to let go. */
export abstract class BaseTab implements ITab {
    abstract readonly id: string;
    abstract readonly title: ReactNode;
    readonly permanent: boolean = true;
    #isActive = observable.box(false);
    #deactivate: (() => void) | void = undefined;

    constructor() {
        makeObservable(this, { active: computed });
    }

    get titleStr(): string {
        return String(this.title);
    }

    get icon(): IconDescription {
        return '';
    }

    get category(): ITab['category'] {
        return 'none';
    }

    get active(): boolean {
        return this.#isActive.get();
    }

    /**
     * Setting the same value again does nothing, so `activate` does not bind twice. The flag
     * changes first, so `activate` already reads `active` as true.
     */
    set active(active: boolean) {
        if (active === this.#isActive.get()) return;
        this.#isActive.set(active);
        if (active) this.#deactivate = this.activate();
        else this.#deactivate?.();
    }

    makeActive(): void {
        getTabs().makeActive(this);
    }

    abstract render(): ReactNode;

    protected activate(): (() => void) | void {}
}

export abstract class ClosableTab extends BaseTab {
    close(): void {
        void tellFailure(() => getTabs().closeTab(this));
    }
}
