/*
 * Stores which part of a flow was in view under a key made of project file and flow, and checks
 * its shape when reading it back.
 */
import type { Point } from '../../../pages/common/drawing/transform.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { isNumber, isRecord, readViewState, writeViewState } from '../../../ui/browser/view-state.ts';

/** What part of a flow was in view. */
export interface RememberedView {
    translate: Point;
    scale: number;
}

const isPoint = (value: unknown): value is Point => isRecord(value) && isNumber(value.x) && isNumber(value.y);
/**
 * A scale of 0 or below is refused, so what recallView returns can be divided by.
 */
const isView = (value: unknown): value is RememberedView => isRecord(value) && isPoint(value.translate) && isNumber(value.scale) && value.scale > 0;

const keyOf = (flow: Flow) => `flow-state/${getProjectStore(flow).filePath ?? ''}/${flow.objID}`;

export const rememberView = (flow: Flow, view: RememberedView): void => writeViewState(keyOf(flow), view);

/**
 * Undefined passes the check as well, because it is the default for a flow without a stored view.
 */
export const recallView = (flow: Flow): RememberedView | undefined =>
    readViewState(keyOf(flow), (value): value is RememberedView | undefined => value === undefined || isView(value), undefined);
