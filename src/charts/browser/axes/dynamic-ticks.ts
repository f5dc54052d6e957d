import { clamp, roundNumber } from '../../../base/common/numbers.ts';
import { type AxisTick, dropRepeatedLabels, type LabelledAxis, labelOf, minLabelSpacing } from './axis-tick.ts';

/** Lines that lie closer together aren't drawn; from there to here they fade in. */
const MIN_LINE_SPACING = 4;
const FULL_LINE_SPACING = 400;

/** What ticks are made from. */
export interface TickAxis extends LabelledAxis {
    readonly from: number;
    readonly to: number;
    readonly scale: number;
    /** Ascending. */
    readonly steps: readonly number[];
    readonly isOnBlack: boolean;
    valueToPx(value: number): number;
    toLogScale(value: number): number;
}

/** Lines at round values, of nested levels: the finer ones come when there is room for them. */
export function linearTicks(axis: TickAxis): AxisTick[] {
    let { steps } = axis;
    for (;;) {
        const ticks = addMissingLabels(axis, steps, dropRepeatedLabels(makeLines(axis, steps)));
        const [finest = 1] = steps;
        const finer = roundNumber(finest / 10, 12);
        // What hardly changes is read between the steps that its unit has.
        const isReadable = countLabels(ticks) > 1 || finest * axis.scale < 2 * minLabelSpacing(axis) || finer <= finestStep(axis);
        if (isReadable) return ticks.length > 0 ? ticks : dropRepeatedLabels(endTicks(axis));
        steps = [finer, ...steps];
    }
}

const countLabels = (ticks: readonly AxisTick[]): number => ticks.filter(({ label }) => label !== '').length;

function makeLines(axis: TickAxis, steps: readonly number[]): AxisTick[] {
    const ticks: AxisTick[] = [];
    const addLevel = (low: number, high: number, index: number) => {
        const step = steps[index]!;
        const spacing = step * axis.scale;
        if (low >= high || spacing < MIN_LINE_SPACING || step < finestStep(axis)) return;
        let last = low;
        for (const value of multiples(step, low, high)) {
            const text = spacing >= minLabelSpacing(axis) ? labelOf(axis, value, step) : '';
            const label = spacing >= minLabelSpacing(axis, text) ? text : '';
            ticks.push({ px: axis.valueToPx(value), value, label, ...colors(axis, spacing), allowSnapTo: true, step });
            if (index > 0) addLevel(last, value, index - 1);
            last = value;
        }
        if (index > 0) addLevel(last, high, index - 1);
    };
    addLevel(axis.from, axis.to, steps.length - 1);
    return ticks;
}

/** Steps that are far apart can leave a short axis without labels: then some lines of the next finer level have one. */
function addMissingLabels(axis: TickAxis, steps: readonly number[], ticks: AxisTick[]): AxisTick[] {
    for (const step of steps.toReversed()) {
        if (countLabels(ticks) > 1) break;
        const level = ticks.filter(tick => tick.step === step);
        if (level.length < 2) continue;
        const spacing = minLabelSpacing(axis, labelOf(axis, level.at(-1)!.value, step));
        const each = [1, 2, 5, 10, 20, 50].find(count => count * step * axis.scale >= spacing);
        if (each === undefined) continue;
        for (const tick of level) tick.label = Math.round(tick.value / step) % each === 0 ? labelOf(axis, tick.value, step) : '';
    }
    return dropRepeatedLabels(ticks);
}

/** Even the finest step is longer than what is shown: two labels say where that is. */
function endTicks(axis: TickAxis): AxisTick[] {
    const step = axis.steps[0]!;
    return [Math.ceil(axis.from / step) * step, Math.floor(axis.to / step) * step].map(value => ({
        px: axis.valueToPx(value),
        value,
        label: axis.unit.formatValue(axis.toShown(value)),
        ...colors(axis, FULL_LINE_SPACING),
        allowSnapTo: false
    }));
}

export function logarithmicTicks(axis: TickAxis): AxisTick[] {
    const { steps, unit } = axis;
    const levels: AxisTick[][] = steps.map(() => []);
    const addLevel = (low: number, high: number, index: number) => {
        const step = steps[index]!;
        const first = Math.ceil(low / step) * step;
        // Nothing lies before the first value of the axis.
        const spacing = axis.valueToPx(first) - axis.valueToPx(first - step) || axis.valueToPx(first + step) - axis.valueToPx(first);
        if (low >= high || spacing < MIN_LINE_SPACING || step < finestStep(axis)) return;
        let last = low;
        for (let value = first; value <= high; value += step) {
            levels[index]!.push({ px: axis.valueToPx(value), value, label: '', ...colors(axis, spacing), allowSnapTo: true, step });
            if (index > 0) addLevel(last, value, index - 1);
            last = value;
        }
        if (index > 0) addLevel(last, high, index - 1);
    };
    addLevel(axis.toLogScale(axis.from), axis.toLogScale(axis.to), steps.length - 1);

    const labelled: number[] = [];
    const minSpacing = minLabelSpacing(axis);
    for (const tick of levels.toReversed().flat()) {
        if (labelled.some(px => Math.abs(px - tick.px) < minSpacing)) continue;
        tick.label = unit.formatValue(tick.value);
        labelled.push(tick.px);
    }
    return dropRepeatedLabels(levels.flat().sort((a, b) => a.px - b.px));
}

/** Numbers of this size can't be told apart by less: whoever counted on in such steps would never arrive. */
const finestStep = ({ from, to }: TickAxis): number => Math.max(Math.abs(from), Math.abs(to)) * Number.EPSILON;

/** A range that ends on a line has that line, whatever calculations have left of it. */
function* multiples(step: number, low: number, high: number): Iterable<number> {
    const tolerance = (high - low) * 1e-9;
    const last = Math.floor((high + tolerance) / step);
    for (let count = Math.ceil((low - tolerance) / step); count <= last; count++) yield count * step;
}

function colors({ isOnBlack }: TickAxis, spacing: number): { color: string; textColor: string } {
    const part = (spacing - MIN_LINE_SPACING) / (FULL_LINE_SPACING - MIN_LINE_SPACING);
    const [line, text] = isOnBlack ? ['192, 192, 192', '255, 255, 255'] : ['164, 164, 164', '0, 0, 0'];
    return { color: `rgba(${line}, ${clamp(0.1 + 0.8 * part, 0.1, 0.9).toFixed(3)})`, textColor: `rgba(${text}, ${clamp(0.8 + 0.2 * part, 0.8, 1).toFixed(3)})` };
}
