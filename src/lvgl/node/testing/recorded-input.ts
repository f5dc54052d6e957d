import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { type ByVersion, type Call, forVersion, type Picture } from './recorded-calls.ts';

/** What happens at a moment, in milliseconds: something at the finger, keys or the encoder, or a call. Nothing more only looks. */
export interface Step {
    at: number;
    press?: [x: number, y: number];
    release?: [x: number, y: number];
    /** The finger goes there within `ms`. */
    move?: [x: number, y: number];
    /** A name or a character, held for `ms`. */
    key?: string;
    /** Notches of the encoder; to the right they are positive. */
    turn?: number;
    /** The encoder is held for so many milliseconds. */
    push?: number;
    ms?: number;
    call?: ByVersion<Call>;
}

export type States = { [object: string]: { [name: string]: unknown } };

/** What happened from a step to the next one: events in their order, and what of the states has changed. */
export interface Outcome {
    at: number;
    events?: string[];
    state?: States;
}

/** Calls that the program makes whenever an event comes to an object itself. */
export interface Handler {
    of: string;
    event: string;
    calls: ByVersion<Call>[];
}

export interface InputScene {
    name: string;
    about: string;
    /** There is a finger. The other scenes have keys and an encoder only. */
    pointer?: boolean;
    calls: ByVersion<Call[]>;
    on?: Handler[];
    steps: Step[];
    end: number;
    /** By versions that did the same. Where LVGL crashed there is no list. */
    results: { [versions: string]: Outcome[] | string };
}

export interface InputScenes {
    width: number;
    height: number;
    images: { [name: string]: Picture };
    scenes: InputScene[];
}

export const readInputScenes = (root = process.cwd()): InputScenes =>
    JSON.parse(gunzipSync(readFileSync(join(root, 'tests/data/lvgl/input-scenes.json.gz'))).toString());

/** What LVGL did, with each event for itself: "$3 PRESSING x4" and "($1 SCROLL, $3 PRESSING) x2" happened as often. */
export function recordedOutcomes({ results }: InputScene, version: LvglVersion): Outcome[] | undefined {
    const found = forVersion(results as ByVersion<Outcome[]>, version);
    return Array.isArray(found) ? found.map(outcome => ({ ...outcome, events: (outcome.events ?? []).flatMap(spread) })) : undefined;
}

function spread(event: string): string[] {
    const [, what = event, times = 1] = /^(.*) x(\d+)$/.exec(event) ?? [];
    const [, several] = /^\((.*)\)$/.exec(what) ?? [];
    return Array<string[]>(Number(times)).fill(several ? several.split(/, (?=\$)/) : [what]).flat();
}
