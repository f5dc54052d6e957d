import * as v from 'valibot';

/** How a file is sent to an instrument. The templates hold "<file>", "<filesize>" and "<chunk>" where these go. */
export const uploadInstructionsSchema = v.object({
    /** The local file; when empty, `sourceData` is sent. */
    sourceFilePath: v.optional(v.string(), ''),
    sourceData: v.optional(v.union([v.string(), v.instance(Uint8Array)])),
    /** The MIME type of data that comes from no file. */
    sourceFileType: v.optional(v.string()),
    destinationFileName: v.string(),
    destinationFolderPath: v.optional(v.string(), ''),
    shortFileName: v.optional(v.boolean(), true),
    startCommandTemplate: v.string(),
    fileSizeCommandTemplate: v.optional(v.string(), ''),
    sendChunkCommandTemplate: v.string(),
    finishCommandTemplate: v.optional(v.string(), ''),
    abortCommandTemplate: v.optional(v.string(), ''),
    /** Bytes per chunk. */
    chunkSize: v.pipe(v.number(), v.integer(), v.minValue(1)),
    favoriteDestinationPaths: v.optional(v.array(v.object({ ext: v.string(), path: v.string() })))
});

export type UploadInstructions = v.InferOutput<typeof uploadInstructionsSchema>;
