import { type IObservableValue, observable, runInAction } from 'mobx';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';

/** Which elements of lists are folded: remembered for as long as the elements are there. */
const folded = new WeakMap<QelObject, IObservableValue<boolean>>();

function stateOf(element: QelObject): IObservableValue<boolean> {
    let state = folded.get(element);
    if (!state) folded.set(element, (state = observable.box(false)));
    return state;
}

export const isElementFolded = (element: QelObject): boolean => stateOf(element).get();

export function foldElements(elements: readonly QelObject[], isFolded: boolean): void {
    runInAction(() => elements.forEach(element => stateOf(element).set(isFolded)));
}
