/*
 * Compares two revisions of a generated project and sets that against loading a single one. The
 * second revision is the first with some components moved. Loading and comparing go through
 * `inSlices`, which lets the last row ask for the longest hold of the page, while the reference
 * loads in one go.
 */
import { diffProjects } from '../../src/changes/common/diff.ts';
import type { ObjectChanges } from '../../src/changes/common/change-records.ts';
import type { JsonObject } from '../../src/project/common/model/class-info.ts';
import { loadProject, loadProjectInSteps } from '../../src/project/common/store/project-text.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { inSlices } from '../../src/project/common/work-in-slices.ts';
import { generateProject, OBJECTS_OF_A_PAGE } from './generated-project.ts';
import { longestHold } from './longest-hold.ts';
import { measureByTurns, timeOf } from './times.ts';

const PAGES = 80;

export const name = `Comparing revisions (${(PAGES * OBJECTS_OF_A_PAGE).toLocaleString('en')} objects)`;

export async function run() {
    const before = generateProject(PAGES);
    const changed = JSON.parse(before) as JsonObject;
    // `slice` copies the list but not the components, so the shift by 8 lands in `changed` itself.
    // With 80 pages that is at most 1,600 moved components.
    for (const { components } of changed.userPages) for (const component of components.slice(0, 20)) component.left += 8;
    const after = JSON.stringify(changed, undefined, 2);

    const store = ProjectStore.create({ type: 'read-only' });
    const load = (text: string) => inSlices(loadProjectInSteps(store, text));
    const compare = async (): Promise<ObjectChanges> => inSlices(diffProjects(await load(before), await load(after)));
    // The order matters: the results are taken apart below as loading first, then comparing.
    const works = [() => loadProject(store, after), compare];
    const [loading, comparing] = (await measureByTurns(works.map(work => () => timeOf(work)), { warmUp: 2, rounds: 9 })) as [number, number];
    return [
        { label: 'Loading one', value: loading, unit: 'ms' },
        { label: 'Loading two and comparing them, against that', value: comparing / loading, limit: 3, unit: 'x' },
        { label: 'Longest hold of the page by that', value: await longestHold(compare), limit: 50, unit: 'ms' }
    ];
}
