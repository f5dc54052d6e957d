import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import variant from '@jitl/quickjs-singlefile-mjs-release-sync';
import { newQuickJSWASMModuleFromVariant, type QuickJSContext, type QuickJSHandle } from 'quickjs-emscripten-core';
import { messageOf } from '../../base/common/error-message.ts';

export interface TemplateScript {
    /** An ES or a CommonJS module whose export is one function. */
    source: string;
    projectDirPath: string;
    projectName: string;
    /** Where a relative path leads; refuses what lies outside the project. */
    resolve: (path: string) => string;
}

const MEMORY_LIMIT = 64 << 20;
const STACK_LIMIT = 512 << 10;

/** What the script's function is called with. Nothing else of the application or the system is within its reach. */
const CALL = `(async (run, values, renameFile, replaceInFile) => {
    await run({ ...values, renameFile: async (from, to) => renameFile(from, to), replaceInFile: async (...args) => replaceInFile(...args) });
})`;

/** Runs the script that adapts a copy of a template, in an interpreter of its own. */
export async function runTemplateScript({ source, projectDirPath, projectName, resolve }: TemplateScript): Promise<void> {
    const engine = await newQuickJSWASMModuleFromVariant(variant);
    const vm = engine.newContext();
    vm.runtime.setMemoryLimit(MEMORY_LIMIT);
    vm.runtime.setMaxStackSize(STACK_LIMIT);

    const operation = (name: string, run: (...args: string[]) => void) =>
        vm.newFunction(name, (...args) => {
            try {
                run(...args.map(arg => vm.getString(arg)));
                return vm.undefined;
            } catch (error) {
                return { error: vm.newError(messageOf(error)) };
            }
        });
    const renameFile = operation('renameFile', (from, to) => renameSync(resolve(from), resolve(to)));
    const replaceInFile = operation('replaceInFile', (file, search, replacement) => {
        const path = resolve(file);
        writeFileSync(path, readFileSync(path, 'utf8').replaceAll(search, () => replacement));
    });
    const values = vm.unwrapResult(vm.evalCode(`(${JSON.stringify({ projectDirPath, projectName })})`));
    const run = readFunction(vm, source);
    const call = vm.unwrapResult(vm.evalCode(CALL));
    const promise = vm.unwrapResult(vm.callFunction(call, vm.undefined, run, values, renameFile, replaceInFile));
    const ended = vm.resolvePromise(promise);
    vm.unwrapResult(vm.runtime.executePendingJobs());
    if (vm.getPromiseState(promise).type === 'pending') throw new Error('The script of the template waits for something that never comes');
    vm.unwrapResult(await ended);
}

/** What cannot be the body of a function is an ES module, or broken, which the interpreter will say. */
function readFunction(vm: QuickJSContext, source: string): QuickJSHandle {
    const commonJs = vm.evalCode(`(module => { ((module, exports) => {${source}\n})(module, module.exports); return module.exports; })`, 'post.js');
    let exported: QuickJSHandle;
    if (commonJs.error) exported = vm.unwrapResult(vm.evalCode(source, 'post.js', { type: 'module' }));
    else exported = vm.unwrapResult(vm.callFunction(commonJs.value, vm.undefined, vm.unwrapResult(vm.evalCode('({ exports: {} })'))));
    const run = vm.typeof(exported) === 'function' ? exported : vm.getProp(exported, 'default');
    if (vm.typeof(run) !== 'function') throw new Error('The script of the template exports no function');
    return run;
}
