import { HUNG_TAB_KEY, HUNG_THINGS_KEY } from '../../common/settings/kept-view-state.ts';
import type { KeptViewState } from '../settings/keep-view-state.ts';
import type { WindowRegistry } from './window-registry.ts';

/** Of what was deleted nobody asks any more. */
const MOST = 200;

/** Remembers what a page stands still with, until it goes on: the next one passes that over. */
export function rememberStandstills(registry: WindowRegistry, viewState: KeptViewState): void {
    let suspects: readonly string[] = [];
    registry.onStandstill = standstill => {
        viewState.keep(HUNG_TAB_KEY, standstill?.tabId ?? null);
        const others = readList(viewState.texts[HUNG_THINGS_KEY]).filter(id => !suspects.includes(id));
        suspects = standstill?.things ?? [];
        const all = [...new Set([...others, ...suspects])].slice(-MOST);
        viewState.keep(HUNG_THINGS_KEY, all.length > 0 ? JSON.stringify(all) : null);
    };
    registry.onCrash = standstill => {
        registry.onStandstill(standstill);
        // No page goes on after that.
        suspects = [];
    };
}

function readList(text: string | undefined): string[] {
    const list: unknown = text === undefined ? [] : JSON.parse(text);
    return Array.isArray(list) ? list : [];
}
