import { autorun, observable, runInAction, toJS } from 'mobx';
import { isRecord } from '../../../base/common/is-record.ts';
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import { readViewState, writeViewState } from '../../../ui/browser/view-state.ts';

export type RenderAlgorithm = 'avg' | 'minmax' | 'gradually';

export interface GlobalViewOptions {
    enableZoomAnimations: boolean;
    blackBackground: boolean;
    /** How many samples become one column of pixels. */
    renderAlgorithm: RenderAlgorithm;
    /** Editors of lists also show what the instrument makes of the list. */
    showSampledData: boolean;
}

const KEY = 'shared/ui/chart/globalViewOptions';

/** How all charts of this window are drawn; kept for the next start, with whatever else was stored with them. */
export const globalViewOptions: GlobalViewOptions = observable({
    enableZoomAnimations: true,
    blackBackground: false,
    renderAlgorithm: 'minmax',
    showSampledData: false,
    ...readViewState(KEY, isRecord, {})
});

autorun(() => writeViewState(KEY, toJS(globalViewOptions)));

export const setGlobalViewOption = <Name extends keyof GlobalViewOptions>(name: Name, value: GlobalViewOptions[Name]): void =>
    runInAction(() => void (globalViewOptions[name] = value));

/** Whether charts take the colours that were made for a black ground. */
export const isOnBlack = (): boolean => globalViewOptions.blackBackground || isDarkTheme();
