import { providedFunction } from '../../base/common/provided.ts';
import type { Project } from '../../project/common/project/project.ts';
import type { BuildFolders } from './build-folder.ts';
import type { GeneratedFile } from './template-files.ts';

/** Makes the sections of a project for the smallest devices, with the code of its pages and flows. What can't be built ends with an exception. */
export type BuildLiteSections = (project: Project, configuration: string | undefined) => ReadonlyMap<string, string>;

export const [loadLiteBuild, provideLiteBuild] = providedFunction<() => Promise<BuildLiteSections>>(() => {
    throw new Error('The part for lite projects is not provided');
});

/** The library that the code calls. */
export async function generateSourceCodeForQelGuiLite(read: BuildFolders['readFlowEngine']): Promise<GeneratedFile[]> {
    return Promise.all((['qel-gui-lite.c', 'qel-gui-lite.h'] as const).map(async path => ({ path, content: await read(path) })));
}
