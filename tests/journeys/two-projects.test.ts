/*
 * Opens several projects in one application and checks what passes between them: pasted objects,
 * imported actions, and the choice of the window that edits a project. The tests share that
 * application and run in the order in which they stand; the third one needs the tabs "caller" and
 * "library" that the second has left. Project files are put into the user data folder and opened
 * with `startAgain`, which hands them to the running application, so a page obtained earlier stays
 * usable. A second window is closed by the test that opened it.
 */
import { cpSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/**
 * Relative to the working directory, so the tests must be started in the folder that contains
 * `resources`.
 */
const EXAMPLES = 'resources/projects/examples';

/**
 * Works on a copy in the user data, so the examples stay as they are. "LVGL" and "Thermostat" lead
 * to `LVGL/Thermostat/Thermostat.qel-project`, copied as `Thermostat.qel-project`.
 */
function copyExample(folder: string, name: string): string {
    const file = join(application.userData, `${name}.qel-project`);
    cpSync(join(EXAMPLES, folder, name, `${name}.qel-project`), file);
    return file;
}

test('between two open projects, what is pasted brings along what it needs, and what does not belong there is refused', async () => {
    const page = await application.start(copyExample('LVGL', 'Thermostat'));
    // Open projects have a `main` each, hidden unless in front. The locator is evaluated anew at
    // each use, so it follows the change of tabs.
    const shown = page.locator('main:not([hidden])');
    const choose = (tree: string, name: string) => shown.getByRole('tree', { name: tree }).getByText(name, { exact: true }).click();
    await choose('Pages', 'Settings');
    await page.keyboard.press('Control+C');
    // What was copied from one project has to outlast the opening of the next one, as it is pasted
    // only there.
    await application.startAgain(copyExample('Dashboards', 'Power supply'));
    await choose('Pages', 'Power supply');
    await page.keyboard.press('Control+V');
    await page.getByText('Not compatible with this project type').waitFor();

    // Widgets, wherever they were copied, with their styles and variables.
    await shown.getByRole('tab', { name: 'Structure' }).click();
    await choose('Structure', 'Channels');
    await page.keyboard.press('Control+C');
    await application.startAgain(copyExample('Dashboards', 'Data logger'));
    await choose('Pages', 'Data logger');
    // A click just inside the corner of the editor moves the focus from the tree to the canvas, so
    // that the paste goes there.
    const canvas = (await shown.locator('.flow-editor').boundingBox())!;
    await page.mouse.click(canvas.x + 5, canvas.y + 5);
    await page.keyboard.press('Control+V');
    await page.getByRole('button', { name: 'Yes' }).click();

    // What is in the way is a matter of the project that gets them.
    const conflicts = page.getByRole('dialog', { name: 'Paste - Resolve Conflicts' });
    await conflicts.getByText('From Power supply into Data logger').waitFor();
    // The dialog belongs to its project: it hides with the tab and comes back with it, still
    // unanswered.
    await page.getByRole('tab', { name: 'Thermostat' }).click();
    await conflicts.waitFor({ state: 'hidden' });
    // The project and its page have the same name, so more than one tab can fit.
    await page.getByRole('tab', { name: 'Data logger' }).first().click();
    await conflicts.waitFor();
    // `all()` doesn't wait but takes the fields that are there, which is why the dialog was
    // awaited before.
    for (const select of await conflicts.getByRole('combobox').all()) await select.selectOption('Keep');
    await conflicts.getByRole('button', { name: 'Paste' }).click();
    await conflicts.waitFor({ state: 'detached' });
    await expect.poll(() => shown.locator('.flow-editor').getByText('Constant voltage').count()).toBe(2);
    await shown.getByRole('button', { name: 'Build' }).click();
    await page.getByText('Build successful').waitFor();
});

test('a called action of an imported project is opened where it is edited, and shown in the run that calls it', async () => {
    cpSync('tests/data/projects/thermostat-dashboard.qel-project', join(application.userData, 'library.qel-project'));
    // The connection line below names its two ends by `objID`, so these must agree with it.
    // "lib.Warmer" starts with the name given in `importAs`, not with that of the file.
    const components = [
        { objID: 'start', type: 'StartActionComponent', left: 40, top: 40 },
        { objID: 'call', type: 'CallActionActionComponent', left: 200, top: 40, action: 'lib.Warmer' }
    ];
    const project = {
        settings: { general: { projectType: 'dashboard', imports: [{ projectFilePath: 'library.qel-project', importAs: 'lib' }] }, build: {} },
        actions: [{ name: 'Another', components: [] }],
        userPages: [{ name: 'Main', components, connectionLines: [{ source: 'start', output: '@seqout', target: 'call', input: '@seqin' }] }]
    };
    // Next to the library, as the import gives only a file name without a folder.
    const file = join(application.userData, 'caller.qel-project');
    writeFileSync(file, JSON.stringify(project));
    await application.startAgain(file);

    const page = await application.window(0);
    const shown = page.locator('main:not([hidden])');
    // This node belongs to the action "Warmer", so seeing it means that the inside of the action
    // is shown. Through `shown` it stands for the library's tab first and for the caller's tab
    // later.
    const step = shown.locator('.action-node', { hasText: 'offset + step' });
    await shown.locator('.action-node', { hasText: 'lib.Warmer' }).dblclick();
    await page.getByRole('tab', { name: 'library', selected: true }).waitFor();
    await step.waitFor();

    await page.getByRole('tab', { name: 'caller' }).click();
    await shown.getByRole('button', { name: 'Debug' }).click();
    await shown.getByText('Paused').waitFor();
    // Each round steps once and then looks, until the run has got into the called action. So the
    // test needs no fixed number of steps.
    await expect.poll(async () => (await shown.getByTitle('Step into (F11)').click(), step.isVisible())).toBe(true);
});

test('an object of an imported project is shown in the window that edits that project', async () => {
    const page = await application.window(0);
    const shown = page.locator('main:not([hidden])');
    // With its tab closed here, "caller" can be opened in the second window, while "library" stays
    // in this one.
    await page.getByRole('tab', { name: 'caller' }).getByRole('button').click();
    await page.getByRole('tab', { name: 'library' }).click();
    await shown.getByRole('tab', { name: 'Main', exact: true }).click();
    const step = shown.locator('.action-node', { hasText: 'offset + step' });
    // The action was still open from the test before. Unless it is out of sight first, the last
    // wait would succeed without anything having happened.
    await step.waitFor({ state: 'hidden' });
    await page.keyboard.press('Control+Shift+N');
    const second = await application.window(1);
    await second.getByText('caller.qel-project').dblclick();
    await second.locator('.action-node', { hasText: 'lib.Warmer' }).dblclick();
    // The double click was in the second window, but `step` is looked for in the first, which has
    // the library open.
    await step.waitFor();
    await second.close();
});

test('a project that is opened again while its closed tab still loads is edited in one window', async () => {
    const file = join(application.userData, 'slow.qel-project');
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'dashboard' }, build: {} } }));
    const page = await application.window(0);
    // Both promise functions run at once, so `release` is the real one before the project is
    // opened. `isHeld` resolves when the request for the file arrives; the request itself goes on
    // only after `release()`. With `times: 1` the second opening is not held.
    let release = () => {};
    const isHeld = new Promise<void>(resolve => {
        const isReleased = new Promise<void>(free => (release = free));
        void page.route('**/project-file?*slow*', route => (resolve(), isReleased.then(() => route.continue())), { times: 1 });
    });
    await application.startAgain(file);
    await isHeld;
    // Closes the tab while its file is still on the way.
    await page.getByRole('tab', { name: 'slow' }).click({ button: 'middle' });
    await application.startAgain(file);
    await page.getByRole('main', { name: 'slow' }).getByRole('toolbar', { name: 'Project' }).waitFor();
    // The late answer for the closed tab arrives when the project is already open again.
    release();
    await page.keyboard.press('Control+Shift+N');
    const second = await application.window(1);
    await second.getByText('slow.qel-project').click();
    // With "Home" in front, the project can be seen below only if "Edit Project" in the other
    // window has brought it forward.
    await page.getByRole('tab', { name: 'Home', exact: true }).click();
    await second.getByRole('button', { name: 'Edit Project' }).click();
    // It comes to the front where it is.
    await page.getByRole('main', { name: 'slow' }).waitFor();
    await second.close();
});

test('the properties are those of the page in front again, after a message has led to the settings', async () => {
    const file = join(application.userData, 'incomplete.qel-project');
    // The imported file doesn't exist, which gives the message that leads to the settings.
    const settings = { general: { projectType: 'dashboard', imports: [{ projectFilePath: 'gone.qel-project', importAs: 'gone' }] }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, userPages: [{ name: 'Main', components: [{ type: 'StartActionComponent', left: 40, top: 40 }] }] }));
    await application.startAgain(file);
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'incomplete', selected: true }).waitFor();
    const shown = page.locator('main:not([hidden])');
    await shown.locator('.action-node', { hasText: 'Start' }).click();
    await shown.getByRole('tab', { name: /Checks/ }).click();
    await shown.getByRole('tree', { name: 'Checks' }).getByText("File doesn't exist").click();
    await shown.getByText('Nothing selected').waitFor();
    await shown.getByRole('tab', { name: 'Main', exact: true }).click();
    await shown.getByText('Nothing selected').waitFor({ state: 'detached' });
    // "Left" is a property of the start node, so the selection made before the detour is back.
    await shown.getByLabel('Left').waitFor();
});

test('a message leads to its place in a long list, of which the first elements are drawn at once', async () => {
    const file = join(application.userData, 'long.qel-project');
    // Only the member at index 700 has no name, so there is a single message, and its place is far
    // down the list.
    const members = Array.from({ length: 1000 }, (_, index) => ({ name: index === 700 ? '' : `M${index}`, automaticValue: true }));
    const variables = { globalVariables: [], structures: [], enums: [{ name: 'Codes', members }] };
    writeFileSync(file, JSON.stringify({ settings: { general: { projectType: 'dashboard' }, build: {} }, variables, userPages: [{ name: 'Main', components: [] }] }));
    await application.startAgain(file);
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'long', selected: true }).waitFor();
    const shown = page.locator('main:not([hidden])');
    await shown.getByRole('tab', { name: /Checks/ }).click();
    await shown.getByRole('tree', { name: 'Checks' }).getByText('"Name": not set.').click();
    // True only if the field is within the window and nothing covers it: outside the window
    // `elementFromPoint` gives null. The function runs in the page and can't use variables from
    // here.
    const isInView = (field: Element) => document.elementFromPoint(field.getBoundingClientRect().x + 5, field.getBoundingClientRect().y + 5) === field;
    // `nth(700)` counts the elements drawn so far, so it is the right member only when the 700
    // before it are drawn too.
    await expect.poll(() => shown.locator('.property-element').nth(700).getByLabel('Name').evaluate(isInView)).toBe(true);
    await expect.poll(() => shown.locator('.property-element').count()).toBe(1000);
});
