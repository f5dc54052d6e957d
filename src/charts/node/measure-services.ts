/*
 * Runs a built-in measurement function on samples from shared memory. The handler finds the
 * function by its id, opens every input, puts them into one task and answers with what is packed
 * from that task.
 */
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { measure } from './measure.ts';
import { BUILT_IN_FUNCTIONS } from '../common/measurements/measurement-functions.ts';
import type { MeasurementInput, MeasurementTask } from '../common/measurements/measurement-task.ts';
import { packResult } from '../common/measurements/packed-result.ts';
import { initValuesAccesor } from '../common/samples/waveform-model.ts';

export const measureServices: WorkerService[] = [
    implement(measure, ({ functionId, inputs, ...given }) => {
        const script = BUILT_IN_FUNCTIONS.find(({ id }) => id === functionId);
        if (!script) throw new Error(`There is no measurement "${functionId}"`);
        const opened = inputs.map(({ bytes, description, samplingRate, valueUnit }): MeasurementInput => {
            const values = new Uint8Array(bytes);
            // Rows of a data log without samples answer with the nearest valid row, so a function
            // meets fewer gaps than the CSV text shows.
            const { value } = initValuesAccesor({ ...description, values }, true);
            return { values, samplingRate, valueUnit, getSampleValueAtIndex: value };
        });
        // The first input also stands in the task itself. `inputs` is filled only from two on: a
        // single one gives an empty list.
        const task: MeasurementTask = { ...given, ...opened[0]!, inputs: opened.length > 1 ? opened : [] };
        // The return value isn't used: the result is packed from the task.
        script.measure(task);
        return packResult(task);
    })
];
