import { groupBy } from '../../../base/common/group-by.ts';
import { stringCompare } from '../../../base/common/text.ts';
import type { Scpi, ScpiSubsystem } from '../scpi/scpi.ts';
import type { ScpiCommand } from '../scpi/scpi-command.ts';
import type { ValueType } from '../scpi/value-types.ts';
import { sortByName } from './changes.ts';
import type { DocumentedCommand, DocumentedEnum, DocumentedParameter, DocumentedSubsystem, ScpiDocumentation } from './documentation.ts';

interface DocumentedPlace {
    command: DocumentedCommand;
    subsystem: DocumentedSubsystem;
}

/** A command as the project has it. */
interface KnownPlace {
    known: ScpiCommand;
    subsystem: ScpiSubsystem;
}

/** In what a manual differs from the commands of a project. */
export interface ScpiChanges {
    /** All that the manual has. */
    subsystems: DocumentedSubsystem[];
    added: DocumentedPlace[];
    deleted: KnownPlace[];
    moved: (KnownPlace & { command: DocumentedCommand; toSubsystem: DocumentedSubsystem })[];
    updated: (DocumentedPlace & { known: ScpiCommand })[];
    newEnums: DocumentedEnum[];
}

/**
 * Commands are compared by their names. Several subsystems may have one of the same name: each belongs to the documented one of its own
 * subsystem, and only what has none there can have moved.
 */
export function* findScpiChanges(scpi: Scpi, { subsystems, newEnums }: ScpiDocumentation): Generator<void, ScpiChanges> {
    const documented = groupBy(
        subsystems.flatMap(({ name, commands }) => commands.map(command => ({ subsystem: name, command }))),
        ({ command }) => headerOf(command)
    );
    const isDocumentedIn = (command: DocumentedCommand, subsystem: string) => documented.get(headerOf(command))!.some(place => place.subsystem === subsystem);
    const all: KnownPlace[] = [];
    for (const subsystem of scpi.subsystems)
        for (const known of subsystem.commands) {
            all.push({ known, subsystem });
            yield;
        }
    const deleted = all.filter(({ known }) => !documented.has(headerOf(known)));
    const places = groupBy(all, ({ known }) => headerOf(known));
    const changes: ScpiChanges = { subsystems, added: [], deleted, moved: [], updated: [], newEnums };
    for (const subsystem of subsystems)
        for (const command of subsystem.commands) {
            const known = places.get(headerOf(command)) ?? [];
            const own = known.find(place => place.subsystem.name === subsystem.name);
            const elsewhere = known.find(place => !isDocumentedIn(command, place.subsystem.name));
            if (own) {
                if (hasChanged(own.known, command, subsystem)) changes.updated.push({ command, subsystem, known: own.known });
            } else if (elsewhere) {
                // Another one of this name can't be the same.
                known.splice(known.indexOf(elsewhere), 1);
                changes.moved.push({ ...elsewhere, command, toSubsystem: subsystem });
            } else changes.added.push({ command, subsystem });
            yield;
        }
    sortByName(changes.added, ({ command }) => command.name);
    sortByName(changes.deleted, ({ known }) => known.name);
    sortByName(changes.moved, ({ command }) => command.name);
    return changes;
}

/** Manuals write "[SOURce:]VOLTage" where packages have "[SOURce]:VOLTage": that is one command. */
const headerOf = ({ name }: { name: string }): string => name.replaceAll(':]', ']:');

const hasChanged = (known: ScpiCommand, { parameters }: DocumentedCommand, { helpLink }: DocumentedSubsystem): boolean =>
    !known.helpLink?.startsWith(helpLink) || !compareParameters(parameters, known.parameters);

/** Whether they are the same, in whatever order. Descriptions are the user's own. */
function compareParameters(documented: readonly DocumentedParameter[], known: ScpiCommand['parameters']): boolean {
    if (documented.length !== known.length) return false;
    const byName = (a: { name: string }, b: { name: string }) => stringCompare(a.name, b.name);
    const others = known.toSorted(byName);
    return documented.toSorted(byName).every(({ name, isOptional, type }, index) => {
        const other = others[index]!;
        return name === other.name && isOptional === other.isOptional && compareParameterTypes(type, other.type);
    });
}

function compareParameterTypes(documented: readonly ValueType[], known: readonly ValueType[]): boolean {
    if (known.some(({ type }) => type === 'any')) return true;
    if (documented.length !== known.length) return false;
    const byType = (a: ValueType, b: ValueType) => stringCompare(a.type, b.type);
    const others = known.toSorted(byType);
    return documented.toSorted(byType).every(({ type, enumeration }, index) => {
        const other = others[index]!;
        return type === other.type && (!enumeration || enumeration === other.enumeration);
    });
}
