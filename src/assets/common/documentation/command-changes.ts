/*
 * Compares the commands of an instrument with the names and help links in its manual, and writes
 * the chosen differences to the project. Commands match by exact name; one that both sides have
 * counts as changed only if its link is none of those that the manual gives for that name. The
 * comparison itself changes nothing in the project, so its result can be narrowed down before it
 * is applied.
 */
import { groupBy } from '../../../base/common/group-by.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { InstrumentCommand, type InstrumentCommands } from '../instruments/instrument-commands.ts';
import { inOneStep, sortByName } from './changes.ts';
import type { DocumentedCommand } from './documentation.ts';

type Documented = Pick<DocumentedCommand, 'name' | 'helpLink'>;

/** In what a manual differs from the commands of an instrument that doesn't speak SCPI. */
export interface CommandChanges {
    added: Documented[];
    deleted: InstrumentCommand[];
    updated: { known: InstrumentCommand; helpLink: string }[];
}

/** A command may be explained in several places: each of them is right. */
export function findCommandChanges({ commands }: InstrumentCommands, documentation: readonly Documented[]): CommandChanges {
    const places = groupBy(documentation, ({ name }) => name);
    const known = new Set(commands.map(({ command }) => command));
    const added = documentation.filter(({ name }) => !known.has(name));
    const deleted = commands.filter(({ command }) => !places.has(command));
    const updated = commands.flatMap(known => {
        const links = places.get(known.command) ?? [];
        // With links a and b in the manual, a known link b gives no update, while a known link c
        // gives two, one for each place. If both are applied, the later one stays.
        return links.some(({ helpLink }) => helpLink === known.helpLink) ? [] : links.map(({ helpLink }) => ({ known, helpLink }));
    });
    sortByName(added, ({ name }) => name);
    sortByName(deleted, ({ command }) => command);
    return { added, deleted, updated };
}

/** Takes the chosen changes over, in one undo step. */
export function applyCommandChanges(store: ProjectStore, { added, deleted, updated }: CommandChanges): void {
    inOneStep(store, () => {
        const { commands } = store.project!.instrumentCommands!;
        store.addObjects(commands, added.map(({ name, helpLink }) => newObject(store, InstrumentCommand, { command: name, helpLink })));
        // A command may have gone since the comparison, so those that no longer exist are passed
        // over, here and in the updates.
        store.deleteObjects(deleted.filter(isObjectExists));
        for (const { known, helpLink } of updated) if (isObjectExists(known)) store.updateObject(known, { helpLink });
    });
}
