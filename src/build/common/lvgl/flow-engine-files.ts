/*
 * Turns the sources of the flow engine into files fitted to one project. The parts used by all
 * configurations are merged first, since they share one engine. They decide which extra sources
 * are read and which defines of the header get new values. Header and main source are then
 * stripped of the code of options that are off, and the list of files is returned once everything
 * has been read.
 */
import { FIRST_DASHBOARD_ACTION_COMPONENT_TYPE } from '../../../flow/common/component-type-ids.ts';
import { operationIndexes } from '../../../flow/common/expression/built-in-functions.ts';
import { needsMathLibrary } from '../../../flow/common/expression/device-limits.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { UsedParts } from '../assets/used-parts.ts';
import type { BuildFolders, FlowEngineFile } from '../build-folder.ts';
import { cleanupWithLastLineBreak } from '../cleanup/cleanup-source-file.ts';
import type { GeneratedFile } from '../template-files.ts';
import { needsFlowEngine } from './needs-flow-engine.ts';
import { FIND_PRIVATE_HEADER, LVGL_HEADER, PRIVATE_HEADER } from './requirements.ts';

/** "(number == 3 || number == 7)". */
const isOneOf = (numbers: Iterable<number>) => `(${[...new Set(numbers)].sort((a, b) => a - b).map(number => `number == ${number}`).join(' || ') || '0'})`;

/** The flow engine for a device, with the settings of the project and what its configurations use. */
export async function generateSourceCodeForQelFramework(project: Project, usedParts: readonly UsedParts[], read: BuildFolders['readFlowEngine']): Promise<GeneratedFile[]> {
    if (!needsFlowEngine(project)) return [];
    const { compressFlowDefinition, executionQueueSize, expressionEvaluatorStackSize, lvglInclude } = project.settings.build;
    // May hold a name several times when configurations share it; isOneOf drops the duplicates.
    const operations = usedParts.flatMap(({ operations }) => [...operations]);
    // Components from that number on belong to dashboards, so a device engine needs no code for
    // them.
    const actionComponents = usedParts.flatMap(({ components }) => [...components]).filter(typeId => typeId < FIRST_DASHBOARD_ACTION_COMPONENT_TYPE);
    // An option without sources, such as the one for mathematics, only switches code within the
    // header and the main source.
    const parts: { option: string; isUsed: boolean; sources: FlowEngineFile[] }[] = [
        { option: 'QEL_FOR_LVGL_LZ4_OPTION', isUsed: compressFlowDefinition, sources: ['qel-flow-lz4.c', 'qel-flow-lz4.h'] },
        { option: 'QEL_FOR_LVGL_SHA256_OPTION', isUsed: operations.includes('Crypto.sha256'), sources: ['qel-flow-sha256.c', 'qel-flow-sha256.h'] },
        { option: 'QEL_FOR_LVGL_MATH_OPTION', isUsed: operations.some(needsMathLibrary), sources: [] }
    ];
    const sources = parts.flatMap(({ isUsed, sources }) => (isUsed ? sources : []));
    const files: GeneratedFile[] = await Promise.all(sources.map(async path => ({ path, content: await read(path) })));
    const unused = parts.filter(({ isUsed }) => !isUsed).map(({ option }) => option);
    // Each pair is a text of the header and what takes its place. The first text must be exactly
    // what the header says, else the default silently remains. An operation list without entries
    // gives "(0)", which turns all operations off.
    const replacements = [
        ...unused.map(option => [`#define ${option} 1`, `#define ${option} 0`]),
        ['#define QEL_FLOW_QUEUE_SIZE 1000', `#define QEL_FLOW_QUEUE_SIZE ${executionQueueSize}`],
        ['#define QEL_FLOW_EVAL_STACK_SIZE 20', `#define QEL_FLOW_EVAL_STACK_SIZE ${expressionEvaluatorStackSize}`],
        ['#define QEL_FLOW_USES_OPERATION(number) 1', `#define QEL_FLOW_USES_OPERATION(number) ${isOneOf(operations.map(name => operationIndexes[name]!))}`],
        ['#define QEL_FLOW_USES_COMPONENT(number) 1', `#define QEL_FLOW_USES_COMPONENT(number) ${isOneOf(actionComponents)}`],
        ['#define QEL_FLOW_USES_LVGL_ACTION(number) 1', `#define QEL_FLOW_USES_LVGL_ACTION(number) ${isOneOf(usedParts.flatMap(({ lvglActions }) => [...lvglActions]))}`],
        [`#include <${LVGL_HEADER}>`, `#include <${lvglInclude}>`],
        ...(lvglInclude === LVGL_HEADER ? [] : [[PRIVATE_HEADER, FIND_PRIVATE_HEADER]])
    ] as [string, string][];
    // Options that are off count as 0 here, so their #if blocks disappear. The main source needs
    // this too, although its defines stand in the header.
    const resolve = (text: string) => (unused.length > 0 ? cleanupWithLastLineBreak(text, unused.map(option => `${option}=0`)) : text);
    // The replacement is a function because a plain string would have "$&" and the like
    // interpreted by replace, and lvglInclude is free text.
    const header = replacements.reduce((text, [before, after]) => text.replace(before, () => after), await read('qel-flow.h'));
    files.push({ path: 'qel-flow.h', content: resolve(header) }, { path: 'qel-flow.cpp', content: resolve(await read('qel-flow.cpp')) });
    // Comes after the last read: if one fails, the promise is rejected and no success is reported.
    getProjectStore(project).outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, 'QEL Flow engine built');
    return files;
}
