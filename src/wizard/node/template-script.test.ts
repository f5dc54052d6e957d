/*
 * Runs small scripts through the interpreter against a real file in a temporary folder. The first
 * group shows that each supported form of module can rename and replace; the second shows that a
 * script which fails, or reaches for what it isn't given, is rejected and leaves the file as it
 * was.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { runTemplateScript } from './template-script.ts';

let folder: string;
beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'script-'));
    // "$&" would mean the matched text in an ordinary replacement string; here and in the
    // project's name it has to stay literal.
    writeFileSync(join(folder, 'a.txt'), 'NAME and NAME, $& too');
});
afterEach(() => rmSync(folder, { recursive: true }));

const run = (source: string) =>
    runTemplateScript({
        source,
        projectDirPath: '/projects/Lamp',
        projectName: 'Lamp $&',
        resolve: path => {
            if (path.includes('..')) throw new Error(`"${path}" leads out`);
            return join(folder, path);
        }
    });

const BODY = `async ({ projectName, projectDirPath, renameFile, replaceInFile }) => {
    await replaceInFile('a.txt', 'NAME', projectName);
    await replaceInFile('a.txt', 'too', projectDirPath);
    await renameFile('a.txt', 'b.txt');
}`;

test.each([
    ['CommonJS', `module.exports = ${BODY}`],
    ['CommonJS with a default export', `exports.default = ${BODY}`],
    ['an ES module', `export default ${BODY}`]
])('a script as %s renames and replaces', async (_, source) => {
    await run(source);
    // Were the replacement read as a pattern, "Lamp $&" would come out as "Lamp NAME".
    expect(readFileSync(join(folder, 'b.txt'), 'utf8')).toBe('Lamp $& and Lamp $&, $& /projects/Lamp');
});

test.each([
    ['a refused path', `module.exports = ({ renameFile }) => renameFile('a.txt', '../a.txt')`, 'leads out'],
    ['an error', `module.exports = () => { throw new Error('no wheels') }`, 'no wheels'],
    ['Node', `module.exports = () => require('fs')`, 'require'],
    ['the process', `module.exports = () => process.exit()`, 'process'],
    ['the way out of a context', `module.exports = ({ renameFile }) => renameFile.constructor('return process')()`, 'process'],
    ['the network', `export default () => fetch('https://example.com')`, 'fetch'],
    ['broken code', `module.exports = (`, 'unexpected token'],
    ['no function', `exports.a = 1`, 'exports no function'],
    ['waiting forever', `module.exports = () => new Promise(() => {})`, 'never comes']
])('%s ends the script as a failure', async (_, source, message) => {
    await expect(run(source)).rejects.toThrow(message);
    // This holds for the refused path too, because both paths are resolved before anything is
    // renamed.
    expect(readFileSync(join(folder, 'a.txt'), 'utf8')).toBe('NAME and NAME, $& too');
});
