import * as v from 'valibot';
import { service } from '../../platform/common/database/service.ts';
import type { ObjectGroup } from './item-contents.ts';

export const SCRAPBOOK_FILE_EXTENSION = 'qel-scrapbook';

/** Of the project in an item, in bytes: it has to fit into a message. */
export const LONGEST_ITEM = 24 << 20;

/** An item as it stands in a scrapbook file, without its project, which may be large. */
export interface StoredItem {
    id: string;
    name: string;
    description: string;
    /** Tells one text of the project from another. */
    digest: string;
    /** The names of what the item holds; absent when there is no project in it that can be read. */
    contents?: ObjectGroup<string>[] | undefined;
}

/** The text of a project. */
export type ProjectBytes = Uint8Array<ArrayBuffer>;

/** Reads a scrapbook file. A new one is made where there is none, if that is wanted. */
export const readScrapbook = service<StoredItem[]>()('scrapbook/read', v.object({ path: v.string(), mayCreate: v.boolean() }));

/** Answers the text of an item's project. */
export const readItemProject = service<{ project: ProjectBytes; digest: string }>()('scrapbook/read-project', v.object({ path: v.string(), id: v.string() }));

const project = v.pipe(v.instance(Uint8Array), v.maxLength(LONGEST_ITEM));
const known = v.partial(v.object({ name: v.string(), description: v.string(), digest: v.string() }));
const values = v.partial(v.object({ name: v.string(), description: v.string(), project, /** Where an item that was deleted has stood. */ place: v.number() }));

/** What there was or is of an item; nothing: no item. */
export type KnownItem = v.InferOutput<typeof known>;
export type ItemValues = v.InferOutput<typeof values>;

/** The code of the error when the file no longer holds what the window has seen there. */
export const OUTDATED = 'outdated';

/**
 * Makes, changes or deletes one item, if the file holds what whoever asks takes for granted. It is on the disk when the answer comes,
 * which gives the project's text that was there before, the place of a deleted item, and what is to be known of the new one.
 */
export const changeItem = service<Partial<Pick<StoredItem, 'digest' | 'contents'>> & { formerProject?: ProjectBytes; formerPlace?: number }>()(
    'scrapbook/change-item',
    v.object({ path: v.string(), id: v.string(), from: v.nullable(known), to: v.nullable(values) })
);
