import { newObject } from '../../../project/common/file/create-object.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { ScpiSubsystem } from '../scpi/scpi.ts';
import { ScpiCommand } from '../scpi/scpi-command.ts';
import { findScpiEnum, ScpiEnum } from '../scpi/scpi-enum.ts';
import type { DocumentedParameter } from './documentation.ts';
import { groupBy, inOneStep } from './changes.ts';
import type { ScpiChanges } from './scpi-changes.ts';

/** Takes the chosen changes over, in one undo step. Subsystems that the project lacks come along in any case. */
export function applyScpiChanges(store: ProjectStore, { subsystems, added, deleted, moved, updated, newEnums }: ScpiChanges): void {
    inOneStep(store, () => {
        const scpi = store.project!.scpi!;
        const byName = new Map(scpi.subsystems.toReversed().map(subsystem => [subsystem.name, subsystem]));
        for (const { name, helpLink } of subsystems)
            if (!byName.has(name)) byName.set(name, store.addObject(scpi.subsystems, newObject(store, ScpiSubsystem, { name, helpLink })));
        const commandsOf = ({ name }: { name: string }) => byName.get(name)!.commands;

        for (const [name, entries] of groupBy(added, ({ subsystem }) => subsystem.name))
            store.addObjects(commandsOf({ name }), entries.map(({ command }) => newObject(store, ScpiCommand, { ...command })));
        store.deleteObjects(deleted.map(({ known }) => known).filter(isObjectExists));
        for (const { known, command, toSubsystem } of moved.filter(({ known }) => isObjectExists(known))) {
            store.deleteObject(known);
            store.updateObject(store.addObject(commandsOf(toSubsystem), known), { helpLink: command.helpLink });
        }
        store.addObjects(scpi.enums, newEnums.map(newEnum => newObject(store, ScpiEnum, { ...newEnum })));
        for (const { known, command } of updated.filter(({ known }) => isObjectExists(known)))
            store.updateObject(known, { helpLink: command.helpLink, parameters: command.parameters.map(parameter => describe(store, parameter, known)) });
    });
}

/** What the user has written of a parameter stays. An enumeration that he hasn't taken over can't be named. */
function describe(store: ProjectStore, { name, type, isOptional }: DocumentedParameter, known: ScpiCommand): object {
    const description = known.parameters.find(parameter => parameter.name === name)?.description;
    const types = type.map(entry => (entry.enumeration && !findScpiEnum(store, entry.enumeration) ? { type: entry.type } : entry));
    return { name, type: types, isOptional, ...(description && { description }) };
}
