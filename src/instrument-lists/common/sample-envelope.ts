import type { EnvelopeData, EnvelopePoint, ListLimits, TableData } from './list-data.ts';

/** A duration that was mistyped mustn't fill the memory. */
const MAX_PIECES = 100_000;

interface Breakpoint {
    time: number;
    voltage: number;
    current: number;
}

/** Turns an envelope into steps that the instrument can go through. Where both curves are level, one step is enough. */
export function sampleEnvelope(envelope: EnvelopeData, limits: ListLimits): TableData {
    const { duration, numSamples, voltage, current } = envelope;
    const times = keepDwells(mergeTimes(voltage, current), limits, duration);
    const [voltageAt, currentAt] = [valuesOf(voltage), valuesOf(current)];
    const breakpoints = cutAt(
        duration,
        times.map(time => ({ time, voltage: voltageAt(time), current: currentAt(time) })),
        { time: duration, voltage: lastValue(voltage), current: lastValue(current) }
    );
    return toSteps(breakpoints, numSamples);
}

/** The times of the points of both curves, each once for every point of one curve that has it. */
function mergeTimes(first: readonly EnvelopePoint[], second: readonly EnvelopePoint[]): number[] {
    const times = [0];
    for (let i = 1, j = 1; i < first.length || j < second.length; ) {
        const time = Math.min(first[i]?.time ?? Infinity, second[j]?.time ?? Infinity);
        times.push(time);
        if (first[i]?.time === time) i++;
        if (second[j]?.time === time) j++;
    }
    return times;
}

/** No two times are nearer to each other, or farther apart, than the instrument can dwell. */
function keepDwells(times: number[], { minDwell, maxDwell }: ListLimits, duration: number): number[] {
    const longest = Math.max(maxDwell, duration / MAX_PIECES, (times.at(-1) ?? 0) / MAX_PIECES);
    const kept = [0];
    for (const time of times.slice(1)) {
        let last = kept.at(-1)!;
        let gap = time - last;
        for (; gap > longest; gap -= longest) kept.push((last += longest));
        kept.push(last + Math.max(gap, minDwell));
    }
    return kept;
}

/** Answers the values of a curve at times that never go back. */
function valuesOf(points: readonly EnvelopePoint[]): (time: number) => number {
    let next = 1;
    return time => {
        if (time === 0 && next === 1) return points[0]?.value ?? 0;
        while (next < points.length && points[next]!.time < time) next++;
        const [before, after] = [points[next - 1], points[next]];
        if (!before || !after) return lastValue(points);
        return interpolate(time, before.time, before.value, after.time, after.value);
    };
}

const lastValue = (points: readonly EnvelopePoint[]): number => points.at(-1)?.value ?? 0;

const interpolate = (time: number, start: number, from: number, end: number, to: number): number =>
    end === start ? to : from + ((time - start) * (to - from)) / (end - start);

/** Ends the curves at the duration. Those that end before keep their last values. */
function cutAt(duration: number, breakpoints: Breakpoint[], held: Breakpoint): Breakpoint[] {
    const index = breakpoints.findIndex(({ time }) => time >= duration);
    const after = breakpoints[index];
    if (!after) return [...breakpoints, held];
    const before = breakpoints[index - 1];
    if (!before || after.time === duration) return breakpoints.slice(0, index + 1);
    const at = (name: 'voltage' | 'current') => interpolate(duration, before.time, before[name], after.time, after[name]);
    return [...breakpoints.slice(0, index), { time: duration, voltage: at('voltage'), current: at('current') }];
}

/** What level pieces leave of the steps is shared out among the others by their length. */
function toSteps(breakpoints: Breakpoint[], numSamples: number): TableData {
    const table: TableData = { dwell: [], voltage: [], current: [] };
    const pieces = breakpoints.slice(1).map((end, index) => {
        const start = breakpoints[index]!;
        return { start, end, length: end.time - start.time, isLevel: start.voltage === end.voltage && start.current === end.current };
    });
    const sloping = pieces.filter(({ isLevel }) => !isLevel);
    let free = numSamples - (pieces.length - sloping.length);
    let left = sloping.reduce((sum, { length }) => sum + length, 0);
    for (const { start, end, length, isLevel } of pieces) {
        const count = isLevel ? 1 : Math.floor((free * length) / left + 0.5);
        let used = 0;
        for (let i = 0; i < count; i++) {
            const dwell = (length - used) / (count - i);
            const part = isLevel ? 1 : (used + dwell / 2) / length;
            table.dwell.push(dwell);
            table.voltage.push(start.voltage + part * (end.voltage - start.voltage));
            table.current.push(start.current + part * (end.current - start.current));
            used += dwell;
        }
        if (isLevel) continue;
        free -= Math.max(count, 0);
        left -= used;
    }
    return table;
}
