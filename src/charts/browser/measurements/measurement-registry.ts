import { observable, runInAction } from 'mobx';
import { BUILT_IN_FUNCTIONS, type MeasurementFunctionDescriptor } from '../../common/measurements/measurement-functions.ts';

const functions = observable.map<string, MeasurementFunctionDescriptor>(
    BUILT_IN_FUNCTIONS.map(each => [each.id, each]),
    { deep: false }
);

/** What can be measured on charts, by its id. */
export const measurementFunctions: ReadonlyMap<string, MeasurementFunctionDescriptor> = functions;

/** Adds functions of an extension. Answers the way to take them back. */
export function registerMeasurementFunctions(added: readonly MeasurementFunctionDescriptor[]): () => void {
    runInAction(() => added.forEach(each => functions.set(each.id, each)));
    return () => runInAction(() => added.forEach(each => functions.get(each.id) === each && functions.delete(each.id)));
}
