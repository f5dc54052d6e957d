import { defineEvent } from '../messages/contract.ts';

/**
 * What the menu, the command line and the main process ask of a window: each command's name and its arguments. Whoever
 * carries a command out binds it in the page, usually for as long as a tab is active.
 */
export interface WindowCommands {
    /** The id is that of an object to be shown in the project. */
    'open-project': [filePath: string, runMode?: boolean, objID?: string];
    /** Asks for the project file to open. */
    'choose-project': [];
    'open-recent': [filePath: string];
    'new-project': [];
    'reload-project': [];
    'add-instrument': [];
    'choose-instrument-definition': [];
    importInstrumentDefinitionFile: [filePath: string];
    'choose-debug-info': [];
    'load-debug-info': [filePath: string];
    'save-debug-info': [];

    save: [];
    saveAs: [];
    check: [];
    build: [];
    'build-extensions': [];
    'build-and-install-extensions': [];

    undo: [];
    redo: [];
    cut: [];
    copy: [];
    paste: [];
    delete: [];
    'select-all': [];
    findProjectComponent: [];

    openTab: [id: string];
    /** Opens the tab of a feature's own page, and there selects something if it is named. */
    'home/show-section': [place: { sectionId: string; itemId?: string | undefined }];
    'show-next-tab': [];
    'show-previous-tab': [];
    toggleComponentsPalette: [];
    resetLayoutModels: [];
    /** Shows or hides the parts of projects that are kept for others. */
    showScrapbookManager: [];
    'switch-theme': [];
    reload: [];
    'show-documentation-browser': [];
    'show-about-box': [];
}

export type WindowCommandName = keyof WindowCommands;

/** A command with its arguments, as it travels. */
export interface WindowCommand<Name extends WindowCommandName = WindowCommandName> {
    window: Name;
    args?: WindowCommands[Name];
}

export const windowCommandEvent = defineEvent<WindowCommand>('window-command');
