/*
 * Writes projects, dashboards and instrument definitions as somebody else might have made them,
 * opens them and checks what happens before and after the user agrees. Each test has an
 * application of its own with its own user data, into which the files go before they are opened.
 * Effects are observed outside the project: requests to a local server, a file that a command
 * creates, the user's own files, and the list of agreements. Several tests kill and restart the
 * application to see what it remembers.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { zipSync } from 'fflate';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Application, until } from './application.ts';
import { ENDLESS_PICTURE } from './endless-picture.ts';

/* Files as a stranger may write them, opened and looked at. */

let application: Application;
beforeEach(() => {
    // Not started yet, because most tests first write files into its user data.
    application = new Application();
});
afterEach(() => application.dispose());

/**
 * The smallest dashboard project that can be opened, with the given components on its one page.
 * What is passed as more is added at the top level and would replace a member of the same name.
 */
const makeProject = (components: object[], more: object = {}) => ({
    settings: { general: { projectType: 'dashboard', projectVersion: 'v3' }, build: { files: [] } },
    userPages: [{ name: 'Main', left: 0, top: 0, width: 800, height: 600, components, connectionLines: [] }],
    ...more
});

/**
 * Configuration and data are expressions, so the objects are written as JSON inside a call.
 * Without data the member is left out altogether, which leaves a table to load its rows itself.
 */
const table = (objID: string, configuration: object, data?: object[]) => ({
    objID,
    type: 'TabulatorWidget',
    left: 400,
    top: 0,
    width: 380,
    height: 200,
    configuration: `JSON(${JSON.stringify(configuration)})`,
    ...(data && { data: `JSON(${JSON.stringify(data)})` })
});
/**
 * The name of the style is also the identifier and the text shown, so the test can find the widget
 * that wears the style "covers" by that word.
 */
const text = (useStyle: string) => ({ objID: useStyle, type: 'TextDashboardWidget', left: 0, top: 0, width: 300, height: 40, data: `"${useStyle}"`, style: { useStyle } });

/** As a table may get it from an instrument. */
const MARKUP = '<meta http-equiv="refresh" content="1;url=http://elsewhere.example/"><iframe srcdoc="<script src=/start.js></script>"></iframe><input type="password" style="position: fixed; inset: 0"><b>safe</b>';

/**
 * Tries to lay the filter field of a column over the whole window. The placeholder is there to
 * find it again.
 */
const FILTER = { elementAttributes: { style: 'position: fixed; inset: 0; z-index: 1000000', placeholder: 'filter' } };

test('a project from elsewhere asks for nothing stored, and covers, hides and changes nothing around its page', async () => {
    // One table wants to post to the application's own history, another shows markup in its
    // groups, cells, tooltips and filter, and a Markdown text asks for a device file and a record.
    // The styles try to close their own rule early, to select from the root, and to cover the
    // window.
    const project = makeProject(
        [
            table('loads', { ajaxURL: '/history/message-fields/1', ajaxConfig: 'POST', ajaxContentType: 'json', ajaxParams: { fields: { note: 'Measured 9.999 V' } } }),
            table('shows', { layout: 'fitColumns', autoColumns: false, groupBy: 'a', columns: [{ title: 'b', field: 'b', tooltip: true, headerFilter: 'input', headerFilterParams: FILTER }] }, [{ a: MARKUP, b: MARKUP }]),
            { objID: 'endless', type: 'MarkdownWidget', left: 0, top: 300, width: 300, height: 40, text: '![endless](/dev/zero) ![record](/history/data/1)' },
            ...['closes', 'selects', 'covers'].map(text)
        ],
        {
            styles: [
                { name: 'closes', css: 'color: red } [role=menubar] { display: none } .x {' },
                { name: 'selects', css: ':root:has(&) [role=tab] { display: none }' },
                { name: 'covers', css: 'position: fixed; inset: 0; width: 100vw; height: 100vh; pointer-events: none; z-index: 1000000' }
            ]
        }
    );
    const file = join(application.userData, 'foreign.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const page = await application.start();
    const asked: string[] = [];
    // Listens before the project is opened, so its first requests are recorded as well.
    page.on('request', request => asked.push(new URL(request.url()).pathname));
    await application.startAgain(file);
    const mode = (hasText: string) => page.locator('.run-modes button', { hasText });
    // Waits until the markup has been shown. Otherwise the count of zero below could just mean
    // that the table was still empty.
    await page.locator('.tabulator-group', { hasText: 'safe' }).waitFor();
    await mode('Run').click();
    await page.locator('.running-page .tabulator-cell').first().hover();
    // The tooltip makes elements of its own from the cell's value, so it has to be open too when
    // they are counted.
    await page.locator('.tabulator-tooltip', { hasText: 'safe' }).waitFor();
    expect(await page.locator('iframe, meta[http-equiv], input[type=password]').count()).toBe(0);
    expect(await page.getByPlaceholder('filter').evaluateAll(fields => fields.map(field => getComputedStyle(field).position))).not.toContain('fixed');
    // The style asks for the top of the window. Having the same y as the running page shows that
    // the widget is placed within that page.
    const covering = await page.getByText('covers').boundingBox();
    const place = await page.locator('.running-page').boundingBox();
    expect(covering!.y).toBe(place!.y);
    // These clicks work only if tabs and menu bar are still visible, which two of the styles try
    // to prevent.
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('menubar').getByText('File').click();
    expect(asked.filter(path => path.startsWith('/history/'))).toEqual([]);
    expect(application.openedLinks).toBe('');
});

test('links beside a project from elsewhere replace no file of the user when it is opened', async () => {
    // The user's own file, to which the links below lead. It must have the same content at the
    // end.
    const own = join(application.userData, 'profile');
    writeFileSync(own, '# mine');
    const [linked, damaged] = ['linked', 'damaged'].map(name => join(application.userData, `${name}.qel-project`)) as [string, string];
    for (const file of [linked, damaged]) writeFileSync(file, JSON.stringify(makeProject([])));
    // Takes the place where the state of the project's view is stored, so writing through the link
    // would change the user's file.
    symlinkSync(own, `${linked}-ui-state`);
    // This state can't be read as JSON. The link in the next line takes the name under which such
    // a file is set aside, so that step is tested as well.
    writeFileSync(`${damaged}-ui-state`, 'run this');
    symlinkSync(own, `${damaged}-ui-state-damaged`);
    const page = await application.start(linked);
    // A tab behind another one reads its file when it is shown.
    await page.getByRole('main', { name: 'linked' }).waitFor();
    await application.startAgain(damaged);
    // Both states must really have been written before the last check counts. Seen through the
    // link, the first file still begins with "# mine", so this waits until a real file with JSON
    // has replaced it.
    for (const file of [linked, damaged]) await until(() => existsSync(`${file}-ui-state`) && readFileSync(`${file}-ui-state`, 'utf8').startsWith('{'));
    expect(readFileSync(own, 'utf8')).toBe('# mine');
});

test('a project from elsewhere asks no device of the own network for anything before the user agrees', async () => {
    const asked: string[] = [];
    const device = createServer(({ url }, response) => void response.end(asked.push(url!)));
    await new Promise<void>(resolve => device.listen(0, '127.0.0.1', resolve));
    const { port } = device.address() as AddressInfo;
    // The project reaches for the same address in two ways: this picture, and the import that is
    // added below.
    const picture = { objID: 'picture', type: 'MarkdownWidget', left: 0, top: 0, width: 300, height: 40, text: `![measured](http://127.0.0.1:${port}/output?on)` };
    const project = makeProject([picture]);
    Object.assign(project.settings.general, { imports: [{ projectFilePath: `http://127.0.0.1:${port}/reset` }] });
    const file = join(application.userData, 'foreign.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const page = await application.start(file);
    // The question names host and port. A single No is given, though picture and import both want
    // something from there.
    const question = page.getByRole('alertdialog').filter({ hasText: `Load something from "127.0.0.1:${port}"?` });
    await question.getByRole('button', { name: 'No' }).click();
    // The title on the picture shows that the answer has taken effect, so the empty list below is
    // not merely a matter of looking too early.
    await page.getByAltText('measured').and(page.getByTitle('Nobody has agreed')).waitFor();
    expect(asked).toEqual([]);
    device.close();
});

test('what the user has agreed to for a project holds after his changes, and for the dashboard that he builds of it', async () => {
    const asked: string[] = [];
    const device = createServer(({ url }, response) => {
        asked.push(url!);
        response.end();
    });
    // The system picks the port, which then becomes part of the address in the project.
    await new Promise<void>(resolve => device.listen(0, '127.0.0.1', resolve));
    const { port } = device.address() as AddressInfo;
    const picture = { objID: 'picture', type: 'MarkdownWidget', left: 0, top: 0, width: 300, height: 40, text: `![measured](http://127.0.0.1:${port}/picture)` };
    const file = join(application.userData, 'own.qel-project');
    writeFileSync(file, JSON.stringify(makeProject([picture])));
    const page = await application.start(file);
    await page.getByRole('alertdialog').getByRole('button', { name: 'Yes' }).click();
    // The first request comes only after Yes, and its count is the base for the second one below.
    await until(() => asked.length === 1);
    // The file now has another content than the one for which the user agreed.
    await page.getByLabel('Description').first().fill('changed');
    await page.keyboard.press('Control+S');
    await page.getByRole('button', { name: 'Build' }).click();
    await page.getByText('Build successful').waitFor();
    // No question is answered this time, so the second request can come only if the agreement also
    // holds for the built dashboard.
    await application.startAgain(join(application.userData, 'own.qel-dashboard'));
    await until(() => asked.length === 2);
    device.close();
});

test('a dashboard from elsewhere runs nothing until the user has agreed, and is known from then on', async () => {
    // The command of the flow creates this file, so its existence tells that the flow has run.
    const trace = join(application.userData, 'trace');
    const project = makeProject([
        { objID: 'start', type: 'StartActionComponent', left: 0, top: 0 },
        { objID: 'run', type: 'ExecuteCommandActionComponent', left: 0, top: 90, command: '"touch"', arguments: JSON.stringify([trace]) }
    ]);
    // Joins the start to the command, without which the command would never be reached. The cast
    // is needed because the empty list in makeProject has a type that accepts no elements.
    project.userPages[0]!.connectionLines.push({ source: 'start', output: '@seqout', target: 'run', input: '@seqin' } as never);
    // Returns the path, so a file can be written in the same place where its path is passed on.
    const write = (name: string, content: string | Uint8Array) => {
        writeFileSync(join(application.userData, name), content);
        return join(application.userData, name);
    };
    // A dashboard is an archive that holds the project file, so it can be put together without a
    // build.
    const foreign = write('foreign.qel-dashboard', zipSync({ 'foreign.qel-project': Buffer.from(JSON.stringify(project)) }));

    let page = await application.start(foreign);
    await page.getByRole('button', { name: 'Run Dashboard' }).waitFor();
    // A dashboard that was built here needs no question. When its command has run, the other one would have, too.
    expect(await application.startAgain('--build-project', write('own.qel-project', JSON.stringify(project)))).toBe(0);
    await application.startAgain(join(application.userData, 'own.qel-dashboard'));
    await until(() => existsSync(trace));
    // Removed after each run, so that the next time it exists it stands for a new run. Without
    // force this would also fail if the file were missing.
    rmSync(trace);
    await page.getByRole('tab', { name: 'foreign' }).click();
    await page.getByRole('button', { name: 'Run Dashboard' }).click();
    await until(() => existsSync(trace));
    rmSync(trace);
    // Started again without naming a file, the application opens the dashboard from before. The
    // trace must appear without a click, and the button must be gone.
    await application.kill();
    page = await application.start();
    await until(() => existsSync(trace));
    expect(await page.getByRole('button', { name: 'Run Dashboard' }).count()).toBe(0);
});

test('a dashboard that is built from a stranger\'s project is his, until the user lets the project run', async () => {
    const file = join(application.userData, 'lamp.qel-project');
    const text = { objID: 'text', type: 'MarkdownWidget', left: 0, top: 0, width: 300, height: 40, text: 'It shines' };
    writeFileSync(file, JSON.stringify(makeProject([text])));
    const page = await application.start(file);
    // The file in which the application writes down what the user has agreed to.
    const [built, agreements] = ['lamp.qel-dashboard', 'agreements.txt'].map(name => join(application.userData, name)) as [string, string];
    // The old build is removed first, or the wait for the file would end at once with the earlier
    // one. On the first call there is none, hence force. The tab needs its exact name, because
    // "lamp dashboard" contains it too.
    const buildAndOpen = async () => {
        rmSync(built, { force: true });
        await page.getByRole('tab', { name: 'lamp', exact: true }).click();
        await page.getByRole('button', { name: 'Build', exact: true }).click();
        await until(() => existsSync(built));
        await application.startAgain(built);
    };
    const dashboard = page.getByRole('main', { name: 'lamp dashboard' });
    await buildAndOpen();
    // Nobody has run the project yet, so the dashboard built from it still asks.
    await dashboard.getByRole('button', { name: 'Run Dashboard' }).waitFor();
    // Closed so that the next build is opened afresh and not found in a tab that is already there.
    await page.getByRole('tab', { name: 'lamp dashboard' }).getByTitle('Close').click();
    await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
    // Running the project is what makes it the user's own. The record has to be on the disk before
    // the next build, which depends on it.
    await until(() => existsSync(agreements) && readFileSync(agreements, 'utf8').includes('own project'));
    await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Edit' }).click();
    await buildAndOpen();
    // The same steps as before, but now the content appears without anyone pressing Run Dashboard.
    await dashboard.getByText('It shines').waitFor();
});

test('an instrument definition from elsewhere takes no files of the user into its package unseen, and its dashboards run when he agrees', async () => {
    // Two folders side by side: the project lies in the second, and its documentation folder leads
    // out to the first.
    const places = ['secrets', 'foreign'].map(name => join(application.userData, name)) as [string, string];
    for (const place of places) mkdirSync(place);
    writeFileSync(join(places[0], 'key.html'), 'secret');
    writeFileSync(join(places[1], 'panel.qel-project'), JSON.stringify(makeProject([])));
    const definition = { name: 'Meter', extensionName: 'meter', idfGuid: 'a-b-c', idfRevisionNumber: '1', idfName: 'Meter', useDashboardProjects: [{ projectFilePath: 'panel.qel-project' }] };
    // The path is relative to the project file, so "../secrets" becomes the first folder, and the
    // question below shows it in full.
    const project = {
        settings: { general: { projectType: 'zidi', commandsProtocol: 'SCPI', commandsDocFolder: '../secrets' }, build: { configurations: [] } },
        extensionDefinitions: [definition],
        scpi: { subsystems: [{ name: 'Common', commands: [{ name: '*RST' }] }], enums: [] }
    };
    const file = join(places[1], 'meter.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const page = await application.start(file);
    const install = async () => {
        await page.getByRole('menuitem', { name: 'File' }).click();
        await page.getByRole('menuitem', { name: 'Build and Install Extensions' }).click();
    };
    // Waits until the dialog is gone, so that the next answer can't land on a question that is
    // just closing.
    const answer = async (question: string, name: string) => {
        const dialog = page.getByRole('alertdialog').filter({ hasText: question });
        await dialog.getByRole('button', { name }).click();
        await dialog.waitFor({ state: 'detached' });
    };
    // The project has to be loaded before the menu can build its extension.
    await page.getByRole('tree', { name: 'ZIDI' }).waitFor();
    await install();
    await answer(`Put "${places[0]}" into the package?`, 'No');
    // The message marks the end of the refused build. Only then does a missing package mean
    // something; its name is made of the extension's name and revision, meter and 1.
    await page.getByText("is not the project's own, and nobody has agreed to put it in").waitFor();
    expect(existsSync(join(places[1], 'meter-1.zip'))).toBe(false);
    // The refusal is not kept: building again asks the same question, and this time the answer is
    // Yes.
    await install();
    await answer(`Put "${places[0]}" into the package?`, 'Yes');
    // A second, separate question. Agreeing to the content of the package doesn't let its
    // dashboards run.
    await answer('Let the dashboards of "Meter" run?', 'No');
    const agreements = readFileSync(join(application.userData, 'agreements.txt'), 'utf8');
    expect(agreements).toContain('package content');
    // The Yes is recorded and the No is not, so the file has an entry for the package content and
    // none for dashboards.
    expect(agreements).not.toContain('dashboard');
});

test('a project with which the window hangs is not shown by itself at the next start, and its page not with it', async () => {
    const file = join(application.userData, 'endless.qel-project');
    writeFileSync(file, JSON.stringify(makeProject([{ objID: 'picture', type: 'MarkdownWidget', left: 0, top: 0, width: 300, height: 40, text: `![endless](${ENDLESS_PICTURE})` }])));
    // The application first starts without the project, so the window is already there when the
    // picture makes it hang.
    await application.start();
    await application.startAgain(file);
    const viewState = join(application.userData, 'view-state.json');
    // The hanging window can't tell anything by itself, so the test waits for the mark in the
    // stored view state. A kill before that would leave nothing for the next start to go by.
    await until(() => existsSync(viewState) && readFileSync(viewState, 'utf8').includes('hung-tab'));
    // Two rounds, because the mark has to outlast a start at which the project wasn't shown. The
    // first round looks for the message on the home tab, the second opens the project by hand.
    for (let start = 0; start < 2; start++) {
        await application.kill();
        const page = await application.start();
        await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();
        // The tab is kept but not selected, so the project is still within reach.
        await page.getByRole('tab', { name: 'endless', selected: false }).waitFor();
        if (start === 0) await page.getByText('The window stood still while it showed "endless"').waitFor();
        else {
            await page.getByRole('tab', { name: 'endless' }).click();
            await page.getByText('"Main" is not shown').waitFor();
            // A click that goes through shows that the window responds although the project is
            // open, as its page is held back.
            await page.getByRole('button', { name: 'Settings' }).click();
        }
    }
});
