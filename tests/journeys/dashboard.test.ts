/*
 * Runs dashboards in the real application and checks through Playwright what their pages show. The
 * tests write project files into the user data directory, open them, press Run, act as a user
 * would and read the result from the page. Most of the flows come from describeFlow, which takes
 * components by key and their connections as lines of text. One Application is shared: the first
 * test calls start, later ones hand their own file to startAgain, and the style test makes an
 * Application of its own. What a flow does reaches the page with a delay, so the checks mostly
 * poll or wait for a text.
 */
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/** What a text from outside must not do. */
const HOSTILE = '<img src=x onerror=\'document.title = 1\'><form><button>Press me</button></form><i style=\'position: fixed\'>safe</i>';

/**
 * Puts a project from the test data into the user data directory under the same name and returns
 * its path. The whole text goes through change first, so a test can alter the project while the
 * file in the test data stays as it is.
 */
const copy = (name: string, change: (text: string) => string = text => text) => {
    const file = join(application.userData, `${name}.qel-project`);
    writeFileSync(file, change(readFileSync(join(import.meta.dirname, `../data/projects/${name}.qel-project`), 'utf8')));
    return file;
};

test('a dashboard runs: widgets show and change what its flow knows', async () => {
    // The returned path is not needed. The file has to lie beside the other project before that
    // one opens.
    copy('inner-dashboard');
    // HOSTILE goes into the raw JSON text, which stays valid because the string holds single
    // quotes and no double quotes or backslashes. The two calls of replace change the first match,
    // while replaceAll turns every plaintext setting into html, so that the markup would be
    // interpreted if nothing held it back.
    const page = await application.start(copy('widgets-dashboard', text => text.replace('More in the', `${HOSTILE} More in the`).replace('14:32:08', HOSTILE).replaceAll('"plaintext"', '"html"')));
    // Locators look up their element at the time of use, so both buttons can be named here and
    // used again at the end of the test. The cast to a pair keeps the types of the two from
    // including undefined.
    const [edit, run] = ['Edit', 'Run'].map(hasText => page.locator('.run-modes button', { hasText })) as [Locator, Locator];
    await run.click();
    const text = page.locator('.text-widget', { hasText: 'Level is' });
    await expect.poll(() => text.textContent()).toBe('Level is 40, burn in 042');

    await page.getByRole('slider').first().fill('70');
    await expect.poll(() => text.textContent()).toContain('Level is 70');
    await page.getByRole('button', { name: 'Reset' }).click();
    await expect.poll(() => page.getByRole('spinbutton').inputValue()).toBe('10');
    // What is too large for it goes when the user does.
    await page.getByRole('spinbutton').fill('1000');
    // Moving the focus away ends the input. The 1000 is then dropped and the 10 from Reset comes
    // back.
    await page.getByRole('textbox').first().focus();
    await expect.poll(() => page.getByRole('spinbutton').inputValue()).toBe('10');
    // End puts the caret behind the existing text, so that typing turns 042 into "042 again"
    // whatever position the focus gave it.
    await page.getByRole('textbox').first().press('End');
    await page.keyboard.type(' again');
    await expect.poll(() => text.textContent()).toBe('Level is 10, burn in 042 again');
    await page.getByLabel('4 wires').check();
    await expect.poll(() => page.getByRole('combobox').inputValue()).toBe('2');

    // Widgets in others: repeated, chosen, of another page, and of another project, whose variable follows.
    const widget = (type: string) => page.locator(`.${type}`);
    await expect.poll(() => widget('ListWidget').locator('.text-widget').allTextContents()).toEqual(['5.012 V', '3.297 V', '1.801 V', '1.203 V']);
    await expect.poll(() => widget('SelectWidget').textContent()).toBe('Output on');
    const lines = widget('LineChartWidget').locator('.scatterlayer .trace');
    await expect.poll(() => lines.count()).toBe(2);
    // Whoever points at the newest value sees it: the tools that come stand aside.
    const plot = (await widget('LineChartWidget').locator('.nsewdrag').boundingBox())!;
    // Two pixels inside the upper right corner is where the newest value is drawn, and also where
    // a toolbar over the plot would cover it. The move is what makes the tools come.
    await page.mouse.move(plot.x + plot.width - 2, plot.y + 2);
    // Holds when the toolbar ends above the plot or lies wholly in its left half. It is measured
    // anew on each poll, since the tools may still be moving.
    const doToolsStandAside = async () => {
        const tools = (await widget('LineChartWidget').locator('.modebar').boundingBox())!;
        return tools.y + tools.height <= plot.y || tools.x + tools.width < plot.x + plot.width / 2;
    };
    await expect.poll(doToolsStandAside).toBe(true);
    await page.getByLabel('Auto range').uncheck();
    await expect.poll(() => widget('SelectWidget').textContent()).toBe('Output off');
    // The second line shows while the output is on.
    await expect.poll(() => lines.count()).toBe(1);
    // Both still follow the 10 that Reset has set, one as a page used as a widget, the other as a
    // project of its own, with different formats: 10.0 V and 10.00.
    await expect.poll(() => widget('UserWidgetWidget').textContent()).toBe('10.0 V');
    await expect.poll(() => widget('EmbeddedDashboardWidget').textContent()).toContain('10.00');

    // Texts from outside show, and nothing else.
    for (const holder of [widget('MarkdownWidget').first(), widget('TabulatorWidget')]) {
        // The harmless end of the text has to be there first. Without this wait the count below
        // could be 0 merely because nothing was drawn yet.
        await holder.getByText('safe').waitFor();
        expect(await holder.locator('button, form, [onerror], [style*=fixed]').count()).toBe(0);
    }

    // The arrangement of tabs is found again.
    await page.getByRole('tab', { name: 'Limits' }).click();
    // The second slider shows that the tab's content is there before the mode changes.
    await widget('SliderDashboardWidget').nth(1).waitFor();
    // Going to Edit and back to Run is what could lose the chosen tab.
    await edit.click();
    await run.click();
    await expect.poll(() => page.getByRole('tab', { name: 'Limits' }).getAttribute('aria-selected')).toBe('true');
});

test('a click on any widget can start a flow, and does what it does there as well', async () => {
    // Spread into both the rectangle and the container, so that they start the flow through the
    // same kind of handler.
    const clicked = { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
    // Lies inside the container and changes a variable itself. A click on it therefore has two
    // things to do: switch isOn and count for the container around it.
    const check = { objID: 'check', type: 'CheckboxWidget', label: '"Inside"', data: 'isOn', left: 0, top: 0, width: 100, height: 20 };
    const flow = describeFlow(
        {
            text: { type: 'TextDashboardWidget', data: '"Clicks: " + count', width: 100, height: 20 },
            area: { type: 'RectangleDashboardWidget', left: 0, top: 40, width: 100, height: 20, ...clicked },
            around: { type: 'ContainerWidget', left: 0, top: 80, width: 200, height: 40, widgets: [check], ...clicked },
            // Too low for its legend, as every chart is while somebody types its height.
            low: { type: 'LineChartWidget', xValue: '1', lines: [{ label: '"Low"', value: '1', color: '#ff0000', visible: 'true' }], top: 130, width: 200, height: 12 },
            add: { ...setVariable('count = count + 1'), left: 300 }
        },
        ['area.CLICKED -> add', 'around.CLICKED -> add']
    );
    const file = join(application.userData, 'clicks.qel-project');
    const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '0' }, { name: 'isOn', type: 'boolean', defaultValue: 'false' }];
    const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, variables: { globalVariables, structures: [], enums: [] }, userPages: [{ name: 'Main', left: 0, top: 0, width: 240, height: 160, ...flow }], actions: [] }));
    await application.startAgain(file);
    const page = await application.window(0);
    // An open project is found by its file name without the ending, here and in the tests below.
    const project = page.getByRole('main', { name: 'clicks' });
    // Attached is enough: a chart 12 pixels high may have nothing that counts as visible. The wait
    // makes sure that it was drawn before the test goes on, so that the check for errors at the
    // end means something.
    await project.locator('.LineChartWidget .main-svg').first().waitFor({ state: 'attached' });
    await project.getByRole('button', { name: 'Run' }).click();
    await project.getByText('Clicks: 0').waitFor();
    await project.locator('.RectangleDashboardWidget').click();
    await project.getByText('Clicks: 1').waitFor();
    // This one click has to bring the count from 1 to 2 through the container's handler and also
    // check the box. Losing either effect fails one of the next two checks.
    await project.getByLabel('Inside').click();
    await project.getByText('Clicks: 2').waitFor();
    await expect.poll(() => project.getByLabel('Inside').isChecked()).toBe(true);
    expect(await page.getByText('Something went wrong').count()).toBe(0);
});

test('rows that come while the user writes in a cell of a table stay, though the flow takes over what the table holds', async () => {
    const columns = ['name', 'limit'].map(field => ({ title: field, field, editor: 'input' }));
    // Two paths write to rows. The loop waits 500 ms and inserts a row at the front, six times in
    // all, while a change in the table replaces the whole array with what the table reports. The
    // text shows the number of rows and the limit of the last one, which stays the row named first
    // because new rows come before it.
    const flow = describeFlow(
        {
            table: {
                ...{ type: 'TabulatorWidget', data: 'rows', width: 240, height: 200, options: { layout: 'fitColumns', autoColumns: false, columns } },
                eventHandlers: [{ eventName: 'ON_DATA_CHANGED', handlerType: 'flow' }]
            },
            told: { ...setVariable('rows = told'), customInputs: [{ name: 'told', type: 'any' }], left: 300 },
            text: { type: 'TextDashboardWidget', data: '"Rows: " + Array.length(rows) + ", limit: " + rows[Array.length(rows) - 1].limit', top: 220, width: 240, height: 20 },
            ...{ start: 'Start', loop: { type: 'Loop', variable: 'count', from: '1', to: '6', step: '1', version: 1 }, wait: { type: 'Delay', milliseconds: '500' } },
            add: setVariable('rows = Array.insert(rows, 0, {name: "row " + count, limit: count})')
        },
        ['table.ON_DATA_CHANGED -> told.told', 'start -> loop.start', 'loop -> wait', 'wait -> add', 'add -> loop.next']
    );
    const file = join(application.userData, 'rows.qel-project');
    const structures = [{ name: 'Row', fields: [{ name: 'name', type: 'string' }, { name: 'limit', type: 'integer' }] }];
    // One row to begin with, so the six from the loop make seven. Its limit of 10 is a value that
    // no added row gets, as theirs run from 1 to 6.
    const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '0' }, { name: 'rows', type: 'array:struct:Row', defaultValue: '[{name: "first", limit: 10}]' }];
    const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, variables: { globalVariables, structures, enums: [] }, userPages: [{ name: 'Main', left: 0, top: 0, width: 240, height: 260, ...flow }], actions: [] }));
    await application.startAgain(file);
    const project = (await application.window(0)).getByRole('main', { name: 'rows' });
    await project.getByRole('button', { name: 'Run' }).click();
    // The pattern matches the whole cell, so 10 identifies the original row however many rows have
    // come before it.
    await project.locator('.tabulator-cell', { hasText: /^10$/ }).click();
    await project.locator('.tabulator-editing input').fill('99');
    // All six rows have arrived while the cell is still open. The limit is still 10 because the 99
    // has not been confirmed.
    await project.getByText('Rows: 7, limit: 10').waitFor();
    // Enter makes the table report its data, which then replaces rows. Had the table ignored the
    // rows that came during the edit, the flow would now lose them and the count would fall below
    // 7.
    await project.locator('.tabulator-editing input').press('Enter');
    await project.getByText('Rows: 7, limit: 99').waitFor();
    // The variable was checked above; this checks that the table itself also shows the seven rows.
    await expect.poll(() => project.locator('.tabulator-row').allInnerTexts()).toHaveLength(7);
});

test('what the user writes into a spreadsheet reaches the flow, also after another page was shown', async () => {
    // The label is an expression in the project, so JSON.stringify adds the quotes that make Read
    // a text and not the name of a variable.
    const button = (text: string, left: number) => ({ type: 'ButtonDashboardWidget', data: JSON.stringify(text), top: 170, left, width: 80, height: 30, eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] });
    const show = (page: string) => ({ type: 'ShowPageActionComponent', page, left: 500, top: 200 });
    // A cell opens on a double click, which leaves the single click free to select the place where
    // a paste begins.
    const ranges = { selectableRange: 1, editTriggerEvent: 'dblclick', clipboard: true, clipboardPasteParser: 'range', clipboardPasteAction: 'range' };
    // The configuration is an expression too: a json literal around the serialized options. It
    // goes on holding 1 to 4, so a table built from it again would show the 3 and not the 42
    // unless the edit was kept elsewhere.
    const configuration = `json\`${JSON.stringify({ spreadsheet: true, spreadsheetData: [[1, 2], [3, 4]], ...ranges })}\``;
    const flow = describeFlow(
        {
            sheet: { type: 'TabulatorWidget', outputWidgetHandle: true, configuration, width: 320, height: 160, options: { layout: 'fitColumns', autoColumns: true } },
            ...{ read: button('Read', 0), leave: button('Leave', 100), other: show('Other') },
            get: { type: 'TabulatorAction', widget: 'sheet', tabulatorAction: 'getSheetData', customInputs: [{ name: 'sheet', type: 'widget' }], left: 500 },
            keep: { ...setVariable('result = data'), customInputs: [{ name: 'data', type: 'any' }], left: 700 },
            text: { type: 'TextDashboardWidget', data: 'JSON.stringify(result)', top: 210, width: 320, height: 20 }
        },
        ['sheet.@widget -> get.sheet', 'read.CLICKED -> get', 'get.data -> keep.data', 'leave.CLICKED -> other']
    );
    const other = describeFlow({ back: button('Back', 0), main: show('Main') }, ['back.CLICKED -> main']);
    const file = join(application.userData, 'sheet.qel-project');
    const size = { left: 0, top: 0, width: 320, height: 240 };
    const variables = { globalVariables: [{ name: 'result', type: 'json', defaultValue: 'null' }], structures: [], enums: [] };
    const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, variables, userPages: [{ name: 'Main', ...size, ...flow }, { name: 'Other', ...size, ...other }], actions: [] }));
    await application.startAgain(file);
    const project = (await application.window(0)).getByRole('main', { name: 'sheet' });
    await project.getByRole('button', { name: 'Run' }).click();
    await project.locator('.tabulator-cell', { hasText: /^3$/ }).dblclick();
    await project.locator('.tabulator-editing input').fill('42');
    await project.locator('.tabulator-editing input').press('Enter');
    // Leaving the page and coming back tests that the edit outlives the page: the 42 has to be
    // shown again, and the action has to read it from the table that is there now.
    await project.getByText('Leave').click();
    await project.getByText('Back').click();
    await project.locator('.tabulator-cell', { hasText: /^42$/ }).waitFor();
    await project.getByText('Read').click();
    // No quotes around 42: what was typed as text reaches the flow as a number.
    await project.getByText('[[1,2],[42,4]]').waitFor();

    // What another program has copied.
    await project.page().evaluate(() => navigator.clipboard.writeText('5.5\t6'));
    await project.locator('.tabulator-cell', { hasText: /^1$/ }).click();
    await project.page().keyboard.press('Control+V');
    await project.locator('.tabulator-cell', { hasText: '5.5' }).waitFor();
    await project.getByText('Read').click();
    await project.getByText('[[5.5,6],[42,4]]').waitFor();
});

test('the first style that anybody sets is seen at once', async () => {
    // Another project would have brought styles along.
    const application = new Application();
    // Registered before anything can fail, so this second application is closed even if the test
    // ends early.
    onTestFinished(() => application.dispose());
    const file = join(application.userData, 'unstyled.qel-project');
    // No component here has a style, so the font size set below is the first one in the project.
    const { components } = describeFlow({ text: { type: 'TextDashboardWidget', data: '"Plain"', width: 100, height: 60 } }, []);
    writeFileSync(file, JSON.stringify({ settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} }, userPages: [{ name: 'Main', width: 240, height: 160, components }] }));
    const page = await application.start(file);
    const text = page.locator('.text-widget');
    await text.click();
    await page.getByLabel('Font size').fill('40');
    // The computed style tells what the browser applies, where the value in the field would only
    // tell what was entered.
    await expect.poll(() => text.evaluate(element => getComputedStyle(element).fontSize)).toBe('40px');
});

test('what a chart writes has the color that styles give to texts', async () => {
    // The line is red and the style is not, so the legend cannot pass the check by taking the
    // color of its line.
    const chart = { type: 'LineChartWidget', xValue: '1', lines: [{ label: '"Current"', value: '1', color: '#ff0000', visible: 'true' }], width: 240, height: 160, style: { color: '#f0e0a0' } };
    const file = join(application.userData, 'colored.qel-project');
    writeFileSync(file, JSON.stringify({ settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} }, userPages: [{ name: 'Main', width: 240, height: 160, ...describeFlow({ chart }, []) }] }));
    await application.startAgain(file);
    const legend = (await application.window(0)).getByRole('main', { name: 'colored' }).locator('.legendtext');
    // Text in an SVG is colored by fill. The hexadecimal f0, e0 and a0 are 240, 224 and 160.
    await expect.poll(() => legend.evaluate(element => getComputedStyle(element).fill)).toBe('rgb(240, 224, 160)');
});

test('each embedded dashboard goes on with its own values, wherever it stands by then', async () => {
    // Writes a project with the given variables and pages and returns its path, from which the
    // name of its file of runtime settings is made below.
    const write = (name: string, variables: object[], userPages: object[]) => {
        const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
        const file = join(application.userData, `${name}.qel-project`);
        writeFileSync(file, JSON.stringify({ settings, variables: { globalVariables: variables, structures: [], enums: [] }, userPages, actions: [] }));
        return file;
    };
    // What is in rest replaces the defaults before it; the components come last.
    const page = (name: string, components: Parameters<typeof describeFlow>[0], rest = {}) => ({ name, left: 0, top: 0, width: 400, height: 100, ...rest, ...describeFlow(components) });
    const place = (left: number) => ({ left, top: 0, width: 80, height: 40 });
    // The project to embed: one number field on a persistent variable. It lies in the same
    // directory as the projects that name it by its bare file name.
    write('limit', [{ name: 'limit', type: 'integer', defaultValue: '0', persistent: true }], [page('Main', { limit: { type: 'NumberInputDashboardWidget', value: 'limit', ...place(0) } })]);
    const embedded = { type: 'EmbeddedDashboardWidget', dashboard: '"limit.qel-project"', dashboardParameters: [] };
    // A page used as a widget, which embeds the project in turn. The third and fourth widgets both
    // show it, so the embedded component is the same in both and cannot by itself tell their
    // values apart.
    const unit = page('Unit', { inside: { ...embedded, ...place(0) } }, { isUsedAsUserWidget: true });
    // The first widget is kept apart so that the second project can leave it out while the others
    // keep their keys and settings.
    const [first, others] = [{ first: { ...embedded, ...place(0) } }, { second: { ...embedded, ...place(100) }, third: { type: 'UserWidgetWidget', userWidgetPageName: 'Unit', ...place(200) }, fourth: { type: 'UserWidgetWidget', userWidgetPageName: 'Unit', ...place(300) } }];
    // Opens a project in the application, presses Run and returns the locator of its tab. The
    // exact name keeps out buttons whose names merely contain Run.
    const run = async (name: string, file: string) => {
        await application.startAgain(file);
        const tab = (await application.window(0)).getByRole('main', { name });
        await tab.getByRole('button', { name: 'Run', exact: true }).click();
        return tab;
    };

    const file = write('rack', [], [page('Main', { ...first, ...others }), unit]);
    const rack = await run('rack', file);
    // The fields come in document order, so a value's place in the array tells which dashboard it
    // belongs to.
    const values = (tab: Locator) => tab.getByRole('spinbutton').evaluateAll(inputs => inputs.map(input => (input as HTMLInputElement).value));
    await expect.poll(() => values(rack)).toEqual(['0', '0', '0', '0']);
    // Gives the four fields 1, 2, 3 and 4. Different values are needed to see later which one went
    // where.
    for (const index of [0, 1, 2, 3]) {
        await rack.getByRole('spinbutton').nth(index).fill(String(index + 1));
        await rack.getByRole('spinbutton').nth(index).press('Enter');
    }
    // Waits until the values are on disk, since the file is copied next. The pattern counts lines
    // that end in a number from 1 to 4; the default of 0 does not match, so four matches mean that
    // all four were stored.
    await expect.poll(() => readFileSync(`${file}-runtime-settings`, 'utf8').match(/: [1-4]$/gm)).toHaveLength(4);
    const smaller = write('smaller', [], [page('Main', others), unit]);
    // The settings have to lie beside the smaller project before it is opened.
    copyFileSync(`${file}-runtime-settings`, `${smaller}-runtime-settings`);
    const tab = await run('smaller', smaller);
    // Without the first widget the others move up by one place. Values kept by position would give
    // 1, 2, 3; the expected 2, 3, 4 shows that they follow their widgets.
    await expect.poll(() => values(tab)).toEqual(['2', '3', '4']);
});
