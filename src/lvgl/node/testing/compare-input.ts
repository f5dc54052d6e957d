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
    scene: string;
    version: LvglVersion;
    /** What differs, by the moments of the steps, and how it is here. */
    steps: { [at: number]: { [what: string]: string } };
    reason: string;
}

/** What differs on purpose. */
const exceptions: Exception[] = [
    {
        scene: 'calendar-tap',
        version: '8.4.0',
        steps: { 810: { '$1 value': 'null' }, 870: { '$1 value': 'null' } },
        reason: 'LVGL 8.4.0 reads the name of a day as if its letters were digits.'
    },
    {
        scene: 'roller-program',
        version: '8.4.0',
        steps: {
            360: { events: '$1 VALUE_CHANGED 7, $1 RELEASED, $1 SHORT_CLICKED, $1 CLICKED', '$1 value': '7' },
            1260: { '$1 value': '7' },
            1320: { '$1 value': '7' },
            1380: { events: '$1 VALUE_CHANGED 11, $1 RELEASED, $1 SHORT_CLICKED, $1 CLICKED', '$1 value': '11' }
        },
        reason: 'The program turns a roller that a finger holds. LVGL 8.4.0 forgets each of its steps with the next one of the finger.'
    },
    {
        scene: 'tiles-throw',
        version: '9.2.2',
        steps: { 4350: { '$1 scroll': '[360,0]' } },
        reason: 'Where a tile is missing beside the last one, LVGL 9.2.2 lets the first pixels follow the finger slowly, as later versions do everywhere.'
    }
];

/** Sets apart what differs on purpose. What should differ and doesn't is a difference, too: the reason is none any more. */
export function splitDifferences(scene: string, version: LvglVersion, differences: Difference[]): { unexpected: Difference[]; reasons: string[] } {
    const known = exceptions.filter(each => each.scene === scene && each.version === version);
    const isKnown = ({ at, what, actual }: Difference) => known.some(({ steps }) => steps[at]?.[what] === actual);
    const isFound = (at: number, what: string) => differences.some(each => each.at === at && each.what === what);
    const all = known.flatMap(({ steps }) => Object.entries(steps).flatMap(([at, values]) => Object.keys(values).map(what => ({ at: Number(at), what }))));
    const settled = all.filter(({ at, what }) => !isFound(at, what));
    return {
        unexpected: [...differences.filter(each => !isKnown(each)), ...settled.map(each => ({ ...each, expected: 'a difference', actual: 'none' }))],
        reasons: known.map(({ reason }) => reason)
    };
}

const PLAIN = new Set(['group', 'obj', 'label', 'btn', 'button']);

/** The widget that a scene is about: the first one that isn't only there to hold or to be next. */
export function widgetOf({ calls }: InputScene, version: LvglVersion): string {
    const made = forVersion(calls, version)!.flatMap(([name]) => /^lv_(\w+)_create$/.exec(name)?.[1] ?? []);
    return made.find(name => !PLAIN.has(name)) ?? 'obj';
}
