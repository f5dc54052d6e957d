import { withArchive } from '../zip-reader.ts';

/** The names of everything in an archive, in its order. */
export const readZipNames = (zipPath: string): Promise<string[]> => withArchive(zipPath, async (_, entries) => entries.map(entry => entry.name));
