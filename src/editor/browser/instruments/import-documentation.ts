/*
 * Brings a project's commands in line with the instrument's manual, for SCPI and for other command
 * sets. Each dialog gets a `find` step, which locates the help folder, reads it and compares it
 * with the project, and an `apply` step, which passes the chosen changes on to the store. The two
 * steps share the `changes` variable of their call, so `find` has to finish before `apply` runs.
 * The describe functions turn the found lists into titled tables for the dialog.
 */
import { applyCommandChanges, type CommandChanges, findCommandChanges } from '../../../assets/common/documentation/command-changes.ts';
import { applyScpiChanges } from '../../../assets/common/documentation/apply-scpi-changes.ts';
import { type DocumentationMessage, readCommandsDocumentation, readScpiDocumentation } from '../../../assets/common/documentation/documentation.ts';
import { findScpiChanges, type ScpiChanges } from '../../../assets/common/documentation/scpi-changes.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { inSlices } from '../../../project/common/work-in-slices.ts';
import { type ChangesSection, showChangesDialog } from './changes-dialog.tsx';

/** Compares the commands of the project with the manual of the instrument, and takes over what the user chooses. */
export function showImportScpiDocDialog(store: ProjectStore): void {
    let changes: ScpiChanges;
    showChangesDialog({
        title: 'Detected SCPI Command Changes',
        find: async () => {
            const scpi = store.project!.scpi!;
            // The reader gets plain names of enums and members, not the project's own objects.
            const enums = scpi.enums.map(({ name, members }) => ({ name, members: members.map(member => member.name) }));
            const documentation = await readScpiDocumentation({ folder: await findHelpFolder(store), enums });
            documentation.messages.forEach(tell);
            changes = await inSlices(findScpiChanges(scpi, documentation));
            return describeScpiChanges(changes);
        },
        // A list in `chosen` replaces the found list of the same name, and a list it lacks stays
        // as found. If three commands were found as `added` and `chosen` has one of them there,
        // only that one is passed on.
        apply: chosen => applyScpiChanges(store, { ...changes, ...chosen })
    });
}

/** The same for an instrument that doesn't speak SCPI. */
export function showImportCommandsDocDialog(store: ProjectStore): void {
    let changes: CommandChanges;
    showChangesDialog({
        title: 'Detected Instrument Command Changes',
        find: async () => {
            const documentation = await readCommandsDocumentation({ folder: await findHelpFolder(store) });
            // Needs a project that has `instrumentCommands`. The comparison runs in one go, unlike
            // the sliced one for SCPI.
            changes = findCommandChanges(store.project!.instrumentCommands!, documentation);
            return describeCommandChanges(changes);
        },
        apply: chosen => applyCommandChanges(store, { ...changes, ...chosen })
    });
}

/**
 * Throws instead of returning nothing, so `find` fails before any reading begins. The second
 * message shows the absolute path, which tells the user where the folder was looked for.
 */
async function findHelpFolder(store: ProjectStore): Promise<string> {
    const { project } = store;
    const what = project!.scpi ? 'SCPI' : 'Commands';
    const { commandsDocFolder } = project!.settings.general;
    if (!commandsDocFolder) throw new Error(`${what} help folder is not defined`);
    const folder = store.getAbsoluteFilePath(commandsDocFolder);
    if (!(await projectFiles().exists(folder))) throw new Error(`${what} help folder "${folder}" doesn't exist.`);
    return folder;
}

/** For whoever writes the manual: the user sees what is wrong with a command in the checks. */
function tell({ file, command, message, syntax }: DocumentationMessage): void {
    // Spreading an empty array keeps a message without syntax from printing a trailing undefined.
    console.warn(`${file}, ${command}: ${message}`, ...(syntax ? [syntax] : []));
}

function describeScpiChanges({ added, deleted, moved, updated, newEnums }: ScpiChanges): ChangesSection<any>[] {
    // Returns its argument as it is and exists for the types: `Entry` is inferred for each section
    // by itself, so `describe` is checked against its own `entries`, which the `any` of the array
    // wouldn't do. Cells have to come in the order of `columns`, as in moved: name, from, to.
    const section = <Entry>(section: ChangesSection<Entry>) => section;
    return [
        section({ id: 'added', title: 'ADDED', columns: ['Command', 'To'], entries: added, describe: ({ command, subsystem }) => [command.name, subsystem.name] }),
        section({ id: 'deleted', title: 'DELETED', columns: ['Command', 'From'], entries: deleted, describe: ({ known, subsystem }) => [known.name, subsystem.name] }),
        section({ id: 'moved', title: 'MOVED', columns: ['Command', 'From', 'To'], entries: moved, describe: ({ command, subsystem, toSubsystem }) => [command.name, subsystem.name, toSubsystem.name] }),
        section({ id: 'updated', title: 'UPDATED', columns: ['Command', 'In'], entries: updated, describe: ({ command, subsystem }) => [command.name, subsystem.name] }),
        section({ id: 'newEnums', title: 'NEW ENUMS', columns: ['Enum', 'Members'], entries: newEnums, describe: ({ name, members }) => [name, members.map(member => member.name).join('|')] })
    ];
}

function describeCommandChanges({ added, deleted, updated }: CommandChanges): ChangesSection<any>[] {
    // The ids repeat the property names of the changes, the same names by which `apply` merges the
    // choice.
    const section = <Entry>(section: ChangesSection<Entry>) => section;
    return [
        section({ id: 'added', title: 'ADDED', columns: ['Command'], entries: added, describe: ({ name }) => [name] }),
        section({ id: 'deleted', title: 'DELETED', columns: ['Command'], entries: deleted, describe: ({ command }) => [command] }),
        section({ id: 'updated', title: 'UPDATED', columns: ['Command', 'In'], entries: updated, describe: ({ known, helpLink }) => [known.command, helpLink] })
    ];
}
