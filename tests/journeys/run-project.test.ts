/*
 * Drives one application through small projects that are written on the spot and a copy of a
 * stored one: run, stepped through, closed, used by pointer and keys, and reloaded. The tests
 * share that application and need their order. The first starts it and writes counter.qel-project,
 * the next two go on with the tabs of that project, and the later ones take its first window. What
 * a flow has done is read from the texts of the page, from the Watch list or from a file that the
 * flow itself writes.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application, until } from './application.ts';

const application = new Application();
afterAll(() => application.dispose());

/** A text that shows how often it was clicked. */
const flow = describeFlow(
    {
        start: { type: 'Start', left: 220, top: 20 },
        begin: { ...setVariable('count = 10'), left: 220, top: 70 },
        text: { type: 'TextDashboardWidget', data: '"Clicks: " + count', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }], left: 40, top: 40, width: 160, height: 32 },
        add: { ...setVariable('count = count + 1'), left: 220, top: 140 }
    },
    ['start -> begin', 'text.CLICKED -> add']
);
/**
 * The variable begins with 0 and the flow sets it to 10, so "Clicks: 10" shows that the flow has
 * run and not merely that the page is drawn. A later test spreads this object and puts in its own
 * variable and steps.
 */
const project = {
    settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
    variables: { globalVariables: [{ name: 'count', type: 'integer', defaultValue: '0' }], structures: [], enums: [] },
    userPages: [{ name: 'Main', left: 0, top: 0, width: 240, height: 160, ...flow }],
    actions: [],
    userWidgets: []
};

test('a project runs in its tab, and the debugger takes it step by step', async () => {
    const file = join(application.userData, 'counter.qel-project');
    writeFileSync(file, JSON.stringify(project));
    const page = await application.start(file);
    const mode = (name: string) => page.getByRole('group', { name: 'Mode' }).getByRole('button', { name });
    await mode('Run').click();
    // Finding this text waits for the flow as well. The click then runs the step "add": 10 + 1 =
    // 11.
    await page.getByText('Clicks: 10').click();
    await page.getByText('Clicks: 11').waitFor();
    await page.keyboard.press('Shift+F5');
    await page.getByRole('tab', { name: 'Pages', exact: true }).waitFor();
    await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Edit', pressed: true }).waitFor();

    // This run begins halted, with Start still in the queue. Each F11 takes one step: the first
    // leaves the line from Start to SetVariable waiting, the second carries out SetVariable, and
    // only then does Watch show 10.
    await page.keyboard.press('Control+F5');
    const queue = page.getByRole('listbox', { name: 'Queue' });
    await queue.getByText('Main (0) / Start', { exact: true }).waitFor();
    await page.keyboard.press('F11');
    await queue.getByText('Main (0) / Start ➝ SetVariable').waitFor();
    await page.keyboard.press('F11');
    const count = page.getByRole('treegrid', { name: 'Watch' }).getByRole('row', { name: 'count' });
    await count.getByText('10').waitFor();
    await page.keyboard.press('F5');
    await page.getByText('Running', { exact: true }).waitFor();
    // The count is 10 again and not 11, since the second run has set it anew. Watch has to follow
    // the click while the flow runs freely.
    await page.getByText('Clicks: 10').click();
    await count.getByText('11').waitFor();
    // While the widgets are used, the steps have their menus.
    await page.locator('.flow-editor').getByText('SetVariable').first().click({ button: 'right' });
    await page.getByText('Add Breakpoint').click();
    // That the menu now offers the removal shows that the breakpoint was really set.
    await page.locator('.flow-editor').getByText('SetVariable').first().click({ button: 'right' });
    await page.getByText('Remove Breakpoint').click();
});

test('a project that was open runs from the Home tab, in full size', async () => {
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'Home', exact: true }).click();
    await page.getByText('counter.qel-project').click();
    await page.getByRole('button', { name: 'Run Project' }).click();
    // The project has two tabs by now, the one where it is edited and this one, and both are named
    // "counter". The running one comes last.
    const running = page.getByRole('main', { name: 'counter' }).last();
    await running.getByText('Clicks: 10').click();
    await running.getByText('Clicks: 11').waitFor();
});

test('the middle button closes a tab, and pastes nothing where the user was typing', async () => {
    const page = await application.window(0);
    await page.getByRole('tab', { name: 'counter' }).first().click();
    const edited = page.getByRole('main', { name: 'counter' }).first();
    await edited.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Edit' }).click();
    // Three clicks select the whole name. On Linux, selected text is also what a middle click
    // pastes, so there is now something that could land in the wrong place.
    await edited.getByLabel('Name', { exact: true }).first().click({ clickCount: 3 });
    const description = edited.getByLabel('Description').first();
    // The caret waits in an empty field, where a paste would show.
    await description.click();
    await page.getByRole('tab', { name: 'counter' }).last().click({ button: 'middle' });
    await expect.poll(() => page.getByRole('tab', { name: 'counter' }).count()).toBe(1);
    // This key moves the caret at most and adds no text, so whatever the field held afterwards
    // would come from the middle click.
    await page.keyboard.press('End');
    expect(await description.inputValue()).toBe('');
});

test('the display of a device is styled, enlarged, used with the pointer and the keys, and watched', async () => {
    // Within this test the name means the opened copy, in which elements are looked up, and not
    // the object above.
    const project = await application.openCopy('tests/data/projects/widgets-firmware.qel-project', 'display');
    const page = await application.window(0);
    const mode = (name: string) => project.getByRole('group', { name: 'Mode' }).getByRole('button', { name });

    const editedPage = project.locator('.Brivon_ComponentEnclosure').first();
    await editedPage.click({ position: { x: 60, y: 20 } });
    await project.getByLabel('Use style').waitFor();

    await mode('Run').click();
    const display = project.getByLabel('Display showing Main');
    // Nothing can be touched before the first picture.
    const isPainted = () => display.evaluate(canvas => (canvas as HTMLCanvasElement).getContext('2d')!.getImageData(0, 0, 1, 1).data[3] === 255);
    // The fourth byte of a pixel is its opacity. A canvas begins fully transparent, with 0, so 255
    // in the corner means that a picture has arrived.
    await expect.poll(isPainted).toBe(true);
    // Measured before zooming, as the measure for the ratio below.
    const { width } = (await display.boundingBox())!;
    const enlarged = async () => (await display.boundingBox())!.width / width;
    await display.hover();
    await page.keyboard.down('Control');
    await page.mouse.wheel(0, -100);
    // One turn of the wheel enlarges by a tenth. The comparison allows for less than 0.005 either
    // way.
    await expect.poll(enlarged).toBeCloseTo(1.1);
    await page.keyboard.up('Control');
    // The places are those of the display at its own size, so they grow with it: 458 becomes 503.8
    // and 164 becomes 180.4.
    await display.click({ position: { x: 458 * 1.1, y: 164 * 1.1 } });
    await display.click({ position: { x: 318 * 1.1, y: 438 * 1.1 } });
    await display.press('Delete');
    await display.pressSequentially('42');
    await display.press('Enter');
    // The input was made in Run, so the values must outlast the change to Debug for Watch to show
    // them.
    await mode('Debug').click();
    const valueOf = (name: string) => project.getByRole('treegrid', { name: 'Watch' }).getByRole('row', { name });
    await valueOf('isOn').getByText('true').waitFor();
    await valueOf('level').getByText('42').waitFor();
});

test('a project that is to be read again while it is being read runs once', async () => {
    const trace = join(application.userData, 'trace');
    const begin = setVariable('run = Date.getMilliseconds(Date.now())');
    // "begin" takes a number from the clock once in a run, then "write" and "wait" go round
    // without end and append that number after each pause of 20 milliseconds. A run thus signs
    // each of its entries, and two runs at once leave different numbers.
    const steps = {
        start: 'Start',
        begin,
        write: { type: 'FileAppend', filePath: JSON.stringify(trace), content: 'run + " "', encoding: '"utf8"' },
        wait: { type: 'Delay', milliseconds: '20' },
        text: { type: 'TextDashboardWidget', data: '"Run " + run', width: 160, height: 32 }
    };
    // With -1 as the default, the text "Run -1" doesn't match /^Run \d/, so waiting for that
    // pattern waits until "begin" has set the number.
    const ticking = {
        ...project,
        variables: { ...project.variables, globalVariables: [{ name: 'run', type: 'integer', defaultValue: '-1' }] },
        userPages: [{ ...project.userPages[0], ...describeFlow(steps, ['start -> begin', 'begin -> write', 'write -> wait', 'wait -> write']) }]
    };
    const file = join(application.userData, 'ticking.qel-project');
    writeFileSync(file, JSON.stringify(ticking));
    await application.startAgain(file);
    const page = await application.window(0);
    await page.getByRole('main', { name: 'ticking' }).waitFor();
    await page.getByRole('tab', { name: 'Home', exact: true }).click();
    await page.getByText('ticking.qel-project').click();
    await page.getByRole('button', { name: 'Run Project' }).click();
    await page.getByText(/^Run \d/).waitFor();

    // The others come while the first one still reads.
    await page.route('**/project-file?*', async route => {
        // The first reading is held here until both further starts have ended. The route holds one
        // request only, so readings that follow aren't held up.
        await Promise.all([1, 2].map(() => application.startAgain('--reload-project')));
        await route.continue();
    }, { times: 1 });
    await application.startAgain('--reload-project');
    await page.getByText('Project reloaded').first().waitFor();
    await page.getByText(/^Run \d/).waitFor();
    // Entries of the run before the reload are wiped, so that only what still runs now can write.
    writeFileSync(trace, '');
    const written = () => readFileSync(trace, 'utf8').trim().split(' ');
    // Entries keep coming, and more than ten give a second run the time to show itself. An empty
    // file counts as one entry, because splitting an empty text gives one empty piece.
    await until(() => written().length > 10);
    // "417 417 417" makes a set of one, "417 420 417" a set of two, which would mean that two runs
    // are alive.
    expect(new Set(written()).size).toBe(1);
});
