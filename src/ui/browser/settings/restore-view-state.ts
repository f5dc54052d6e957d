/*
 * Brings back what the views remember, in a fixed order: the database is set first, then the kept
 * texts are written, and only then are changes followed.
 */
import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../../platform/common/application-info.ts';
import { databasesMirror } from '../../../platform/common/database/databases.ts';
import { keptViewState, keptViewStateService } from '../../../platform/common/settings/kept-view-state.ts';
import { followViewTexts, setViewDatabase, writeViewText } from '../view-state.ts';

// Import this before any view: they read what they remember when they load.
const { userDataFolder, pathSeparator } = mirror(applicationInfo);
const { activeDatabasePath } = mirror(databasesMirror);
// The storage.db in the user data folder counts as ''; another database goes by its full path.
setViewDatabase(activeDatabasePath === `${userDataFolder}${pathSeparator}storage.db` ? '' : activeDatabasePath);

const { texts } = mirror(keptViewState);
if (texts) {
    // Writing before following keeps the restored texts from being reported as changes.
    for (const [key, text] of Object.entries(texts)) writeViewText(key, text);
    const service = mainProcess.client(keptViewStateService);
    followViewTexts((key, text) => void service.keep(key, text ?? null).catch(error => console.warn(`View state "${key}" was not kept.`, error)));
}
