import { action, makeObservable, observable, observableRef, observableStruct, toJS } from 'mobx';
import { type DynamicZoom, type FixedZoom, newDynamicZoom, newFixedZoom } from '../../../charts/browser/axes/axis-model.ts';
import type { IViewOptions } from '../../../charts/browser/options/view-options.ts';
import { newAxesLines } from '../../../charts/common/new-axes-lines.ts';
import { countPoints, type EnvelopeData, type ListColumn, type ListType, type TableData } from '../../common/list-data.ts';
import type { ListRow } from '../../common/lists-store.ts';

export type ListViewOptions = Pick<IViewOptions, 'axesLines' | 'showAxisLabels' | 'showZoomButtons'>;

const DEFAULT_VIEW_OPTIONS: ListViewOptions = {
    axesLines: newAxesLines({
        x: [0.01, 0.1, 1, 10],
        y: [
            [0.1, 1, 10],
            [0.01, 0.1, 1]
        ]
    }),
    showAxisLabels: true,
    showZoomButtons: true
};

interface ListAxis {
    dynamic: DynamicZoom;
    fixed: FixedZoom;
}

const AXES = ['timeAxis', 'voltageAxis', 'currentAxis'] as const;
type AxisName = (typeof AXES)[number];

/** Fields of a list's record. Those of its data are changed one by one. */
export type ListChanges = Partial<Pick<ListRow, 'name' | 'description' | 'modifiedAt' | 'data'>>;

export type ListRecord = Pick<ListRow, 'id' | 'type' | 'data'> & ListChanges;

/** A stored list as views show it. `data` is never changed in place: `applyChanges` puts another in its place. */
export abstract class BaseList<Data extends TableData | EnvelopeData = TableData | EnvelopeData> {
    abstract readonly type: ListType;
    readonly kind = 'list';
    readonly id: string;
    name = '';
    description = '';
    modifiedAt: Date | null = null;
    data: Data;
    viewOptions = DEFAULT_VIEW_OPTIONS;
    /** The zoom of the charts. It's stored with the next change. */
    readonly axes: Record<AxisName, ListAxis>;

    constructor({ id, ...record }: ListRecord, empty: Data) {
        const newAxis = () => ({ dynamic: newDynamicZoom(), fixed: newFixedZoom() });
        this.id = id;
        this.data = empty;
        this.axes = { timeAxis: newAxis(), voltageAxis: newAxis(), currentAxis: newAxis() };
        makeObservable(this, {
            name: observable,
            description: observable,
            modifiedAt: observableRef,
            data: observableRef,
            viewOptions: observableStruct,
            applyChanges: action
        });
        this.applyChanges(record);
    }

    /** The time from the first step to the last. */
    abstract getMaxTime(): number;
    /** All values of a column. */
    abstract valuesOf(column: 'voltage' | 'current'): readonly number[];

    /** A record for the store, as the list begins its life there. */
    toJS(): Omit<ListRecord, 'id'> {
        const { name, description, modifiedAt, type, data, viewOptions } = this;
        return { name, description, modifiedAt, type, data: { viewOptions: toJS(viewOptions), ...data } };
    }

    toJSON(): ListRecord {
        const record = this.toJS();
        return { id: this.id, ...record, data: { ...record.data, ...toJS(this.axes) } };
    }

    /** What is stored when the list has been edited: it is newer than before, also after a date by the clock of an instrument that is ahead. */
    toStored(): ListRecord {
        return { ...this.toJSON(), modifiedAt: new Date(Math.max(Date.now(), Number(this.modifiedAt) + 1000)) };
    }

    applyChanges({ name, description, modifiedAt, data }: ListChanges): void {
        if (name !== undefined) this.name = name;
        if (description !== undefined) this.description = description ?? '';
        if (modifiedAt !== undefined) this.modifiedAt = modifiedAt && new Date(modifiedAt);
        if (!data) return;
        const known = Object.keys(this.data).filter(key => data[key] !== undefined);
        if (known.length > 0) this.data = { ...this.data, ...Object.fromEntries(known.map(key => [key, data[key]])) };
        if (data['viewOptions']) this.viewOptions = { ...this.viewOptions, ...data['viewOptions'] };
        for (const name of AXES) {
            // Old records have another name for it.
            const stored = (data[name] ?? data[`${name}Model`]) as Partial<ListAxis> | undefined;
            Object.assign(this.axes[name].dynamic, stored?.dynamic);
            Object.assign(this.axes[name].fixed, stored?.fixed);
        }
    }
}

export class TableList extends BaseList<TableData> {
    readonly type = 'table';

    constructor(record: ListRecord) {
        super(record, createEmptyTableListData());
    }

    get numPoints(): number {
        return countPoints(this.data);
    }

    getMaxTime(): number {
        const { dwell } = this.data;
        const held = (dwell.at(-1) ?? 0) * (this.numPoints - dwell.length);
        return dwell.reduce((sum, time) => sum + time, held);
    }

    valuesOf(column: ListColumn): readonly number[] {
        return this.data[column];
    }
}

export class EnvelopeList extends BaseList<EnvelopeData> {
    readonly type = 'envelope';

    constructor(record: ListRecord) {
        super(record, { duration: 1, numSamples: 256, voltage: [], current: [] });
    }

    getMaxTime(): number {
        const { duration, voltage, current } = this.data;
        return Math.max(duration, ...voltage.map(({ time }) => time), ...current.map(({ time }) => time));
    }

    valuesOf(column: 'voltage' | 'current'): readonly number[] {
        return this.data[column].map(({ value }) => value);
    }
}

export const createEmptyTableListData = (): TableData => ({ dwell: [], voltage: [], current: [] });

export const createListObject = (record: ListRecord): TableList | EnvelopeList => (record.type === 'table' ? new TableList(record) : new EnvelopeList(record));

/** A list that isn't stored. */
export const createTableListFromData = (data: TableData): TableList => new TableList({ id: '', type: 'table', data: { ...data } });
