import { makeAutoObservable, toJS } from 'mobx';

/** One measurement, as it is stored. */
export interface MeasurementDefinition {
    measurementId: string;
    measurementFunctionId: string;
    /** Absent until the user changes one. */
    parameters?: Record<string, unknown> | undefined;
    /** The line that is measured, counted over all charts. */
    chartIndex?: number | undefined;
    /** The same for functions with several. */
    chartIndexes?: number[] | undefined;
}

export interface StoredMeasurements {
    measurements?: MeasurementDefinition[];
}

/** The measurements of a stack of charts. Their owner stores them; results are never stored. */
export class MeasurementsModel {
    measurements: MeasurementDefinition[];

    constructor(stored: StoredMeasurements = {}) {
        this.measurements = stored.measurements ?? [];
        makeAutoObservable(this, { toStored: false });
    }

    add(measurementId: string, measurementFunctionId: string): void {
        this.measurements.push({ measurementId, measurementFunctionId });
    }

    remove(measurementId: string): void {
        this.measurements = this.measurements.filter(each => each.measurementId !== measurementId);
    }

    /** Leaves the other members as they are. */
    change(measurementId: string, changes: Partial<MeasurementDefinition>): void {
        Object.assign(this.measurements.find(each => each.measurementId === measurementId) ?? {}, changes);
    }

    toStored(): StoredMeasurements {
        return { measurements: toJS(this.measurements) };
    }
}
