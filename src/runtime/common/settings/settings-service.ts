import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** Where a page gives changes that are longer than a message should be, as JSON; the file is "path". */
export const CHANGE_RUNTIME_SETTINGS = '/runtime-settings';

/** What runs keep, written by the main process: several pages may run one project. */
export const runtimeSettingsService = defineService('runtime-settings', {
    /** The changes as JSON. */
    change: method()(v.string(), v.string()),
    /** The file that keeps what the dashboards of an instrument go on with, by the `uuid` of that. */
    findFileOfInstrument: method<string>()(v.string()),
    /** The instrument was deleted for good. */
    forgetInstrument: method()(v.string())
});
