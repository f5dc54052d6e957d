import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';

export const NOTEBOOK_FILE_EXTENSION = 'qel-notebook';

export const isNotebookFile = (path: string): boolean => path.toLowerCase().endsWith(`.${NOTEBOOK_FILE_EXTENSION}`);

const selectionSchema = v.object({
    /** The history or the items of notebooks. */
    storeName: v.string(),
    /** In the order of selecting. */
    ids: v.array(v.string())
});

/** Items that the user has chosen. What their charts show goes with them. */
export type Selection = v.InferOutput<typeof selectionSchema>;

const targetSchema = v.union([v.object({ id: v.string() }), v.object({ name: v.string() })]);

/** A notebook that there is, or a new one. */
export type TargetNotebook = v.InferOutput<typeof targetSchema>;

/**
 * What takes long with notebooks. Each page numbers its work, and hears by `notebookProgressEvent` how far it is. All of
 * it is done or nothing.
 */
export const notebooksService = defineService('notebooks', {
    /** Answers the notebook's id. */
    addItems: method<string>()(v.number(), selectionSchema, targetSchema),
    /** Writes a notebook file, given its path. */
    exportItems: method()(v.number(), selectionSchema, v.string()),
    /** Makes a notebook of a file, given its path and the notebook's name. Answers the notebook's id. */
    importNotebook: method<string>()(v.number(), v.string(), v.string())
});

export interface NotebookProgress {
    work: number;
    /** From 0 to 1. */
    done: number;
    /** The number of the item that it is about, counted from 1, and of all items; 0 where it isn't known. */
    item: number;
    count: number;
}

export const notebookProgressEvent = defineEvent<NotebookProgress>('notebooks/progress');

/** The name that a file gives to its notebook. Fails when it is no notebook file. */
export const readNotebookName = service<string>()('notebooks/read-name', v.string());
