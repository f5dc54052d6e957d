/*
 * Writes the chosen differences between a manual and a project's SCPI commands into the project. A
 * generator first builds the new commands and enumerations in slices, without adding them to the
 * project's lists; then one synchronous step adds, deletes, moves and updates. Within that step
 * order matters: subsystems come before the commands that go into them, and enumerations before
 * the updates whose parameters name them.
 */
import { groupBy } from '../../../base/common/group-by.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { inSlices } from '../../../project/common/work-in-slices.ts';
import { ScpiSubsystem } from '../scpi/scpi.ts';
import { ScpiCommand } from '../scpi/scpi-command.ts';
import { findScpiEnum, ScpiEnum } from '../scpi/scpi-enum.ts';
import type { DocumentedParameter } from './documentation.ts';
import { inOneStep } from './changes.ts';
import type { ScpiChanges } from './scpi-changes.ts';

/** Takes the chosen changes over, in one undo step. Subsystems that the project lacks come along in any case. */
export async function applyScpiChanges(store: ProjectStore, { subsystems, added, deleted, moved, updated, newEnums }: ScpiChanges): Promise<void> {
    // Hundreds of them would hold the page; the step itself is quick.
    const made = await inSlices(makeObjects(store, added, newEnums));
    inOneStep(store, () => {
        const scpi = store.project!.scpi!;
        // A later entry of a Map replaces an earlier one, so the reversed order lets the first of
        // several subsystems with one name win: if the first and third are both named A, A leads
        // to the first.
        const byName = new Map(scpi.subsystems.toReversed().map(subsystem => [subsystem.name, subsystem]));
        for (const { name, helpLink } of subsystems)
            if (!byName.has(name)) byName.set(name, store.addObject(scpi.subsystems, newObject(store, ScpiSubsystem, { name, helpLink })));
        const commandsOf = ({ name }: { name: string }) => byName.get(name)!.commands;

        for (const [name, commands] of made.commands) store.addObjects(commandsOf({ name }), commands);
        store.deleteObjects(deleted.map(({ known }) => known).filter(isObjectExists));
        // Filtered before the deletion below, after which the moved commands would no longer count
        // as existing.
        const leaving = moved.filter(({ known }) => isObjectExists(known));
        store.deleteObjects(leaving.map(({ known }) => known));
        for (const [name, entries] of groupBy(leaving, ({ toSubsystem }) => toSubsystem.name)) {
            // The result has to keep the order of the entries, as the index pairs each moved
            // command with its new help link.
            const arrived = store.addObjects(commandsOf({ name }), entries.map(({ known }) => known));
            arrived.forEach((object, index) => store.updateObject(object, { helpLink: entries[index]!.command.helpLink }));
        }
        // Must come before the updates: describe() looks enumerations up in the store and drops
        // the name of one that isn't there.
        store.addObjects(scpi.enums, made.enums);
        for (const { known, command } of updated.filter(({ known }) => isObjectExists(known)))
            store.updateObject(known, { helpLink: command.helpLink, parameters: command.parameters.map(parameter => describe(store, parameter, known)) });
    });
}

interface MadeObjects {
    /** By the names of their subsystems. */
    commands: Map<string, ScpiCommand[]>;
    enums: ScpiEnum[];
}

function* makeObjects(store: ProjectStore, added: ScpiChanges['added'], newEnums: ScpiChanges['newEnums']): Generator<void, MadeObjects> {
    const made: MadeObjects = { commands: new Map(), enums: [] };
    for (const [name, entries] of groupBy(added, ({ subsystem }) => subsystem.name)) {
        const commands: ScpiCommand[] = [];
        made.commands.set(name, commands);
        for (const { command } of entries) {
            commands.push(newObject(store, ScpiCommand, { ...command }));
            // Gives control back after each object, so that inSlices can pause between two of
            // them.
            yield;
        }
    }
    for (const newEnum of newEnums) {
        made.enums.push(newObject(store, ScpiEnum, { ...newEnum }));
        yield;
    }
    return made;
}

/** What the user has written of a parameter stays. An enumeration that he hasn't taken over can't be named. */
function describe(store: ProjectStore, { name, type, isOptional }: DocumentedParameter, known: ScpiCommand): object {
    const description = known.parameters.find(parameter => parameter.name === name)?.description;
    // Only the reference goes, the type stays: { type: t, enumeration: 'Mode' } becomes { type: t
    // } while the project has no enumeration Mode.
    const types = type.map(entry => (entry.enumeration && !findScpiEnum(store, entry.enumeration) ? { type: entry.type } : entry));
    return { name, type: types, isOptional, ...(description && { description }) };
}
