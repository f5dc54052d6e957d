import { MessageType } from '../../../project/common/messages/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { BuildFolders } from '../build-folder.ts';
import { cleanupSourceFile } from '../cleanup/cleanup-source-file.ts';
import type { GeneratedFile } from '../template-files.ts';
import { FIND_PRIVATE_HEADER, LVGL_HEADER, PRIVATE_HEADER } from './requirements.ts';

/** The parts that a project may do without, each with files of its own. */
const PARTS = [
    { option: 'QEL_FOR_LVGL_LZ4_OPTION', name: 'qel-flow-lz4' },
    { option: 'QEL_FOR_LVGL_SHA256_OPTION', name: 'qel-flow-sha256' }
] as const;

export const needsFlowEngine = ({ projectTypeTraits: { isLVGL, hasFlowSupport }, settings }: Project): boolean =>
    isLVGL && hasFlowSupport && settings.build.generateSourceCodeForQelFramework;

/** The flow engine for a device, with the settings of the project. */
export async function generateSourceCodeForQelFramework(project: Project, usingSha256: boolean, read: BuildFolders['readFlowEngine']): Promise<GeneratedFile[]> {
    if (!needsFlowEngine(project)) return [];
    const { compressFlowDefinition, executionQueueSize, expressionEvaluatorStackSize, lvglInclude } = project.settings.build;
    const isUsed = [compressFlowDefinition, usingSha256];
    const files: GeneratedFile[] = await Promise.all(
        PARTS.filter((_, index) => isUsed[index]).flatMap(({ name }) => ([`${name}.c`, `${name}.h`] as const).map(async path => ({ path, content: await read(path) })))
    );
    const unused = PARTS.filter((_, index) => !isUsed[index]).map(({ option }) => option);
    const replacements = [
        ...unused.map(option => [`#define ${option} 1`, `#define ${option} 0`]),
        ['#define QEL_FLOW_QUEUE_SIZE 1000', `#define QEL_FLOW_QUEUE_SIZE ${executionQueueSize}`],
        ['#define QEL_FLOW_EVAL_STACK_SIZE 20', `#define QEL_FLOW_EVAL_STACK_SIZE ${expressionEvaluatorStackSize}`],
        [`#include <${LVGL_HEADER}>`, `#include <${lvglInclude}>`],
        ...(lvglInclude === LVGL_HEADER ? [] : [[PRIVATE_HEADER, FIND_PRIVATE_HEADER]])
    ] as [string, string][];
    const resolve = (text: string) => (unused.length > 0 ? cleanupSourceFile(text, unused.map(option => `${option}=0`)) : text);
    const header = replacements.reduce((text, [before, after]) => text.replace(before, () => after), await read('qel-flow.h'));
    files.push({ path: 'qel-flow.h', content: resolve(header) }, { path: 'qel-flow.cpp', content: resolve(await read('qel-flow.cpp')) });
    project._store!.outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, 'QEL Flow engine built');
    return files;
}
