/*
 * Gives modules under test a connected page and observable mirrors, both working on one map, so
 * that a patch arriving at the page changes the very object that a module holds.
 */
import { observable, runInAction } from 'mobx';
import type { MirrorContract } from '../../../common/messages/contract.ts';
import type { Pages } from '../../messages/pages.ts';
import { ConnectedPage } from './connected-page.ts';

/** Stands for `platform/browser/messages/main-process.ts` where the modules of pages work in the process of a test. */
export function createMainProcessModule(pages: Pages) {
    const mirrors = new Map<string, object>();
    const mirror = ({ mirror, initial }: MirrorContract<object>) => {
        // `initial` counts only for the first call with a name; later calls get the same object.
        if (!mirrors.has(mirror)) mirrors.set(mirror, observable.object({ ...initial }, {}, { deep: false }));
        return mirrors.get(mirror)!;
    };
    class Page extends ConnectedPage {
        protected override changeMirror(name: string, patch: object): void {
            // In one action, so observers react once to the whole patch.
            runInAction(() => Object.assign(mirror({ mirror: name, initial: {} }), patch));
        }
    }
    return { mainProcess: new Page(pages), mirror };
}
