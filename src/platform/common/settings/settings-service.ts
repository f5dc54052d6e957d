import * as v from 'valibot';
import { isWebAddress } from '../../../base/common/web-address.ts';
import { defineMirror, defineService, method } from '../messages/contract.ts';

/** A project file that was opened before. */
export interface RecentFile {
    filePath: string;
    projectType?: string;
    hasFlowSupport?: boolean;
}

const webAddress = v.union([v.literal(''), v.pipe(v.string(), v.check(isWebAddress))]);

/** What pages can change. In a change, "" stands for the system's locale, the usual formats, and no address. */
const changeable = v.strictObject({
    locale: v.string(),
    dateFormat: v.string(),
    timeFormat: v.string(),
    isDarkTheme: v.boolean(),
    showComponentsPaletteInProjectEditor: v.boolean(),
    /** The folder of an online catalog of extensions. */
    catalogUrl: webAddress,
    /** A repository with further examples of projects. */
    examplesRepository: webAddress,
    /** A server whose template repositories new projects can begin with. */
    templateServer: webAddress,
    /** The repository with the sources of the full simulator. */
    simulatorRepository: webAddress,
    /** The list of what there is for the maker's own bench instrument: firmware, scripts and the like. */
    zarboDownloads: webAddress
});

/** The user's application-wide settings, current in every page. The locale and the formats are those that hold now. */
export interface SettingsState extends v.InferOutput<typeof changeable> {
    mru: readonly RecentFile[];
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

export const settingsService = defineService('settings', {
    change: method()(v.partial(changeable)),
    setMRU: method()(v.array(recentFile)),
    /** Puts a project file at the front of the recent ones. */
    setMruFilePath: method()(recentFile)
});
