import { computed, compareStructural, makeObservable, observableRef, reaction, runInAction } from 'mobx';
import { messageOf } from '../../../base/common/error-message.ts';
import { guid } from '../../../base/common/guid.ts';
import type { MeasurementFunctionDescriptor } from '../../common/measurements/measurement-functions.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { type MeasuredInterval, Measurement } from './measurement.ts';
import { followExtensions } from './extension-functions.ts';
import { measurementFunctions } from './measurement-registry.ts';
import type { MeasurementsModel } from './measurements-model.ts';

/** The measurements of a stack. They are taken when the user asks for it: until then, what has changed makes them dirty. */
export class MeasurementsController {
    measurements: readonly Measurement[] = [];
    /** Of the last results. */
    private measuredInterval: MeasuredInterval | undefined;
    private readonly stops: (() => void)[];

    constructor(
        readonly chartsController: ChartsController,
        readonly model: MeasurementsModel
    ) {
        followExtensions();
        makeObservable(this, { measurements: observableRef, chartMeasurements: computed });
        this.stops = [
            reaction(
                () => model.measurements.map(({ measurementId }) => measurementId),
                ids => this.follow(ids),
                { fireImmediately: true, equals: compareStructural }
            ),
            reaction(
                () => (chartsController.xAxisController.isAnimationActive ? undefined : this.calcMeasurementsInterval()),
                interval => interval && !compareStructural(interval, this.measuredInterval) && this.markDirty()
            )
        ];
    }

    /** Between the rulers or, without them, what is shown. */
    calcMeasurementsInterval(): MeasuredInterval {
        const rulers = this.chartsController.rulersController?.rulersModel;
        if (rulers?.xAxisRulersEnabled) return { x1: Math.min(rulers.x1, rulers.x2), x2: Math.max(rulers.x1, rulers.x2) };
        const { from, to } = this.chartsController.xAxisController;
        return { x1: from, x2: to };
    }

    get refreshRequired(): boolean {
        return this.measurements.some(({ dirty }) => dirty);
    }

    /** The samples may still be on their way. */
    get hasSamples(): boolean {
        return this.chartsController.lineControllers.some(line => line.getWaveformModel() !== undefined);
    }

    /** Those that give another chart. */
    get chartMeasurements(): Measurement[] {
        return this.measurements.filter(({ resultType }) => resultType === 'chart');
    }

    /** A function without parameters gives the same again on a single chart. */
    get addableFunctions(): MeasurementFunctionDescriptor[] {
        const charts = this.chartsController.chartControllers.length;
        const isUsed = (id: string) => this.measurements.some(({ definition }) => definition.measurementFunctionId === id);
        return [...measurementFunctions.values()]
            .filter(({ id, arity = 1, parametersDescription }) => arity <= charts && !(charts === 1 && !parametersDescription && isUsed(id)))
            .sort((a, b) => a.name.localeCompare(b.name));
    }

    add(functionId: string): void {
        this.model.add(guid(), functionId);
    }

    /** One that fails, as the code of an extension may, keeps back no other. */
    async refreshResults(): Promise<void> {
        const interval = (this.measuredInterval = this.calcMeasurementsInterval());
        const failures: string[] = [];
        for (const measurement of this.measurements)
            if (measurement.dirty) await measurement.refreshResult(interval).catch(error => failures.push(`${measurement.name}: ${messageOf(error)}`));
        if (failures.length > 0) throw new Error(failures.join('\n'));
    }

    destroy(): void {
        for (const stop of this.stops) stop();
    }

    /** Measurements that are still there keep their results. */
    private follow(ids: readonly string[]): void {
        const known = new Map(this.measurements.map(each => [each.id, each]));
        runInAction(() => (this.measurements = ids.map(id => known.get(id) ?? new Measurement(this, id))));
    }

    private markDirty(): void {
        runInAction(() => this.measurements.forEach(measurement => (measurement.dirty = true)));
    }
}
