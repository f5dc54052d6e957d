import { getFileNameWithoutExtension } from '../../base/common/file-names.ts';
import { isInScrapbook, SCRAPBOOK_ITEM_FILE_PREFIX } from '../../project/common/store/file-paths.ts';

/** Stands wherever the path of a project file does: the project is an item of a scrapbook. */
export const getItemUrl = (filePath: string, id: string): string => `${SCRAPBOOK_ITEM_FILE_PREFIX}${filePath}|${id}`;

export function parseItemUrl(text: string): { filePath: string; id: string } | undefined {
    const end = text.indexOf('|');
    return isInScrapbook(text) && end >= 0 ? { filePath: text.slice(SCRAPBOOK_ITEM_FILE_PREFIX.length, end), id: text.slice(end + 1) } : undefined;
}

/** How a scrapbook file is called. */
export const getScrapbookName = (filePath: string): string => getFileNameWithoutExtension(filePath);
