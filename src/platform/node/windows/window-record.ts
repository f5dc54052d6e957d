import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { WindowCommand } from '../../common/windows/window-commands.ts';
import { windowCommandEvent } from '../../common/windows/window-commands.ts';
import { INITIAL_CONTENT_STATE, windowPageService, type WindowContentState } from '../../common/windows/windows-service.ts';
import type { ShownStage } from '../../common/windows/shown-things.ts';
import type { DesktopWindow } from '../desktop/desktop-window.ts';
import type { PageConnection } from '../messages/pages.ts';
import { ShownThings } from './shown-things.ts';

/** A page may be busy for so long before it counts as hanging. */
export const PATIENCE = 10_000;

/** How often pages are asked whether they hang. */
const PAUSE = 2000;

/** Whoever ends the application because a page stands still may not wait until it counts as hanging. */
const SUSPICION = 3000;

/** What a page leaves when it closes is sent at once. */
const FAREWELL = 500;

/** With what a page stands still. */
export interface Standstill {
    tabId: string | undefined;
    /** What `GuardShown` has told of. */
    things: readonly string[];
}

/** An open window and what it has told of its content. Both outlive a reload of the page. */
export class WindowRecord {
    readonly id: string;
    readonly url: string;
    /** Absent until the window is there, and for a tab of the user's own browser. */
    window: DesktopWindow | undefined;
    page: PageConnection | undefined;
    state: WindowContentState = INITIAL_CONTENT_STATE;
    /** True for the one window that last had the focus. */
    focused = false;
    /** Unset while no tab is active. */
    activeTabType: string | undefined = undefined;
    /** Called with what is shown when the page stands still, and with nothing when it goes on. */
    onStandstill = (_standstill: Standstill | undefined): void => {};
    /** Called with what was shown when the page crashed. */
    onCrash = (_standstill: Standstill): void => {};
    #standsStill = false;
    #activeTabId: string | undefined;
    #shownThings = new ShownThings();
    #isStarted = false;
    #early: WindowCommand[] = [];

    constructor(id: string, url: string) {
        this.id = id;
        this.url = url;
        makeObservable(this, { state: observableRef, focused: observable, activeTabType: observable });
    }

    /** Commands wait until the page has started. */
    send(command: WindowCommand): void {
        if (this.page && this.#isStarted) this.page.emit(windowCommandEvent, command);
        else this.#early.push(command);
    }

    connected(page: PageConnection): void {
        this.page = page;
        this.#isStarted = this.#standsStill = false;
        this.#shownThings.clear();
        page.own(() => {
            if (this.page === page) this.page = undefined;
        });
        // It fails only when the window has gone.
        this.#watch(page).catch(() => {});
    }

    /** The page begins with what its window was opened for. What was asked for since then comes after that. */
    pageStarted(begin = () => {}): void {
        this.#isStarted = true;
        begin();
        for (const command of this.#early.splice(0)) this.send(command);
    }

    /** A page that is gone, broken or hangs can't be asked, and so agrees. One whose question fails keeps its window. */
    async mayClose(): Promise<boolean> {
        const { page, window } = this;
        if (!page || window?.isCrashed) return true;
        try {
            const service = page.client(windowPageService);
            const [answer, hangs] = [service.beforeClose(), hasNoAnswerWithin(PATIENCE, service.isResponding())];
            return await Promise.race([answer, hangs.then(isHanging => isHanging || answer)]);
        } catch (error) {
            // A page that is still loading can't answer yet, and has nothing to lose.
            if (this.page !== page || window?.isCrashed || !this.#isStarted) return true;
            console.error('A window could not be asked whether it may close:', error);
            return false;
        }
    }

    /** Nobody has refused. A page that doesn't answer has nothing to leave. */
    async closes(): Promise<void> {
        if (!this.page || this.#standsStill || this.window?.isCrashed) return;
        await hasNoAnswerWithin(FAREWELL, this.page.client(windowPageService).closing()).catch(() => {});
    }

    /** While the page hangs, its window is let go of, so that the user can close it. */
    async #watch(page: PageConnection): Promise<void> {
        while (this.page === page) {
            await new Promise(resolve => setTimeout(resolve, PAUSE).unref());
            // A page that can't answer yet doesn't hang either.
            const asked = performance.now();
            const answer = page.client(windowPageService).isResponding().catch(() => {});
            if (await hasNoAnswerWithin(SUSPICION, answer)) {
                this.#standsStill = true;
                this.onStandstill(this.#describeStandstill(asked));
                void answer.then(() => this.page === page && this.#goesOn());
            }
            const { window } = this;
            if (!window || !(await hasNoAnswerWithin(PATIENCE, answer))) continue;
            await window.letGo();
            await answer;
            await window.takeBack();
        }
    }

    #goesOn(): void {
        this.#standsStill = false;
        this.onStandstill(undefined);
    }

    /** To be called as soon as that is known. */
    crashed(): void {
        this.onCrash(this.#describeStandstill(performance.now()));
    }

    #describeStandstill(moment: number): Standstill {
        return { tabId: this.#activeTabId, things: this.#shownThings.findSuspects(moment, this.#activeTabId) };
    }

    thingChanged(thing: { id: string; stage: ShownStage }): void {
        this.#shownThings.change(thing, this.#activeTabId);
    }

    tabsChanged(tabs: readonly { id: string; active: boolean }[]): void {
        const active = tabs.find(tab => tab.active);
        this.#activeTabId = active?.id;
        runInAction(() => (this.activeTabType = active && tabTypeOf(active.id)));
    }
}

function hasNoAnswerWithin(time: number, answer: Promise<unknown>): Promise<boolean> {
    return new Promise((resolve, reject) => {
        const timer = setTimeout(() => resolve(true), time);
        answer.then(() => resolve(false), reject).finally(() => clearTimeout(timer));
    });
}

function tabTypeOf(id: string): string {
    if (id.startsWith('PROJECT_TAB_')) return 'project';
    if (id.startsWith('RUN_PROJECT_TAB_')) return 'run-project';
    return /^\d+$/.test(id) ? 'instrument' : id;
}
