import { onBeforeClose, onLeave } from '../../platform/browser/windows/before-close.ts';
import { endRunsAtOnce, haveRunsFarewell, prepareEndOfRuns } from '../common/run-modes.ts';

const prepare = async () => {
    await prepareEndOfRuns();
    return true;
};
// A step of the farewell that waits for an instrument is lost with the page, so the user's own browser asks before.
onBeforeClose(prepare, haveRunsFarewell);
onLeave(endRunsAtOnce);
