import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { provideWriteSettings } from '../common/settings/settings-file.ts';
import { CHANGE_RUNTIME_SETTINGS, runtimeSettingsService } from '../common/settings/settings-service.ts';

export const runtimeSettings = mainProcess.client(runtimeSettingsService);

/** What is longer goes as the body of a request. */
const LONG = 4 << 20;

provideWriteSettings(async (path, changes) => {
    const text = JSON.stringify(changes);
    if (text.length <= LONG) return runtimeSettings.change(path, text);
    const response = await mainProcess.fetch(`${CHANGE_RUNTIME_SETTINGS}?${new URLSearchParams({ path })}`, { method: 'POST', body: text });
    if (!response.ok) throw new Error(await response.text());
});
