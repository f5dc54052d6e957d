/*
 * Describes the value axis of a data log chart from the columns that share it. Unit, range and
 * kind are taken from the first column, so the caller has to group columns that agree in these,
 * and labels are collected from all of them.
 */
import { capitalize } from '../../../base/common/text.ts';
import type { Unit } from '../../../base/common/unit.ts';
import { type IAxisModel, newDynamicZoom, newFixedZoom } from '../../../charts/browser/axes/axis-model.ts';
import { DataType } from '../../../charts/common/samples/waveform-formats.ts';
import type { DlogYAxis } from '../../common/dlog/decode-dlog.ts';
import { dlogUnitToBrivonUnit } from '../../common/dlog/dlog-units.ts';

/** What is shown of a quantity whose range isn't known. */
const USUAL_MAXIMUM: Partial<Record<string, number>> = { voltage: 40, current: 5 };
const OTHER_MAXIMUM = 200;

export function columnLabel({ label, channelIndex, dlogUnit }: DlogYAxis): string {
    // An empty label counts as none. Channel indices start at 0, so the first voltage channel is
    // called 'Channel 1 Voltage'.
    return label || `Channel ${channelIndex + 1} ${capitalize(dlogUnitToBrivonUnit(dlogUnit).name)}`;
}

/** The value axis that some columns of a data log share: they have the same unit and range. */
export class DlogWaveformAxisModel implements IAxisModel {
    readonly dynamic = newDynamicZoom();
    readonly fixed = newFixedZoom();
    readonly unit: Unit;
    readonly minValue: number;
    readonly maxValue: number;
    readonly defaultFrom: number;
    readonly defaultTo: number;
    readonly isDigital: boolean;
    readonly semiLogarithmic: IAxisModel['semiLogarithmic'];
    readonly label: string;
    readonly labelLines: IAxisModel['labelLines'];
    readonly color: string;
    readonly colorInverse: string;

    constructor(columns: readonly { yAxis: DlogYAxis; color: string; colorInverse: string }[], isLogarithmic: boolean) {
        // There must be at least one column, which the cast asserts: an empty list would fail
        // here.
        const [{ yAxis, color, colorInverse }] = columns as [(typeof columns)[number]];
        const { range } = yAxis;
        this.unit = dlogUnitToBrivonUnit(yAxis.dlogUnit);
        // Shifts values so that the minimum becomes 1, whose logarithm is 0. With a range from 0
        // to 99 the offset is 1, and the axis runs from 0 to log10(100) = 2.
        const logOffset = 1 - (range?.min ?? 0);
        this.semiLogarithmic = isLogarithmic ? { a: 0, b: -logOffset } : undefined;
        const max = range?.max ?? USUAL_MAXIMUM[this.unit.name] ?? OTHER_MAXIMUM;
        this.minValue = this.defaultFrom = isLogarithmic ? 0 : (range?.min ?? 0);
        this.maxValue = this.defaultTo = isLogarithmic ? Math.log10(logOffset + max) : max;
        this.isDigital = yAxis.dataType === DataType.DATA_TYPE_BIT;
        this.labelLines = columns.map(column => ({ text: columnLabel(column.yAxis), color: column.color, colorInverse: column.colorInverse }));
        this.label = this.labelLines.map(({ text }) => text).join(', ');
        // No single line's colour would suit a shared axis, so it gets a neutral one.
        this.color = columns.length > 1 ? '#fff' : color;
        this.colorInverse = columns.length > 1 ? '#333' : colorInverse;
    }
}
