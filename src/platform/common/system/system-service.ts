import * as v from 'valibot';
import { defineService, method } from '../messages/contract.ts';

/** What the main process does with the system around the application. */
export const systemService = defineService('system', {
    /** Closes every window, each asked first, and starts the application again. */
    restart: method()(),
    /** Shows a file in the system's file manager. */
    showItemInFolder: method()(v.string()),
    /** The path of the Python interpreter that commands find here; fails when there is none. */
    findPython: method<string>()()
});
