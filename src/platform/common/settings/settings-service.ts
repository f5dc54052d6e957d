import * as v from 'valibot';
import { defineMirror, defineService, method } from '../messages/contract.ts';

/** A project file that was opened before. */
export interface RecentFile {
    filePath: string;
    projectType?: string;
    hasFlowSupport?: boolean;
}

/** The user's application-wide settings, current in every page. */
export interface SettingsState {
    mru: readonly RecentFile[];
    /** The names that hold now: "" in the settings file stands for the system's locale and the usual formats. */
    locale: string;
    dateFormat: string;
    timeFormat: string;
    isDarkTheme: boolean;
    showComponentsPaletteInProjectEditor: boolean;
    /** The folder of an online catalog of extensions; "" for none. */
    catalogUrl: string;
    /** The web address of a repository with further examples of projects; "" for none. */
    examplesRepository: string;
    /** A server whose template repositories new projects can begin with; "" for none. */
    templateServer: string;
    /** The web address of the repository with the sources of the full simulator; "" for none. */
    simulatorRepository: string;
    /** The list of what there is for the maker's own bench instrument: firmware, scripts and the like; "" for none. */
    zarboDownloads: string;
}

export const settingsMirror = defineMirror<SettingsState>('settings', {
    mru: [],
    locale: 'en',
    dateFormat: 'L',
    timeFormat: 'LTS',
    isDarkTheme: false,
    showComponentsPaletteInProjectEditor: true,
    catalogUrl: '',
    examplesRepository: '',
    templateServer: '',
    simulatorRepository: '',
    zarboDownloads: ''
});

export const recentFile = v.object({
    filePath: v.pipe(v.string(), v.nonEmpty()),
    projectType: v.optional(v.string()),
    hasFlowSupport: v.optional(v.boolean())
});

const webAddress = v.union([v.literal(''), v.pipe(v.string(), v.url(), v.regex(/^https?:/i))]);

export const settingsService = defineService('settings', {
    setMRU: method()(v.array(recentFile)),
    /** Puts a project file at the front of the recent ones. */
    setMruFilePath: method()(recentFile),
    setLocale: method()(v.string()),
    setDateFormat: method()(v.string()),
    setTimeFormat: method()(v.string()),
    setIsDarkTheme: method()(v.boolean()),
    setShowComponentsPaletteInProjectEditor: method()(v.boolean()),
    setCatalogUrl: method()(webAddress),
    setExamplesRepository: method()(webAddress),
    setTemplateServer: method()(webAddress),
    setSimulatorRepository: method()(webAddress),
    setZarboDownloads: method()(webAddress)
});
