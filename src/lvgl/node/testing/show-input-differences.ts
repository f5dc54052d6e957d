/*
 * Plays recorded input scenes for each version and compares the outcomes with those recorded from
 * LVGL. Differences are split into unexpected ones, which make a scene count as wrong, and reasons
 * for intended ones, which are only printed. Scenes chosen by name get their details at once;
 * otherwise the wrong ones are gathered by widget and listed after the version is done.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { compareOutcomes, type Difference, splitDifferences, widgetOf } from './compare-input.ts';
import { readBuiltInFonts } from './fonts.ts';
import { playInput } from './play-input.ts';
import { type InputScene, readInputScenes, recordedOutcomes } from './recorded-input.ts';

interface Wish {
    /** How the names of the scenes begin; without any, all are played. */
    names: string[];
    versions: readonly LvglVersion[];
    isQuiet: boolean;
}

/** Plays recorded scenes, and prints what differs from LVGL: all of it for scenes that were asked for, else their names. Answers whether nothing does. */
export function showInputDifferences({ names, versions, isQuiet }: Wish): boolean {
    const all = readInputScenes();
    const fonts = readBuiltInFonts();
    let agrees = true;
    for (const version of versions) {
        const different = new Map<string, string[]>();
        let count = 0;
        for (const scene of all.scenes) {
            if (names.length > 0 && !names.some(name => scene.name.startsWith(name))) continue;
            const expected = recordedOutcomes(scene, version);
            // Without a recorded list for this version there is nothing to agree with, so the
            // scene isn't counted.
            if (!expected) continue;
            count++;
            let differences: Difference[];
            try {
                differences = compareOutcomes(expected, playInput(all, scene, version, fonts));
            } catch (error) {
                // A failure becomes a difference at moment 0 and takes the same way as the others,
                // so the remaining scenes still run.
                differences = [{ at: 0, what: 'error', expected: '', actual: messageOf(error) }];
            }
            const { unexpected, reasons } = splitDifferences(scene.name, version, differences);
            if (names.length > 0) print(scene, version, unexpected, reasons);
            if (unexpected.length === 0) continue;
            const widget = widgetOf(scene, version);
            different.set(widget, [...(different.get(widget) ?? []), scene.name]);
        }
        // A scene is entered under one widget only, so this counts scenes, not differences.
        const wrong = [...different.values()].flat().length;
        if (names.length === 0 && !isQuiet) for (const [widget, scenes] of [...different].toSorted()) console.log(`  ${widget}: ${scenes.join(' ')}`);
        if (count > 0) console.log(`LVGL ${version}: ${count - wrong} of ${count} scenes of input agree`);
        // Once false it stays false, though the later versions are still played and printed.
        agrees &&= wrong === 0;
    }
    return agrees;
}

function print({ name, about }: InputScene, version: LvglVersion, differences: Difference[], reasons: string[]): void {
    if (differences.length + reasons.length > 0) console.log(`\n${name}, LVGL ${version}: ${about}`);
    for (const reason of reasons) console.log(`  On purpose: ${reason}`);
    if (differences.length === 0) return;
    // What comes later mostly follows from it.
    const [first, second = first] = new Set(differences.map(({ at }) => at));
    // Shows the first two distinct moments: differences at 100, 100, 250 and 400 print three and
    // "and 1 more later". With a single moment, `second` falls back to `first`.
    const shown = differences.filter(({ at }) => at <= second!);
    for (const { at, what, expected, actual } of shown) console.log(`  ${at} ${what}\n    LVGL: ${shorten(expected)}\n    ours: ${shorten(actual)}`);
    if (shown.length < differences.length) console.log(`  and ${differences.length - shown.length} more later`);
}

/** Says once what happened several times. */
const shorten = (text: string) => text.replace(/(\$[^,]+)(?:, \1(?![^,]))+/g, (all, event: string) => `${event} x${all.split(', ').length}`);
