/*
 * Holds one measurement of a stack: its settings live in the controller's model and are looked up
 * by id, while the last result and its state live here. Setters write to the model and mark the
 * result dirty. The controller then calls refreshResult, which finds the samples that the input
 * lines share in the interval, runs the function on them and keeps what it returns.
 */
import { makeObservable, observable, observableRef, runInAction } from 'mobx';
import { clamp } from '../../../base/common/numbers.ts';
import type { MeasurementFunctionDescriptor, MeasurementParameter } from '../../common/measurements/measurement-functions.ts';
import type { MeasuredResult } from '../../common/measurements/packed-result.ts';
import type { ChartWaveform } from '../stack/line-controller.ts';
import { measurementFunctions } from './measurement-registry.ts';
import type { MeasurementsController } from './measurements-controller.ts';
import type { MeasurementDefinition } from './measurements-model.ts';
import { type MeasuredRange, runMeasurement } from './run-measurement.ts';

/** On the x axis; x1 is the smaller. */
export interface MeasuredInterval {
    /**
     * Multiplied by the samplingRate of a line, it gives a position among its samples.
     */
    x1: number;
    x2: number;
}

/** A measurement of a stack of charts, with its last result. */
export class Measurement {
    /** The result, if there is any, doesn't belong to what is set now. */
    dirty = true;
    isRunning = false;
    /**
     * Stays while a new run is under way and after one that fails, so an old result can still be
     * shown as dirty.
     */
    result: MeasuredResult | undefined;

    constructor(
        readonly controller: MeasurementsController,
        readonly id: string
    ) {
        // Only these three fields are observable here. The getters below are worked out on each
        // read, and an observer follows whatever observables they touch.
        makeObservable(this, { dirty: observable, isRunning: observable, result: observableRef });
    }

    get definition(): MeasurementDefinition {
        // The fallback lets the getters still answer once the model has dropped this id. Its empty
        // function id is then also the name.
        return this.controller.model.measurements.find(({ measurementId }) => measurementId === this.id) ?? { measurementId: this.id, measurementFunctionId: '' };
    }

    /** Nothing when no extension that is there offers it. */
    get measurementFunction(): MeasurementFunctionDescriptor | undefined {
        return measurementFunctions.get(this.definition.measurementFunctionId);
    }

    get namePrefix(): string {
        return this.measurementFunction?.name ?? this.definition.measurementFunctionId;
    }

    /** Measurements of the same function are numbered. */
    get name(): string {
        // Two measurements with the prefix "Mean" are called "Mean 1" and "Mean 2"; when one is
        // removed, the other is plain "Mean" again.
        const same = this.controller.measurements.filter(({ namePrefix }) => namePrefix === this.namePrefix);
        return same.length > 1 ? `${this.namePrefix} ${same.indexOf(this) + 1}` : this.namePrefix;
    }

    get arity(): number {
        return this.measurementFunction?.arity ?? 1;
    }

    get resultType(): 'value' | 'chart' {
        return this.measurementFunction?.resultType ?? 'value';
    }

    get parametersDescription(): MeasurementParameter[] {
        return this.measurementFunction?.parametersDescription ?? [];
    }

    get parameters(): Record<string, unknown> {
        const defaults = this.parametersDescription.flatMap(({ name, defaultValue }) => (defaultValue !== undefined ? [[name, defaultValue]] : []));
        // Stored parameters replace the defaults as a whole and aren't merged with them. This
        // works because setParameter stores the full set, defaults included, with the first
        // change.
        return this.definition.parameters ?? Object.fromEntries(defaults);
    }

    /** The lines that are measured. */
    get inputs(): number[] {
        const { chartIndex = 0, chartIndexes } = this.definition;
        return this.arity === 1 ? [chartIndex] : (chartIndexes ?? Array.from({ length: this.arity }, (_, index) => index));
    }

    get chartPanelTitle(): string {
        const { lineControllers } = this.controller.chartsController;
        const isKnown = this.arity > 1 || lineControllers[this.inputs[0]!] !== undefined;
        // The lines are named only if there are several to tell apart, and a single input must
        // still exist.
        if (lineControllers.length < 2 || !isKnown) return this.name;
        return `${this.name} (${this.inputs.map(index => lineControllers[index]?.label ?? '').join(', ')})`;
    }

    setInput(position: number, line: number): void {
        // Makes a copy, so the array in the model isn't changed in place. A position outside the
        // inputs throws a RangeError.
        const inputs = this.inputs.with(position, line);
        this.change(this.arity === 1 ? { chartIndex: line } : { chartIndexes: inputs });
    }

    setParameter(name: string, value: unknown): void {
        this.change({ parameters: { ...this.parameters, [name]: value } });
    }

    private change(changes: Partial<MeasurementDefinition>): void {
        // Both changes are one action, so no reaction sees the new settings next to a result that
        // still counts as current.
        runInAction(() => {
            this.controller.model.change(this.id, changes);
            this.dirty = true;
        });
    }

    /** Stays dirty when there is nothing to measure, and when something has changed meanwhile. */
    async refreshResult(interval: MeasuredInterval): Promise<void> {
        const { measurementFunction, inputs, parameters } = this;
        // A line that is missing or has no samples yet drops out here, which the comparison of
        // lengths in the next step notices.
        const waveforms = inputs.flatMap(index => this.controller.chartsController.lineControllers[index]?.getWaveformModel() ?? []);
        const range = waveforms.length === inputs.length ? commonRange(waveforms, interval) : undefined;
        if (!measurementFunction || !range) return;
        // Dirty is cleared before the run, not after it: a change made during the await sets it
        // again, and the late result then counts as outdated.
        runInAction(() => Object.assign(this, { isRunning: true, dirty: false }));
        try {
            const result = await runMeasurement(measurementFunction, range, waveforms, parameters);
            runInAction(() => (this.result = result));
        } catch (error) {
            // The earlier result stays but is dirty again, so another refresh tries once more. The
            // error goes on to the controller, which collects it.
            runInAction(() => (this.dirty = true));
            throw error;
        } finally {
            runInAction(() => (this.isRunning = false));
        }
    }
}

/** The samples that all waveforms have in the interval. */
function commonRange(waveforms: readonly ChartWaveform[], { x1, x2 }: MeasuredInterval): MeasuredRange | undefined {
    // Rounds outwards and includes both ends. With 10 samples per unit and a length of 100, the
    // interval from 0.25 to 0.5 gives first 2 and end 6, so samples 2 to 5. An interval from 20 on
    // gives 100 for both, which leaves a count of 0 and so no range.
    const ranges = waveforms.map(({ length, samplingRate }) => ({
        first: clamp(Math.floor(x1 * samplingRate), 0, length),
        end: clamp(Math.ceil(x2 * samplingRate), 0, length - 1) + 1
    }));
    // The latest start and the earliest end bound what all lines have. A count of zero or less
    // means that they share nothing.
    const first = Math.max(...ranges.map(range => range.first));
    const count = Math.min(...ranges.map(range => range.end)) - first;
    return count > 0 ? { xStartValue: x1, xStartIndex: first, xNumSamples: count } : undefined;
}
