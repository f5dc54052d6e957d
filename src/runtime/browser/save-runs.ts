import { onBeforeClose } from '../../platform/browser/windows/before-close.ts';
import { prepareEndOfRuns, saveRuns } from '../common/run-modes.ts';

onBeforeClose(async () => {
    await prepareEndOfRuns();
    return true;
});
// A tab of the user's own browser goes without being asked.
addEventListener('pagehide', () => void saveRuns());
