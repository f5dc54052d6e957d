import { getFileName } from '../../../base/common/file-names.ts';
import type { FileHistoryItem } from './file-item.tsx';

/** The name under which the samples of a file are saved, from the name that the file had. */
export function csvNameOf({ fileState: { sourceFilePath } }: FileHistoryItem): string | undefined {
    return sourceFilePath && `${getFileName(sourceFilePath).replace(/\.[^.]*$/, '')}.csv`;
}
