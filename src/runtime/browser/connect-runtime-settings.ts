/*
 * Sends changed runtime settings to the main process: as a message while their JSON is short
 * enough for one, otherwise as the body of a POST request. A request that fails throws the text of
 * its answer.
 */
import { LONGEST_IN_MESSAGE, mainProcess } from '../../platform/browser/messages/main-process.ts';
import { provideWriteSettings } from '../common/settings/settings-file.ts';
import { CHANGE_RUNTIME_SETTINGS, runtimeSettingsService } from '../common/settings/settings-service.ts';

export const runtimeSettings = mainProcess.client(runtimeSettingsService);

provideWriteSettings(async (path, changes) => {
    const text = JSON.stringify(changes);
    if (text.length <= LONGEST_IN_MESSAGE) return runtimeSettings.change(path, text);
    const response = await mainProcess.fetch(`${CHANGE_RUNTIME_SETTINGS}?${new URLSearchParams({ path })}`, { method: 'POST', body: text });
    if (!response.ok) throw new Error(await response.text());
});
