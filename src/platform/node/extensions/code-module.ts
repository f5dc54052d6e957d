import { realpathSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createRequire, isBuiltin } from 'node:module';
import { sep } from 'node:path';
import { pathToFileURL } from 'node:url';
import { Script } from 'node:vm';

const REQUIRE = /\brequire\s*\(\s*(['"])([^'"\n]+)\1\s*\)/g;

interface CommonJsFile {
    source: string;
    /** Where the texts given to `require` lead: numbers of other files. */
    requires: Record<string, number>;
}

/**
 * A file of an extension's code as a module that a page can load. ES modules stay as they are. A CommonJS module becomes
 * one, together with all files that it requires, as far as they lie in one of the folders.
 */
export async function toPageModule(file: string, folders: readonly string[]): Promise<string> {
    const source = await readFile(file, 'utf8');
    return isCommonJs(source, file) ? wrap(await collect(file, folders.flatMap(realPath))) : source;
}

/** The address under which a program without a window can import the same module. */
export async function getModuleAddress(file: string, folders: readonly string[]): Promise<string> {
    const isWhole = isCommonJs(await readFile(file, 'utf8'), file);
    return isWhole ? `data:text/javascript,${encodeURIComponent(await toPageModule(file, folders))}` : pathToFileURL(file).href;
}

function realPath(path: string): string[] {
    try {
        return [realpathSync(path)];
    } catch {
        return [];
    }
}

const asFunction = (source: string): string => `function (module, exports, require) {${source.replace(/^#!/, '//')}\n}`;

/** Only parsed, never run: what is no function body is an ES module, or broken, which the page will say. */
function isCommonJs(source: string, filename: string): boolean {
    try {
        new Script(`'use strict';(${asFunction(source)})`, { filename });
        return true;
    } catch {
        return false;
    }
}

async function collect(entry: string, folders: readonly string[]): Promise<CommonJsFile[]> {
    const paths = [entry];
    const files: CommonJsFile[] = [];
    for (let i = 0; i < paths.length; i++) {
        const path = paths[i]!;
        const file: CommonJsFile = { source: await readSource(path), requires: {} };
        for (const [, , name] of file.source.matchAll(REQUIRE)) {
            const target = resolve(path, name!, folders);
            if (target === undefined) continue;
            if (!paths.includes(target)) paths.push(target);
            file.requires[name!] = paths.indexOf(target);
        }
        files.push(file);
    }
    return files;
}

async function readSource(path: string): Promise<string> {
    const text = await readFile(path, 'utf8');
    if (path.endsWith('.json')) return `module.exports = ${text}`;
    return isCommonJs(text, path) ? text : `throw new SyntaxError(${JSON.stringify(`${path} is no CommonJS module`)});`;
}

/** The real path of a required file; nothing for what the page has to answer. */
function resolve(from: string, name: string, folders: readonly string[]): string | undefined {
    if (isBuiltin(name)) return;
    try {
        const path = createRequire(from).resolve(name);
        return !path.endsWith('.node') && folders.some(folder => path.startsWith(folder + sep)) ? path : undefined;
    } catch {
        return;
    }
}

/** What a file requires comes from the application's helpers first, so that there is one copy of each, then from its package. */
function wrap(files: CommonJsFile[]): string {
    const list = files.map(({ source, requires }) => `[${JSON.stringify(requires)}, ${asFunction(source)}]`);
    return `const process = { env: { NODE_ENV: 'production' } };
const global = globalThis;
const loaded = [];
const load = index => {
    if (loaded[index]) return loaded[index].exports;
    const module = (loaded[index] = { exports: {} });
    files[index][1].call(module.exports, module, module.exports, name => find(files[index][0], name));
    return module.exports;
};
const find = (requires, name) => {
    const helpers = globalThis.brivonHelpers ?? {};
    if (Object.hasOwn(helpers, name)) return helpers[name];
    if (Object.hasOwn(requires, name)) return load(requires[name]);
    throw new Error('Cannot find module "' + name + '"');
};
const files = [${list.join(',\n')}];
const result = load(0);
export default result?.default ?? result;
`;
}
