/*
 * Tries projects that depend on an extension: one that uses it, one that imports that project, and
 * some whose extensions are missing. The projects are written as plain objects and saved as JSON
 * where a test needs them. Each test has an application and a copy of the extensions of its own,
 * as one of them changes the code of an extension. The figures on the running page tell whether
 * the code of the extension was really called.
 */
import { cpSync, mkdirSync, readFileSync, renameSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from './application.ts';

let application: Application;
beforeEach(() => {
    application = new Application();
    // Copied before any test starts the application, so the extensions are there from its first
    // look.
    cpSync('tests/data/extensions', inFolder('extensions'), { recursive: true });
});
afterEach(() => application.dispose());

const inFolder = (name: string) => join(application.userData, name);

/**
 * What is given in `more` comes last and so replaces the default value of '0'.
 */
const variable = (name: string, type: string, more = {}) => ({ name, type, defaultValue: '0', ...more });
/**
 * Starts as null, so a run has no lamp until the dialog has been filled in.
 */
const lamp = variable('lamp', 'object:bench-lamps/Lamp', { defaultValue: 'null', persistent: true });
const text = (data: string, top: number) => ({ type: 'TextDashboardWidget', data, left: 20, top, width: 200, height: 30 });

/** A lamp that is dimmed to half of its power by an action, which other projects can call as well. */
const lamps = {
    settings: { general: { projectVersion: 'v3', projectType: 'dashboard', extensions: [{ extensionName: 'bench-lamps' }] }, build: {} },
    variables: { globalVariables: [lamp, variable('power', 'double')], structures: [], enums: [] },
    userPages: [
        {
            name: 'Main',
            ...{ left: 0, top: 0, width: 300, height: 200 },
            ...describeFlow({ start: 'Start', call: { type: 'CallAction', action: 'halve' }, size: text('"Lamp of " + lamp.watts + " W"', 20), power: text('"Power: " + power', 60) }, ['start -> call'])
        }
    ],
    actions: [
        {
            name: 'halve',
            ...describeFlow(
                { begin: 'Start', dim: { type: 'bench-lamps/Dim', lamp: 'lamp', part: '0.5' }, keep: { ...setVariable('power = watts'), customInputs: [{ name: 'watts', type: 'double' }] } },
                ['begin -> dim', 'dim.watts -> keep.watts']
            )
        }
    ]
};

/**
 * Names no extension and has no variables: the lamp, the action and the power are reached through
 * the prefix `lamps`. The path of the import has no folder, so both files must lie side by side.
 */
const guests = {
    settings: { general: { projectVersion: 'v3', projectType: 'dashboard', imports: [{ projectFilePath: 'lamps.qel-project', importAs: 'lamps' }] }, build: {} },
    userPages: [
        { name: 'Main', left: 0, top: 0, width: 300, height: 200, ...describeFlow({ start: 'Start', call: { type: 'CallAction', action: 'lamps.halve' }, power: text('"Here: " + lamps.power', 20) }, ['start -> call']) }
    ]
};

async function runWithLamp(tab: Locator, watts: string) {
    await tab.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
    // The dialog is looked for in the whole page, as it isn't inside the tab that was started.
    const dialog = tab.page().getByRole('dialog', { name: 'Lamp' });
    await dialog.getByLabel('Watts').fill(watts);
    await dialog.getByRole('button', { name: 'OK' }).click();
}

test('what an extension brings runs, is built alike with and without a window, and serves projects that import it', async () => {
    // The same two projects in two folders, so that the build by button and the one by option
    // don't write to the same file.
    for (const folder of ['button', 'option']) {
        mkdirSync(inFolder(folder));
        writeFileSync(inFolder(`${folder}/lamps.qel-project`), JSON.stringify(lamps));
        writeFileSync(inFolder(`${folder}/guests.qel-project`), JSON.stringify(guests));
    }
    const page = await application.start(inFolder('button/lamps.qel-project'));
    const tab = page.getByRole('main', { name: 'lamps' });
    await runWithLamp(tab, '40');
    // The action dims to 0.5, so 40 W give a power of 20. The first text shows that the lamp
    // arrived, the second that the output of the extension's action went on into the variable.
    await tab.getByText('Lamp of 40 W').waitFor();
    await tab.getByText('Power: 20').waitFor();
    await page.keyboard.press('Shift+F5');

    await tab.getByRole('toolbar', { name: 'Project' }).getByRole('button', { name: 'Build', exact: true }).click();
    await page.getByText('Build successful').waitFor();
    // This start builds and ends, and its exit code is what comes back. The output is given as the
    // message, so a failed build explains itself.
    expect(await application.startAgain('--build-project', inFolder('option/lamps.qel-project')), application.output).toBe(0);
    // Read as base64, so that files with any bytes can be compared as strings.
    const [byButton, byOption] = ['button', 'option'].map(folder => readFileSync(inFolder(`${folder}/lamps.qel-dashboard`), 'base64'));
    expect(byOption).toBe(byButton);

    await application.startAgain(inFolder('button/guests.qel-project'));
    const importing = page.getByRole('main', { name: 'guests' });
    // The project asks for a lamp although only the imported one has such a variable. Half of 30
    // is the 15 expected below; the other number makes sure it isn't the result of the first run.
    await runWithLamp(importing, '30');
    await importing.getByText('Here: 15').waitFor();
});

test('a project that is reloaded uses the code of a linked extension as it is now', async () => {
    renameSync(inFolder('extensions/bench-lamps'), inFolder('in-work'));
    // The extension is now a link to a folder elsewhere, as when somebody works on it. On Windows
    // a junction can be made without special rights; other systems ignore this argument.
    symlinkSync(inFolder('in-work'), inFolder('extensions/bench-lamps'), 'junction');
    writeFileSync(inFolder('lamps.qel-project'), JSON.stringify(lamps));
    const page = await application.start(inFolder('lamps.qel-project'));
    const tab = page.getByRole('main', { name: 'lamps' });
    // The project has to be open with the old code first, otherwise the change would be there from
    // the start and reloading would prove nothing.
    await tab.getByRole('toolbar', { name: 'Project' }).waitFor();
    const main = readFileSync(inFolder('in-work/main.js'), 'utf8');
    // The title of the dialog is the sign that the new code runs, so the text replaced here must
    // occur in the file just like this.
    writeFileSync(inFolder('in-work/main.js'), main.replace("title: 'Lamp'", "title: 'Better lamp'"));
    // Passed on to the running application, which reloads the project in its window; there is no
    // restart that would load the code afresh anyway.
    await application.startAgain('--reload-project');
    await page.getByText('Project reloaded').waitFor();
    await tab.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
    await page.getByRole('dialog', { name: 'Better lamp' }).waitFor();
});

test('without extensions that it or an imported project lacks the project is still edited', async () => {
    const withExtensions = (names: string[], more = {}) => {
        // `more` is spread last, so it can add imports to the general settings or replace the list
        // of extensions. The rest of the lamps project stays as it is.
        const general = { ...lamps.settings.general, extensions: names.map(extensionName => ({ extensionName })), ...more };
        return JSON.stringify({ ...lamps, settings: { ...lamps.settings, general } });
    };
    writeFileSync(inFolder('sirens.qel-project'), withExtensions(['sirens']));
    // One of the two named here is installed and must not be reported. The import lacks another
    // one, which the project itself doesn't mention.
    writeFileSync(inFolder('lights.qel-project'), withExtensions(['bench-lamps', 'horns'], { imports: [{ projectFilePath: 'sirens.qel-project', importAs: 'loud' }] }));
    const page = await application.start(inFolder('lights.qel-project'));
    await page.getByText('Install missing extensions:').waitFor();
    // Both the missing extension of the project and that of its import are listed, without
    // bench-lamps.
    expect(await page.getByRole('listitem').filter({ hasText: 'Unknown extension' }).locator('span').allTextContents()).toEqual(['horns', 'sirens']);
    await page.getByRole('button', { name: 'Edit Project' }).click();
    await page.getByRole('tab', { name: 'Checks' }).click();
    await page.getByText('Extension sirens, which this project uses, is not installed').waitFor();
    await page.getByRole('button', { name: 'Settings' }).click();
    // `and` asks for both on the same element: the button that can't be pressed must itself give
    // the reason as its title.
    await page.getByRole('button', { name: 'Install', disabled: true }).and(page.getByTitle('Unknown extension', { exact: true })).waitFor();
});
