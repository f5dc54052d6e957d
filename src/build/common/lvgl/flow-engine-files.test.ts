/*
 * Feeds the engine generator a short header and source, and checks what becomes of them under
 * various project settings. Each test calls generate, which opens a project, runs the generator
 * and returns the files as contents by path. No engine files are read from disk: the reading
 * function passed in looks texts up in SOURCES.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/register-pages.ts';
import { generateSourceCodeForQelFramework } from './flow-engine-files.ts';

/**
 * The defines have to match the generator's search texts character by character, because a text
 * that isn't found stays as it is without an error.
 */
const SOURCES: Record<string, string> = {
    'qel-flow.h': `#define QEL_FLOW_QUEUE_SIZE 1000
#define QEL_FLOW_EVAL_STACK_SIZE 20
#define QEL_FOR_LVGL_LZ4_OPTION 1
#define QEL_FOR_LVGL_SHA256_OPTION 1
#define QEL_FOR_LVGL_MATH_OPTION 1
#define QEL_FLOW_USES_OPERATION(number) 1
#define QEL_FLOW_USES_COMPONENT(number) 1
#define QEL_FLOW_USES_LVGL_ACTION(number) 1
#include <lvgl/lvgl.h>
#if LVGL_VERSION_MAJOR >= 9
    #include <lvgl/src/lvgl_private.h>
#endif
`,
    'qel-flow.cpp': '#if QEL_FOR_LVGL_LZ4_OPTION\nunpack();\n#endif\n#if QEL_FOR_LVGL_SHA256_OPTION\ndigest();\n#endif\n'
};

async function generate(build: object, operations: string[] = [], general: object = {}) {
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general, build: { generateSourceCodeForQelFramework: true, ...build } });
    // Passed twice below, as if two configurations used the same parts: each number may still
    // appear once in a condition. 7 stands before 3 to show that numbers get sorted, and 30000 has
    // to be dropped as a component of the dashboard.
    const usedParts = { operations: new Set(operations), components: new Set([1001, 30000]), lvglActions: new Set([7, 3]) };
    // A file that SOURCES lacks has its own name as content, which is enough for tests that look
    // at paths.
    const files = await generateSourceCodeForQelFramework(project, [usedParts, usedParts], async name => SOURCES[name] ?? name);
    return Object.fromEntries(files.map(({ path, content }) => [path, content as string]));
}

test('the engine comes with the settings of the project, and without what the project has no use for', async () => {
    const files = await generate({ executionQueueSize: 500, expressionEvaluatorStackSize: 40, lvglInclude: 'lvgl.h' });
    expect(Object.keys(files).sort()).toEqual(['qel-flow.cpp', 'qel-flow.h']);
    expect(files['qel-flow.h']).toMatch(/QUEUE_SIZE 500\n.*STACK_SIZE 40\n.*LZ4_OPTION 0\n.*SHA256_OPTION 0\n.*MATH_OPTION 0\n/);
    expect(files['qel-flow.h']).toContain(`
#define QEL_FLOW_USES_OPERATION(number) (0)
#define QEL_FLOW_USES_COMPONENT(number) (number == 1001)
#define QEL_FLOW_USES_LVGL_ACTION(number) (number == 3 || number == 7)
#include <lvgl.h>
`);
    expect(files['qel-flow.h']).toContain('#elif __has_include("src/lvgl_private.h")');
    expect(files['qel-flow.cpp']).not.toMatch(/unpack|digest/);
});

test('a compressed image and digests bring their files along', async () => {
    const files = await generate({ compressFlowDefinition: true }, ['Crypto.sha256', 'Math.sin']);
    expect(Object.keys(files).sort()).toEqual(['qel-flow-lz4.c', 'qel-flow-lz4.h', 'qel-flow-sha256.c', 'qel-flow-sha256.h', 'qel-flow.cpp', 'qel-flow.h']);
    expect(files['qel-flow.h']).toMatch(/LZ4_OPTION 1\n.*SHA256_OPTION 1\n.*MATH_OPTION 1\n.*OPERATION\(number\) \(number == \d+ \|\| number == 212\)/);
    // With no option switched off, the source isn't cleaned up and comes back unchanged.
    expect(files['qel-flow.cpp']).toBe(SOURCES['qel-flow.cpp']);
});

// The second row has the setting switched on, so there the project type alone decides.
test.each([[{ generateSourceCodeForQelFramework: false }, {}], [{}, { projectType: 'dashboard' }]])('other projects have an engine of their own: %j %j', async (build, general) => {
    expect(await generate(build, [], general)).toEqual({});
});
