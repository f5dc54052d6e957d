/*
 * Keeps the folded state beside the elements, in one observable box for each. Folding therefore
 * changes nothing in the element, and only what reads its box is drawn again.
 */
import { type IObservableValue, observable, runInAction } from 'mobx';
import type { PropertyInfo } from '../../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';

/** Which elements of lists are folded: remembered for as long as the elements are there. */
const folded = new WeakMap<QelObject, IObservableValue<boolean>>();

/**
 * The default counts only when the box is made; afterwards the remembered state wins.
 */
function stateOf(element: QelObject, isFolded: boolean): IObservableValue<boolean> {
    let state = folded.get(element);
    if (!state) folded.set(element, (state = observable.box(isFolded)));
    return state;
}

export const isElementFolded = (element: QelObject, { showArrayCollapsedByDefaultInPropertyGrid: isFolded = false }: PropertyInfo): boolean =>
    stateOf(element, isFolded).get();

export function foldElements(elements: readonly QelObject[], isFolded: boolean): void {
    // One action for all, so observers react once and not after each element.
    runInAction(() => elements.forEach(element => stateOf(element, isFolded).set(isFolded)));
}
