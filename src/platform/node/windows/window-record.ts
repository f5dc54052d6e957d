import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { WindowCommand } from '../../common/windows/window-commands.ts';
import { windowCommandEvent } from '../../common/windows/window-commands.ts';
import { INITIAL_CONTENT_STATE, windowPageService, type WindowContentState } from '../../common/windows/windows-service.ts';
import type { DesktopWindow } from '../desktop/desktop-window.ts';
import type { PageConnection } from '../messages/pages.ts';

/** A page may be busy for so long before it counts as hanging. */
export const PATIENCE = 10_000;

/** How often pages are asked whether they hang. */
const PAUSE = 2000;

/** Whoever ends the application because a page stands still may not wait until it counts as hanging. */
const SUSPICION = 3000;

/** What a page leaves when it closes is sent at once. */
const FAREWELL = 500;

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
    /** Called with the tab that is shown when the page stands still, and with nothing when it goes on. */
    onStandstill = (_tabId: string | undefined): void => {};
    #standsStill = false;
    #activeTabId: string | undefined;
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
            const answer = page.client(windowPageService).isResponding().catch(() => {});
            if (await hasNoAnswerWithin(SUSPICION, answer)) {
                this.#setStandstill(true);
                void answer.then(() => this.page === page && this.#setStandstill(false));
            }
            const { window } = this;
            if (!window || !(await hasNoAnswerWithin(PATIENCE, answer))) continue;
            await window.letGo();
            await answer;
            await window.takeBack();
        }
    }

    #setStandstill(standsStill: boolean): void {
        this.#standsStill = standsStill;
        this.onStandstill(standsStill ? this.#activeTabId : undefined);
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
