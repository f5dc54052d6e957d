import * as v from 'valibot';
import { defineService, method } from '../messages/contract.ts';
import { APPLICATION_COMMANDS } from './menu.ts';

/** The page address of home windows. Other windows add what they show, such as "home/index?17" for an instrument. */
export const HOME_WINDOW_URL = 'home/index';

/** Names a window: lookups compare the address exactly, and the window's place on the screen is kept under it. */
export interface WindowParams {
    url: string;
}

/** What a window tells of its active content; the menu follows it. */
export interface WindowContentState {
    /** The active content has unsaved changes. */
    modified: boolean;
    /** Null: the window has no undo of its own, and the menu undoes changes of the database. A text names the step. */
    undo: string | boolean | null;
    redo: string | boolean | null;
    isDebuggerActive: boolean;
    hasExtensionDefinitions: boolean;
}

export const INITIAL_CONTENT_STATE: WindowContentState = {
    modified: false,
    undo: null,
    redo: null,
    isDebuggerActive: false,
    hasExtensionDefinitions: false
};

const windowParams = v.object({ url: v.pipe(v.string(), v.regex(/^home\/index(\?.*)?$/, 'There is no such page')) });
const step = v.nullable(v.union([v.string(), v.boolean()]));

/** What a page asks of the main process about windows. The asking window is the one that is meant where none is named. */
export const windowsService = defineService('windows', {
    openWindow: method()(windowParams),
    /** False when no such window is open. */
    focusWindow: method<boolean>()(windowParams),
    /** Brings the asking window to the front. */
    comeToFront: method()(),
    /** False when the window stays, because of what isn't saved in it. */
    closeWindow: method<boolean>()(windowParams),
    /** Brings the home window to the front and shows the page of a feature there, with an item if one is named. */
    showSection: method()(v.object({ sectionId: v.string(), itemId: v.optional(v.string()) })),
    windowSetState: method()(
        v.object({
            modified: v.optional(v.boolean(), false),
            undo: v.optional(step, null),
            redo: v.optional(step, null),
            isDebuggerActive: v.optional(v.boolean(), false),
            hasExtensionDefinitions: v.optional(v.boolean(), false)
        })
    ),
    tabsChange: method()(v.array(v.object({ id: v.string(), active: v.boolean() }))),
    focused: method()(),
    /** The window may have another place or size now. */
    moved: method()(),
    runCommand: method()(v.picklist(APPLICATION_COMMANDS)),
    /** The path of a file that the page has laid out under this key in `brivonFiles`. */
    getFilePath: method<string>()(v.pipe(v.string(), v.uuid())),
    /** Pastes into the text field that has the focus. */
    paste: method()(),
    /** Answers false, and forgets the file, when it is gone. */
    openRecent: method<boolean>()(v.string()),
    importInstrumentDefinition: method()(v.string()),
    /** Opens what the command line named; only the first window that asks gets it. */
    openCommandLineProject: method()(),
    openLink: method()(v.string()),
    preventAppSuspension: method()(v.boolean())
});

/** What the main process asks of a window's page. */
export const windowPageService = defineService('window-page', {
    /** Asks all that is open in the window; true lets the window close. */
    beforeClose: method<boolean>()(),
    /** The window closes now: nobody has refused. */
    closing: method()(),
    /** Answered at once, unless the page hangs. */
    isResponding: method<true>()()
});
