import { setLocaleSettings } from '../../../base/common/locale-settings.ts';
import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { type RecentFile, settingsMirror, settingsService } from '../../../platform/common/settings/settings-service.ts';
import { ViewText } from '../view-state.ts';

const settings = mirror(settingsMirror);
const service = mainProcess.client(settingsService);

const pythonUseCustomPath = new ViewText('pythonUseCustomPath');
const pythonCustomPath = new ViewText('pythonCustomPath');
const useLocalTemplates = new ViewText('useLocalTemplates');
const localTemplatesPath = new ViewText('localTemplatesPath');

/** How these flags are stored. */
const flagText = (isOn: boolean) => (isOn ? '1' : '0');

/** The theme stays for as long as this, in milliseconds: a key that is held down would make the windows flicker. */
const THEME_CHANGE_TIME = 50;
let isThemeChanging = false;

/** What this window writes dates and numbers with, from its start to its end. */
const inForce = { locale: settings.locale, dateFormat: settings.dateFormat, timeFormat: settings.timeFormat };
setLocaleSettings(inForce);

/** The window's view of the user's settings: all observable, all kept when set. */
export const settingsController = {
    get locale(): string {
        return settings.locale;
    },
    onLocaleChange: (locale: string): void => void service.change({ locale }),

    get dateFormat(): string {
        return settings.dateFormat;
    },
    onDateFormatChanged: (format: string): void => void service.change({ dateFormat: format }),

    get timeFormat(): string {
        return settings.timeFormat;
    },
    onTimeFormatChanged: (format: string): void => void service.change({ timeFormat: format }),

    get isDarkTheme(): boolean {
        return settings.isDarkTheme;
    },
    switchTheme(isDark: boolean): void {
        if (isThemeChanging) return;
        isThemeChanging = true;
        setTimeout(() => (isThemeChanging = false), THEME_CHANGE_TIME);
        void service.change({ isDarkTheme: isDark });
    },

    /** The project files that were opened before, the latest first. */
    get mru(): readonly RecentFile[] {
        return settings.mru;
    },
    removeItemFromMRU: (entry: RecentFile): void => void service.setMRU(settings.mru.filter(({ filePath }) => filePath !== entry.filePath)),

    get showComponentsPaletteInProjectEditor(): boolean {
        return settings.showComponentsPaletteInProjectEditor;
    },
    set showComponentsPaletteInProjectEditor(show: boolean) {
        void service.change({ showComponentsPaletteInProjectEditor: show });
    },

    get pythonUseCustomPath(): boolean {
        return pythonUseCustomPath.value === '1';
    },
    set pythonUseCustomPath(use: boolean) {
        pythonUseCustomPath.value = flagText(use);
    },

    get pythonCustomPath(): string {
        return pythonCustomPath.value;
    },
    set pythonCustomPath(path: string) {
        pythonCustomPath.value = path;
    },

    get useLocalTemplates(): boolean {
        return useLocalTemplates.value === '1';
    },
    set useLocalTemplates(use: boolean) {
        useLocalTemplates.value = flagText(use);
    },

    get localTemplatesPath(): string {
        return localTemplatesPath.value;
    },
    set localTemplatesPath(path: string) {
        localTemplatesPath.value = path;
    },

    /** The web address of a repository with further examples; "" for none. */
    get examplesRepository(): string {
        return settings.examplesRepository;
    },
    setExamplesRepository: (address: string): Promise<void> => service.change({ examplesRepository: address }),

    /** The address of a server with further templates; "" for none. */
    get templateServer(): string {
        return settings.templateServer;
    },
    setTemplateServer: (address: string): Promise<void> => service.change({ templateServer: address }),

    /** The address of the repository with the sources of the full simulator; "" for none. */
    get simulatorRepository(): string {
        return settings.simulatorRepository;
    },
    setSimulatorRepository: (address: string): Promise<void> => service.change({ simulatorRepository: address }),

    /** The address of a list of firmware, scripts and the like for the bench instrument; "" for none. */
    get zarboDownloads(): string {
        return settings.zarboDownloads;
    },
    setZarboDownloads: (address: string): Promise<void> => service.change({ zarboDownloads: address }),

    /** Dates are still written the old way: the window must start again for the new one. */
    get isLocaleChangePending(): boolean {
        return (['locale', 'dateFormat', 'timeFormat'] as const).some(name => settings[name] !== inForce[name]);
    }
};
