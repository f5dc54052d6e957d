/*
 * Times pasting between two projects whose global variables share names but not types, so that the
 * pasted steps meet conflicts. Each measurement builds both projects anew, copies the components
 * of the origin, finds what they take along, and then times the paste with its renaming. The run
 * does this for one size and for four times that size, and reports the first time and the ratio of
 * the two.
 */
import '../../src/actions/common/register-actions.ts';
import { ProjectPaste } from '../../src/editor/browser/paste/project-paste.ts';
import { findTakenAlong, putBackInOrigin } from '../../src/editor/browser/paste/taken-along.ts';
import { FlowFragment } from '../../src/pages/common/flows/flow-fragment.ts';
import { openPage } from '../../src/pages/common/testing/open-page.ts';
import { clipboardDataToObject } from '../../src/project/common/clipboard/clipboard-data.ts';
import { measureByTurns, timeOf } from './times.ts';

const STEPS = 1000;

export const name = `Pasting ${STEPS.toLocaleString('en')} steps into another project, each with a variable that gets a new name there`;

/**
 * Names depend on the index alone, so two calls with different types give the same names: `value0`
 * is an integer in one project and a string in the other.
 */
const variables = (count: number, type: string) => Array.from({ length: count }, (_, index) => ({ name: `value${index}`, type, defaultValue: '""' }));

/** Four times as many take four times as long, when each is looked at once. */
export async function run() {
    // Growth in proportion gives a ratio near 4, while looking through all for each one would tend
    // towards 16. The limit of 7 lies between them and leaves room for noise.
    const [some, many] = (await measureByTurns([() => measurePaste(STEPS), () => measurePaste(4 * STEPS)], { warmUp: 3, rounds: 7 })) as [number, number];
    return [
        { label: 'Finding conflicts, checking the new names and pasting', value: some, unit: 'ms' },
        { label: 'The same with four times as many, against that', value: many / some, limit: 7, unit: 'x' }
    ];
}

async function measurePaste(count: number): Promise<number> {
    // The value of step 5 is the expression `value5`, which ties that step to the variable of the
    // same name.
    const components = variables(count, 'any').map(({ name: value }, left) => ({ objID: value, type: 'LogActionComponent', left, top: 0, value }));
    const origin = openPage({ components }, { globalVariables: variables(count, 'integer') });
    const { store, page } = openPage({ components: [] }, { globalVariables: variables(count, 'string') });
    const copied = clipboardDataToObject(origin.store, origin.page.objectsToClipboardData([...origin.page.components]));
    const taken = await findTakenAlong(origin.store, putBackInOrigin(origin.store, copied));
    // Building the projects and finding what is taken along stay outside the timed part.
    return timeOf(() => {
        const paste = new ProjectPaste(origin.store, taken, store, page, fragment => FlowFragment.paste(store, page, fragment, page));
        // The index makes the new names differ from one another, and none begins with `value`, so
        // they don't meet the variables already there.
        paste.conflicts.forEach((conflict, index) => (conflict.newName = `name${index}`));
        if (!paste.isResolved) throw new Error('The names are taken.');
        paste.run();
    });
}
