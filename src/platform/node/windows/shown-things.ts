import type { ShownStage } from '../../common/windows/shown-things.ts';

/** What was shown for longer than this is hardly the reason why a page stands still now, in milliseconds. */
const RECENT = 5000;

interface Thing {
    stage: ShownStage;
    since: number;
    tabId: string | undefined;
}

/** What a page shows of what could stop it. */
export class ShownThings {
    #things = new Map<string, Thing>();

    change({ id, stage }: { id: string; stage: ShownStage }, tabId: string | undefined): void {
        if (stage === 'gone') this.#things.delete(id);
        else this.#things.set(id, { stage, since: performance.now(), tabId });
    }

    clear(): void {
        this.#things.clear();
    }

    /**
     * With which of them the page has stood still since a moment: the one that was being drawn, those that were about to appear, those that
     * had just come or, when there are none of these, all in the active tab.
     */
    findSuspects(moment: number, tabId: string | undefined): string[] {
        const shown = [...this.#things].filter(([, thing]) => thing.tabId === tabId);
        const groups = [
            shown.filter(([, { stage }]) => stage === 'drawing'),
            shown.filter(([, { stage }]) => stage === 'drawn'),
            shown.filter(([, { since }]) => since > moment - RECENT),
            shown
        ];
        return (groups.find(({ length }) => length > 0) ?? []).map(([id]) => id);
    }
}
