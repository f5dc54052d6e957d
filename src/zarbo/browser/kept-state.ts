/*
 * Turns the state that was stored with an instrument back into typed values. Each part of the
 * schema has its own fallback, so a damaged part is lost alone and the rest survives. What isn't a
 * record at all is read as an empty one, which yields empty lists and no versions.
 */
import * as v from 'valibot';
import { isRecord } from '../../base/common/is-record.ts';
import type { ScriptOnInstrument } from '../common/folder-listing.ts';
import type { ListOnInstrument } from '../common/match-lists.ts';
import type { Release } from '../common/releases.ts';
import type { ModuleRecord } from './module.ts';
import type { MasterFirmware } from './zarbo-instrument.ts';

/** Under this name the state of the start page is kept with its instrument. */
export const CUSTOM_PROPERTY_NAME = 'zarbo';

export interface KeptState {
    timeOfLastRefresh?: Date | undefined;
    mcu: MasterFirmware;
    modules: readonly ModuleRecord[];
    scriptsOnInstrument: readonly ScriptOnInstrument[];
    listsOnInstrument: readonly ListOnInstrument[];
}

/**
 * Anything but a string becomes undefined instead of failing the object around it.
 */
const text = v.fallback(v.optional(v.string()), undefined);
/** Dates come back as texts. */
const date = v.pipe(v.union([v.string(), v.date()]), v.transform(date => new Date(date)));
/**
 * The fallback stands around the whole array: one entry that doesn't fit empties the list, it
 * isn't just left out.
 */
const listOf = <Schema extends v.GenericSchema>(entries: Schema) => v.fallback(v.array(entries), []);

/**
 * A new field of the state needs an entry here as well, since v.object drops keys it doesn't know.
 */
const schema = v.object({
    timeOfLastRefresh: v.fallback(v.optional(date), undefined),
    mcu: v.fallback(
        v.object({
            firmwareVersion: text,
            latestFirmwareVersion: text,
            allReleases: v.fallback(v.optional(v.array(v.looseObject({ tag_name: v.string(), assets: v.array(v.any()) }) as unknown as v.GenericSchema<Release>)), undefined)
        }),
        {}
    ),
    modules: listOf(
        v.object({
            slotIndex: v.number(),
            moduleType: v.string(),
            moduleRevision: v.string(),
            firmwareVersion: v.string(),
            allReleases: listOf(v.object({ version: v.string(), url: v.string(), tag: v.exactOptional(v.string()), digest: v.exactOptional(v.string()) }))
        })
    ),
    scriptsOnInstrument: listOf(v.object({ name: v.string(), version: text, files: v.array(v.string()) })),
    listsOnInstrument: listOf(v.object({ name: v.string(), fileName: text, date }))
});

/** What can't be understood of it is missing, as before the first time. */
export const readKeptState = (kept: unknown): KeptState => v.parse(schema, isRecord(kept) ? kept : {});
