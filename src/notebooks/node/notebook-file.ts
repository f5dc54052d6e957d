import * as v from 'valibot';

// A notebook file is a zip archive: one text describes all items, and each item with bytes has a file of its own.

export const CONTENT_NAME = 'notebook.json';

export const dataName = (id: string) => `${id}.data`;

/** Characters of the description; longer texts can't be read back. */
export const MAX_CONTENT = 400_000_000;

/** Where items came from, by keys that they name. */
export const sourcesSchema = v.record(v.string(), v.object({ instrumentName: v.string(), instrumentExtensionId: v.string() }));

export const notebookContentSchema = v.object({
    name: v.string(),
    sources: sourcesSchema,
    items: v.array(
        v.object({
            id: v.string(),
            date: v.pipe(
                v.string(),
                v.transform(text => Date.parse(text)),
                v.number('This is no date')
            ),
            type: v.string(),
            /** As the history has it. The items that charts name are those of this file. */
            message: v.string(),
            source: v.optional(v.string())
        })
    )
});

export type NotebookContent = v.InferOutput<typeof notebookContentSchema>;
