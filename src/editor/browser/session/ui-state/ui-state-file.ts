/*
 * Gathers navigation, layout and UI state into one record for a side file, and hands them back
 * from it. Loading restores the parts and then starts a reaction that reports later changes to the
 * side file; unmounting ends the reaction and saves once more.
 */
import { reaction } from 'mobx';
import { SideFile } from '../../../../project/common/store/side-file.ts';
import type { EditorSession } from '../editor-session.ts';

type Content = Record<string, unknown>;

/** The file beside a project that says how the user has left it. It follows every change of that. */
export class UIStateFile {
    private readonly file: SideFile<Content>;
    /**
     * Does nothing until `load` puts the reaction's disposer here, so `unmount` also works without
     * a load.
     */
    private stop = () => {};

    constructor(private readonly session: EditorSession) {
        this.file = new SideFile<Content>({
            getPath: (projectPath = session.store.filePath) => projectPath && `${projectPath}-ui-state`,
            getContent: () => this.getContent(),
            failure: 'Failed to save UI state: '
        });
    }

    readAhead(projectPath: string): void {
        this.file.readAhead(projectPath);
    }

    /** Takes over what was stored, and follows it from then on. Answers false when there was nothing. */
    async load(): Promise<boolean> {
        const saved = await this.file.load();
        const { navigationStore, layoutModels, uiState } = this.session;
        if (saved) navigationStore.loadState(saved.navigation);
        layoutModels.load(saved?.layoutModel);
        if (saved) uiState.load(saved);
        // Starts after the parts are restored, so the restoring itself isn't noted as a change.
        // The expression makes a new array on each run, which is why its parts are compared one by
        // one.
        this.stop = reaction(
            () => [layoutModels.revision, JSON.stringify(navigationStore.saveState()), JSON.stringify(uiState.save())],
            () => this.file.noteChange(),
            { delay: 100, equals: (a, b) => a.every((part, index) => part === b[index]) }
        );
        return saved !== undefined;
    }

    save(): Promise<void> {
        return this.file.save();
    }

    unmount(): void {
        this.stop();
        void this.save();
    }

    private getContent(): Content {
        const { navigationStore, layoutModels, uiState, store } = this.session;
        // Comes before the reads below, so what the editors put into the state is in the record.
        this.session.saveEditors();
        const { selectedRevisionHash, ...state } = uiState.save();
        const hasChanges = 'changes' in store.project! && store.project.changes !== undefined;
        return { navigation: navigationStore.saveState(), layoutModel: layoutModels.save(), ...state, ...(hasChanges && { selectedRevisionHash }) };
    }
}
