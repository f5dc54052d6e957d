/*
 * Answers requests for a merged file: reads both sides and their base from the history as JSON,
 * and lets mergeProjects join them.
 */
import { provideMergeFile } from '../../editor/browser/project-tab/others-changes.ts';
import type { JsonObject } from '../../project/common/model/class-info.ts';
import { mergeProjects } from '../../project/common/file/merge-projects.ts';
import type { MergeSide } from '../common/project-history-service.ts';
import { readFromHistory } from './load-revisions.ts';

const readSide = async (filePath: string, side: MergeSide) => JSON.parse(await readFromHistory(filePath, { side: String(side) })) as JsonObject;

provideMergeFile(async filePath => {
    // One side that can't be read or parsed ends the attempt, while a missing base merely becomes
    // an empty object.
    const sides = await Promise.all([readSide(filePath, 2), readSide(filePath, 3)]).catch(() => undefined);
    if (!sides) return undefined;
    // Both may have added the file.
    const base = await readSide(filePath, 1).catch(() => ({}));
    const { project, disputed } = mergeProjects(base, ...sides);
    return { text: JSON.stringify(project), disputed };
});
