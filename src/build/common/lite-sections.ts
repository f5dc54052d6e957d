import { providedFunction } from '../../base/common/provided.ts';
import type { Project } from '../../project/common/project/project.ts';
import type { BuildFolders } from './build-folder.ts';
import type { GeneratedFile } from './template-files.ts';

/** The sections of a project for the smallest devices, with the code of its pages and flows. What can't be built ends with an exception. */
export const [buildLiteSections, provideLiteSections] = providedFunction<(project: Project, configuration: string | undefined) => ReadonlyMap<string, string>>(() => {
    throw new Error('The part for lite projects is not loaded');
});

/** The library that the code calls. */
export async function generateSourceCodeForQelGuiLite(read: BuildFolders['readFlowEngine']): Promise<GeneratedFile[]> {
    return Promise.all((['qel-gui-lite.c', 'qel-gui-lite.h'] as const).map(async path => ({ path, content: await read(path) })));
}
