/*
 * Runs whole dashboards against servers in the test's own process: a web service that answers
 * late, a Modbus meter that loses its connections, and a table that is printed to a PDF. Two tests
 * take a project from the test data with its port replaced, while the third builds its flow in
 * place. They share one program, which the later tests start again with their own file, and
 * afterAll closes it before the servers.
 */
import { server as modbus } from 'jsmodbus';
import { readFileSync, writeFileSync } from 'node:fs';
import { createServer as createWebServer } from 'node:http';
import { type AddressInfo, createServer, type Server, type Socket } from 'node:net';
import { join } from 'node:path';
import type { Locator } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { describeFlow } from '../../src/actions/common/testing/describe-flow.ts';
import { Application, until } from './application.ts';

/* Dashboards as others build them, with data as they come: late, with many digits, and not at all for a while. */

const application = new Application();
const servers: Server[] = [];
afterAll(async () => {
    await application.dispose();
    for (const server of servers) server.close();
});

async function listen(server: Server): Promise<number> {
    // Port 0 lets the system choose a free one, which is known only once the server listens. The
    // server is remembered, so afterAll can close it.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    servers.push(server);
    return (server.address() as AddressInfo).port;
}

/** A copy in which a text is another one. */
function copy(name: string, from: string, to: string): string {
    const text = readFileSync(join(import.meta.dirname, `../data/projects/${name}-dashboard.qel-project`), 'utf8');
    // A text that isn't found would leave the project unchanged without a word, and the dashboard
    // would talk to the wrong port. Only the first place where it stands is replaced.
    expect(text).toContain(from);
    const file = join(application.userData, `${name}.qel-project`);
    writeFileSync(file, text.replace(from, to));
    return file;
}

/** Whether an element stands inside another one. */
const isInside = async (inner: Locator, outer: Locator) => {
    const [a, b] = (await Promise.all([inner.boundingBox(), outer.boundingBox()])) as [DOMRect, DOMRect];
    // Touching edges count as inside. A box from 10 with a width of 90 fits into one from 0 with a
    // width of 100, as both end at 100.
    return a.x >= b.x && a.y >= b.y && a.x + a.width <= b.x + b.width && a.y + a.height <= b.y + b.height;
};

test('a new table shows what a web service answers after a while', async () => {
    const prices = [
        { part: 'NE555', price: 0.4185 },
        { part: 'LM317', price: 1.25 }
    ];
    const port = await listen(createWebServer((_request, response) => void setTimeout(() => response.end(JSON.stringify(prices)), 300)));
    const page = await application.start(copy('web-service', '127.0.0.1:8000', `127.0.0.1:${port}`));
    await page.locator('.run-modes button', { hasText: 'Run' }).click();
    await page.getByText('Up to date').waitFor();
    await expect.poll(() => page.locator('.tabulator-col-title').allTextContents()).toEqual(['part', 'price']);
    // The text of a row is that of its cells without a gap: NE555 and 0.4185 make NE5550.4185.
    await expect.poll(() => page.locator('.tabulator-row').allTextContents()).toEqual(['NE5550.4185', 'LM3171.25']);

    // How the user has sorted it holds in the next run.
    const sorted = ['LM3171.25', 'NE5550.4185'];
    // A click on the title sorts upwards by part, so LM317 comes before NE555, the reverse of what
    // the service sends.
    await page.locator('.tabulator-col-title', { hasText: 'part' }).click();
    await expect.poll(() => page.locator('.tabulator-row').allTextContents()).toEqual(sorted);
    await page.locator('.run-modes button', { hasText: 'Edit' }).click();
    // The Pages tab belongs to editing. Waiting for it makes sure that the first run is over, so
    // the rows below can't be left from that.
    await page.getByRole('tab', { name: 'Pages', exact: true }).waitFor();
    await page.locator('.run-modes button', { hasText: 'Run' }).click();
    await page.getByText('Up to date').waitFor();
    await expect.poll(() => page.locator('.tabulator-row').allTextContents()).toEqual(sorted);
});

test('a meter is read, switched and found again', async () => {
    const registers = Buffer.alloc(8);
    // Bytes 0 to 3 hold a single-precision number. The nearest one to 1155.234497 is
    // 1155.2344970703125, so the many digits have to be cut to fit the gauge.
    registers.writeFloatBE(1155.234497);
    // Bytes 4 to 7 hold a whole number in thousandths of what is shown: 4182037 becomes 4182.037
    // kWh.
    registers.writeUInt32BE(4_182_037, 4);
    const coils = Buffer.alloc(1);
    const server = createServer();
    // The open connections are kept to be cut later; closing the server would only refuse new ones
    // and leave these alone.
    const lines = new Set<Socket>();
    server.on('connection', line => lines.add(line));
    new modbus.TCP(server, { input: registers, coils });
    const port = await listen(server);
    await application.startAgain(copy('energy-meter', '"502"', `"${port}"`));
    const page = await application.window(0);
    const meter = page.getByRole('main', { name: 'energy-meter' });
    await meter.locator('.run-modes button', { hasText: 'Run' }).click();
    await meter.getByText('4182.037 kWh').waitFor();

    // The number of many digits, and all labels, stand where they belong, and the bar has the chosen colour.
    const gauge = meter.locator('.GaugeWidget');
    await gauge.getByText('1155.234497').waitFor();
    const findOutside = async () => {
        const texts = await gauge.locator('svg text:visible').all();
        // Gives the texts of the labels that stand outside, so a failure names them. Each check is
        // asynchronous, hence lists of none or one that are flattened at the end.
        return (await Promise.all(texts.map(async text => ((await isInside(text, gauge)) ? [] : [await text.textContent()])))).flat();
    };
    await expect.poll(findOutside).toEqual([]);
    await expect.poll(() => isInside(gauge.getByText('1155.234497'), gauge.locator('.bg-arc').first())).toBe(true);
    await expect.poll(() => gauge.locator('.value-arc path').evaluate(path => getComputedStyle(path).fill)).toBe('rgb(204, 59, 118)');

    // A value between two steps is as good as any other; one beyond the range isn't taken.
    const limit = meter.getByRole('spinbutton');
    await limit.fill('1000.5');
    // The meter gives about 1155.23, which is above 1000.5, so the message shows that the value
    // with a fraction has reached the flow.
    await meter.getByText('Above the limit').waitFor();
    await expect.poll(() => limit.getAttribute('aria-invalid')).toBe('false');
    await limit.fill('99999');
    await expect.poll(() => limit.getAttribute('aria-invalid')).toBe('true');
    await meter.getByRole('switch').check();
    // The server writes into the very buffer that the test holds. The first coil is the lowest
    // bit, so the byte becomes 1.
    await expect.poll(() => coils[0]).toBe(1);

    // The new number and the cut follow each other without a pause, so no request can be answered
    // in between. 5000.000 can therefore arrive only over a new connection.
    registers.writeUInt32BE(5_000_000, 4);
    for (const line of lines) line.destroy();
    await meter.getByText('5000.000 kWh').waitFor();
});

test('a table is printed into a file, which is shown then', async () => {
    const flow = describeFlow(
        {
            button: { type: 'ButtonDashboardWidget', data: '"Print"', width: 80, height: 30, eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] },
            table: { type: 'TabulatorWidget', data: 'json`[{"part": "NE555"}]`', top: 40, width: 300, height: 200, outputWidgetHandle: true },
            print: { type: 'PrintToPDF', widget: 'table', customInputs: [{ name: 'table', type: 'widget' }] }
        },
        ['button.CLICKED -> print', 'table.@widget -> print.table']
    );
    const file = join(application.userData, 'parts.qel-project');
    const settings = { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} };
    writeFileSync(file, JSON.stringify({ settings, userPages: [{ name: 'Main', left: 0, top: 0, width: 300, height: 240, ...flow }] }));
    await application.startAgain(file);
    const page = await application.window(0);
    const parts = page.getByRole('main', { name: 'parts' });
    await parts.locator('.run-modes button', { hasText: 'Run' }).click();
    await parts.getByText('NE555').waitFor();
    await parts.getByRole('button', { name: 'Print' }).click();
    const printed = join(application.userData, 'parts.pdf');
    await page.getByRole('dialog').getByRole('textbox', { name: 'Name', exact: true }).fill(printed);
    await page.keyboard.press('Enter');
    // The program asks for the file to be opened once it is printed, so from then on it can be
    // read.
    await until(() => application.openedLinks.includes(printed));
    // Read as latin1, each byte is one character, whatever binary data follows. A PDF begins with
    // these five.
    expect(readFileSync(printed, 'latin1').slice(0, 5)).toBe('%PDF-');
});
