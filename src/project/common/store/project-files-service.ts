import * as v from 'valibot';
import { defineService, method } from '../../../platform/common/messages/contract.ts';

/** The files of projects, as a page reaches them through the main process. */
export const projectFilesService = defineService('project-files', {
    read: method<Uint8Array>()(v.string()),
    fetch: method<Uint8Array>()(v.string()),
    write: method()(v.string(), v.union([v.string(), v.instance(Uint8Array)])),
    exists: method<boolean>()(v.string())
});
