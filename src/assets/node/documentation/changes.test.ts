/*
 * Checks how differences between a project and a manual are found and applied, for SCPI commands
 * and for the commands of other instruments. Larger cases take the project, the expected results
 * and the selections from changes.json and read a manual from disk; smaller ones build both sides
 * inline. A comparison opens a new project, and its changes are reduced to plain names so that
 * they can be matched against data. Tests that apply changes do so through the project's store and
 * then look at the project itself.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import { applyScpiChanges } from '../../common/documentation/apply-scpi-changes.ts';
import { applyCommandChanges, findCommandChanges } from '../../common/documentation/command-changes.ts';
import type { DocumentedSubsystem } from '../../common/documentation/documentation.ts';
import { findScpiChanges, type ScpiChanges } from '../../common/documentation/scpi-changes.ts';
import '../../common/register-assets.ts';
import { readScpiManual } from './scpi-manual.ts';

/**
 * Relative to this module, so the tests don't depend on the directory they are started from.
 */
const MANUALS = join(import.meta.dirname, '../../../../tests/data/manuals');
/**
 * "scpi" is the project's side, "dialog" the expected description of all changes, and "apply" the
 * rows of the selection test.
 */
const { scpi, dialog, apply } = JSON.parse(readFileSync(join(MANUALS, 'changes.json'), 'utf8'));

async function compare(json: JsonObject = scpi) {
    // Several tests start from the same parsed JSON. The clone keeps the changes made in one
    // project out of the next.
    const project = openProject({ scpi: structuredClone(json) });
    // The reader wants each known enumeration as a name with plain member names. It reuses one
    // whose members match instead of reporting a new one.
    const enums = project.scpi!.enums.map(({ name, members }) => ({ name, members: members.map(member => member.name) }));
    const changes = atOnce(findScpiChanges(project.scpi!, await readScpiManual(join(MANUALS, 'layout-1'), enums)));
    return { changes, store: getProjectStore(project), project };
}

/** As the dialog shows them. */
const describe = ({ added, deleted, moved, updated, newEnums }: ScpiChanges) => ({
    added: added.map(({ command, subsystem }) => ({ command: command.name, subsystem: subsystem.name })),
    deleted: deleted.map(({ known, subsystem }) => ({ command: known.name, subsystem: subsystem.name })),
    moved: moved.map(({ command, subsystem, toSubsystem }) => ({ command: command.name, subsystem: subsystem.name, toSubsystem: toSubsystem.name })),
    updated: updated.map(({ command, subsystem }) => ({ command: command.name, subsystem: subsystem.name })),
    newEnums: newEnums.map(({ name, members }) => ({ enum: name, members: members.map(member => member.name).join('|') }))
});

/**
 * Serves both as the expected result when nothing differs and as a way to empty all sections of a
 * set of changes.
 */
const NOTHING = { added: [], deleted: [], moved: [], updated: [], newEnums: [] };
/**
 * A replacer that returns undefined drops the key, so objects can be compared without their
 * objIDs.
 */
const withoutIds = (value: unknown) => JSON.parse(JSON.stringify(value, (key, value) => (key === 'objID' ? undefined : value)));

test('what a manual says differently is found', async () => {
    expect(describe((await compare()).changes)).toEqual(dialog);
});

test('all of it is taken over in one undo step, after which project and manual agree', async () => {
    const { changes, store, project } = await compare();
    const before = objectToJS(project);
    await applyScpiChanges(store, changes);
    const after = objectToJS(project.scpi!);
    // The written-out result is opened as a new project and compared again, so this also shows
    // that the changes survive saving.
    expect(describe((await compare(after)).changes)).toEqual(NOTHING);
    // What the user has written is still there.
    expect(JSON.stringify(after)).toContain('"description":"In seconds"');
    // A single undo has to bring everything back. If applying took more than one step, the project
    // would still differ here.
    store.undoManager.undo();
    expect(objectToJS(project)).toEqual(before);
});

// Each row names the commands to choose by section. "gone" and "kept" list commands to look for
// afterwards, and "becomes" is optional.
test.each(apply as { select: Record<string, { command: string; subsystem: string }[]>; [expected: string]: any }[])('only what is chosen changes: $select', async ({ select, gone = [], kept = [], becomes, newSubsystems }) => {
    const { changes, store, project } = await compare();
    // The filtered item itself is ignored. Its index finds the matching row in the description,
    // which works because describe maps each section one to one and in order.
    const isChosen = (section: string) => (_: unknown, index: number) => {
        const row = (describe(changes) as any)[section][index];
        return (select[section] ?? []).some(({ command, subsystem }) => row.command === command && row.subsystem === subsystem);
    };
    const names = () => project.scpi!.subsystems.map(({ name }) => name);
    const before = names();
    // The order of the spreads matters: NOTHING empties all sections first, then the chosen
    // deletions and updates are put in. Additions, moves and new enumerations are thus left out of
    // this test.
    await applyScpiChanges(store, { ...changes, ...NOTHING, deleted: changes.deleted.filter(isChosen('deleted')), updated: changes.updated.filter(isChosen('updated')) });
    // The subsystem itself must still exist, even for a command that is expected to be gone;
    // otherwise this throws.
    const find = ({ command, subsystem }: { command: string; subsystem: string }) =>
        project.scpi!.subsystems.find(({ name }) => name === subsystem)!.commands.find(({ name }) => name === command);
    expect(gone.map(find)).toEqual(gone.map(() => undefined));
    expect(kept.map(find)).not.toContain(undefined);
    // New subsystems are expected after the old ones, whose order stays the same.
    expect(names()).toEqual([...before, ...newSubsystems]);
    // Only the first chosen update is looked at, and "becomes" needs to name just the properties
    // that matter.
    if (becomes) expect(withoutIds(objectToJS(find(select.updated![0]!)!))).toMatchObject(becomes);
});

test('of two subsystems with a command of one name, the project may lack one: nothing is moved away from the other', () => {
    const subsystem = (name: string): DocumentedSubsystem => ({ name, helpLink: 'a', commands: [{ name: 'ABORt', helpLink: 'a#b', parameters: [] }] });
    const project = openProject({ scpi: { subsystems: [{ name: 'A', commands: [{ name: 'ABORt', helpLink: 'a' }] }], enums: [] } });
    const changes = atOnce(findScpiChanges(project.scpi!, { subsystems: [subsystem('A'), subsystem('B')], newEnums: [], messages: [] }));
    // ABORt in A is matched with its namesake in A, so B's is an addition and not a move. The
    // links "a" and "a#b" differ only by the anchor, which is not expected to count as an update.
    expect(describe(changes)).toEqual({ ...NOTHING, added: [{ command: 'ABORt', subsystem: 'B' }] });
});

test('a command is the same when a package writes its optional part in the other way', () => {
    const subsystem = { name: 'SOURce', helpLink: 'a', commands: [{ name: '[SOURce[<n>]:]VOLTage[:LEVel]', helpLink: 'a#b', parameters: [] }] };
    // Here the colon stands outside the optional brackets, in the manual inside them. The links
    // are equal, so only the spelling could make a difference.
    const project = openProject({ scpi: { subsystems: [{ name: 'SOURce', commands: [{ name: '[SOURce[<n>]]:VOLTage[:LEVel]', helpLink: 'a#b' }] }], enums: [] } });
    expect(describe(atOnce(findScpiChanges(project.scpi!, { subsystems: [subsystem], newEnums: [], messages: [] })))).toEqual(NOTHING);
});

test('a command that is explained in two places agrees with the manual when it leads to one of them', () => {
    const project = openProject({ instrumentCommands: { commands: [{ command: 'STOP', helpLink: 'a' }, { command: 'RUN' }, { command: 'Go' }] } });
    const documentation = [{ name: 'STOP', helpLink: 'a' }, { name: 'STOP', helpLink: 'b' }, { name: 'RUN', helpLink: 'c' }, { name: 'GO', helpLink: 'd' }];
    const changes = findCommandChanges(project.instrumentCommands!, documentation);
    // STOP leads to "a", one of its two places, and stays as it is. RUN has no link yet and gets
    // one. Go is no update, because its name differs from GO in case.
    expect(changes.updated.map(({ known, helpLink }) => [known.command, helpLink])).toEqual([['RUN', 'c']]);
    applyCommandChanges(getProjectStore(project), changes);
    // After applying, Go has given way to GO with the link "d".
    expect(project.instrumentCommands!.commands.map(({ command, helpLink }) => [command, helpLink])).toEqual([['STOP', 'a'], ['RUN', 'c'], ['GO', 'd']]);
});
