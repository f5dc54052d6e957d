// `npm test`: does all the set-up that is missing, then checks types and imports, runs the tests, and uses the built
// application in a real browser. Every step has to run something. `npm test -- FILE` runs one test file, of either kind.
import { spawnSync } from 'node:child_process';
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join, relative } from 'node:path';
import { stripVTControlCharacters } from 'node:util';
import { installPackages, loadSource, root } from './setup.mjs';

/** Each journey keeps an application and a browser busy. */
const SOME_AT_ONCE = `--maxWorkers=${Math.min(4, Math.ceil(availableParallelism() / 2))}`;
const start = Date.now();
const fail = message => {
    console.error(`\nFAILED: ${message}`);
    process.exit(1);
};

await installPackages(['chromium', 'xvfb', 'g++', 'git', 'umockdev']);
const { findBrowser, missingBrowserMessage } = await loadSource('src/platform/node/desktop/find-browser.ts');
const environment = { ...process.env, BRIVON_BROWSER: findBrowser()?.path ?? fail(missingBrowserMessage()) };

const files = process.argv.slice(2);
if (files.length > 0) {
    const areJourneys = !files.every(file => /\bsrc\b/.test(file));
    runTests(files.join(' '), files, ...(areJourneys ? [SOME_AT_ONCE] : []));
    process.exit();
}

step('Types and imports');
if (spawnSync(process.execPath, ['scripts/check.mjs'], { cwd: root, stdio: 'inherit' }).status !== 0) fail('types and imports');
const tests = runTests('Tests', ['src/']);
const journeys = runTests('Journeys in a real browser', ['tests/journeys/'], SOME_AT_ONCE);
console.log(`\nTypes and imports, ${tests} tests and ${journeys} journeys took ${Math.round((Date.now() - start) / 1000)} s.`);
console.log(`Tests: ${tests + journeys} passed, 0 failed`);
process.exit();

function step(name) {
    console.log(`\n== ${name}`);
}

/** Answers how many tests passed. */
function runTests(name, places, ...options) {
    step(name);
    const reports = mkdtempSync(join(tmpdir(), 'brivon-test-'));
    const report = join(reports, 'report.json');
    const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`];
    const { status } = spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...places, ...options, ...reporters], { cwd: root, stdio: 'inherit', env: environment });
    const { numPassedTests: passed = 0, testResults = [] } = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {};
    rmSync(reports, { recursive: true });
    if (status !== 0) fail([name.toLowerCase(), ...testResults.flatMap(listFailures)].join('\n'));
    if (!passed) fail(`${name.toLowerCase()}: there were none to run in ${places}`);
    return passed;
}

/** Those of one file, a line each. All that is known of them stands above. */
function listFailures({ name: path, status, message, assertionResults }) {
    const file = relative(root, path);
    const failed = assertionResults.filter(test => test.status === 'failed').map(({ fullName, failureMessages: [reason = ''] }) => `${fullName}: ${reason}`);
    // A file that can't be loaded has no tests.
    if (failed.length === 0 && status === 'failed') failed.push(message);
    return failed.map(text => `  ${file}: ${stripVTControlCharacters(text).split('\n')[0]}`);
}
