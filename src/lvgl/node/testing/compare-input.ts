import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { forVersion } from './recorded-calls.ts';
import type { InputScene, Outcome } from './recorded-input.ts';

export interface Difference {
    at: number;
    /** The object, or "events" of all. */
    what: string;
    expected: string;
    actual: string;
}

/** What isn't named in the beginning. */
const first: { [name: string]: unknown } = { states: '', scroll: [0, 0], hidden: false, open: false, deleted: false, checked: [] };

/** Compares step by step. The records have only what has changed of the states, ours have all. */
export function compareOutcomes(expected: Outcome[], actual: Outcome[]): Difference[] {
    const differences: Difference[] = [];
    const known = new Map<string, { [name: string]: unknown }>();
    expected.forEach(({ at, events = [], state = {} }, index) => {
        const ours = actual[index]!;
        const heard = ours.events ?? [];
        if (events.join() !== heard.join()) differences.push({ at, what: 'events', expected: events.join(', '), actual: heard.join(', ') });
        for (const [name, changes] of Object.entries(state)) known.set(name, { ...known.get(name), ...changes });
        for (const [name, values] of Object.entries(ours.state!)) {
            const theirs = { ...first, ...known.get(name) };
            if (theirs.deleted === true && values.deleted === true) continue;
            for (const [each, value] of Object.entries(values)) {
                if (!(each in theirs)) continue;
                const [wanted, found] = [theirs[each], value].map(any => JSON.stringify(any));
                if (wanted !== found) differences.push({ at, what: `${name} ${each}`, expected: wanted!, actual: found! });
            }
        }
    });
    return differences;
}

interface Exception {
    scenes: RegExp;
    versions?: LvglVersion[];
    reason: string;
}

/** What differs on purpose. */
export const exceptions: Exception[] = [
    {
        scenes: /^textarea-scroll$/,
        versions: ['9.5.0'],
        reason: 'When somebody touches a text area that scrolls by itself, LVGL 9.5.0 says two times more that scrolling begins.'
    },
    {
        scenes: /^(scroll-beyond-end|table-keys)$/,
        versions: ['8.4.0'],
        reason: 'Content that scrolls by itself is 30 ms ahead in version 8, because the scrollbar fades just then. The preview shows the ends of such transitions at once.'
    },
    {
        scenes: /^calendar-tap$/,
        versions: ['8.4.0'],
        reason: 'LVGL 8.4.0 reads the name of a day as if its letters were digits.'
    }
];

export const findException = (scene: string, version: LvglVersion): Exception | undefined =>
    exceptions.find(({ scenes, versions }) => scenes.test(scene) && (versions?.includes(version) ?? true));

const PLAIN = new Set(['group', 'obj', 'label', 'btn', 'button']);

/** The widget that a scene is about: the first one that isn't only there to hold or to be next. */
export function widgetOf({ calls }: InputScene, version: LvglVersion): string {
    const made = forVersion(calls, version)!.flatMap(([name]) => /^lv_(\w+)_create$/.exec(name)?.[1] ?? []);
    return made.find(name => !PLAIN.has(name)) ?? 'obj';
}
