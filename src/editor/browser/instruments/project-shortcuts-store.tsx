/*
 * Lets the shared shortcut views work on the shortcuts stored in a project. Reading goes through
 * `toRecord`, which builds plain records; writing goes through `toValues`, which picks the stored
 * fields, and then through the project store. Setting a field of a record therefore doesn't reach
 * the project: `updateShortcut` has to be called, which finds the project's own object by its id.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useId } from 'react';
import { Shortcut, type Shortcuts } from '../../../assets/common/instruments/shortcuts.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { IShortcutsStore } from '../../../shortcuts/browser/stores.ts';
import type { IShortcut, ShortcutChanges } from '../../../shortcuts/common/shortcut.ts';
import { LabelledRow } from '../../../ui/browser/property/property-list.tsx';
import { ConfigurationChoice } from '../grid/editors/configuration-editor.tsx';

/** The shortcuts of a project for the views that all shortcuts have. Each change is one step of the project's undo. */
export class ProjectShortcutsStore implements IShortcutsStore {
    constructor(private readonly part: Shortcuts) {}

    get shortcuts(): ReadonlyMap<string, IShortcut> {
        // Built anew at each read. Of two shortcuts with the same id, the later one wins.
        return new Map(this.part.shortcuts.map(shortcut => [shortcut.id, toRecord(shortcut)]));
    }

    get isScpiInstrument(): boolean {
        return this.store.isScpiInstrument;
    }

    addShortcut(shortcut: IShortcut): string {
        // The id of the given record isn't taken over, since `toValues` drops it; callers have to
        // go on with the returned one.
        return this.store.addObject(this.part.shortcuts, newObject(this.store, Shortcut, toValues(shortcut))).id;
    }

    updateShortcut({ id, ...changes }: ShortcutChanges): void {
        // An id that the project doesn't have changes nothing and raises no error.
        const shortcut = this.find(id);
        if (shortcut) this.store.updateObject(shortcut, toValues(changes));
    }

    deleteShortcut({ id }: IShortcut): void {
        const shortcut = this.find(id);
        if (shortcut) this.store.deleteObject(shortcut);
    }

    renderUsedInProperty(shortcut: IShortcut): ReactNode {
        return <UsedInRow shortcut={shortcut} project={getProject(this.part)} />;
    }

    private get store(): ProjectStore {
        return getProjectStore(this.part);
    }

    private find(id: string): Shortcut | undefined {
        return this.part.shortcuts.find(shortcut => shortcut.id === id);
    }
}

/**
 * Neither `id` nor `groupName` is listed, so neither is written. Presence counts, not value: `{
 * name: 'Run', action: undefined }` passes on both fields, while a field that is absent is left
 * out.
 */
const FIELDS = ['name', 'usedIn', 'action', 'keybinding', 'showInToolbar', 'toolbarButtonPosition', 'toolbarButtonColor', 'requiresConfirmation'] as const;

/** What a project keeps of a shortcut, or of its changes. */
const toValues = (changes: Partial<IShortcut>) => Object.fromEntries(FIELDS.filter(name => name in changes).map(name => [name, changes[name]]));

/** Files may lack what a shortcut of the application always has. */
function toRecord(shortcut: Shortcut): IShortcut {
    // The defaults step in for undefined only, not for null. `usedIn`, the position and the colour
    // have none and can stay undefined.
    const { id, name = '', usedIn, action, keybinding = '', showInToolbar = false, toolbarButtonPosition, toolbarButtonColor, requiresConfirmation = false } = shortcut;
    const { type, data } = action;
    return { id, name, usedIn, action: { type, data }, keybinding, showInToolbar, toolbarButtonPosition, toolbarButtonColor, requiresConfirmation, groupName: '' };
}

/** Changes the dialog's own copy of the shortcut. */
const UsedInRow = observer(function UsedInRow({ shortcut, project }: { shortcut: IShortcut; project: Project }) {
    const id = useId();
    return (
        <LabelledRow name="Used in">
            <ConfigurationChoice id={id} project={project} chosen={shortcut.usedIn} onChange={usedIn => runInAction(() => (shortcut.usedIn = usedIn))} />
        </LabelledRow>
    );
});
