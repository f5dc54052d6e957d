import type { Page } from 'playwright-core';
import { afterEach, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { UsbBus } from '../../src/instrument/node/testing/usb-bus.ts';
import { installVisa } from '../../src/instrument/node/testing/visa-stand-in.ts';
import { Application, until } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let bus: UsbBus | undefined;
let application: Application;
let page: Page;
const benches: SimulatedInstrument[] = [];

afterEach(async () => {
    await application.dispose();
    // `splice(0)` empties the shared list as it hands the benches over, so the next test begins
    // with none.
    for (const bench of benches.splice(0)) await bench.close();
    // The VISA test opens no bus. Forgetting a closed one keeps a later test from closing it a
    // second time.
    await bus?.close();
    bus = undefined;
});

/**
 * Without `exact`, 'Connect' would match 'Disconnect' as well.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

async function startBench(serialNumber: string): Promise<number> {
    const bench = await SimulatedInstrument.start({ identification: `ACME,Supply,${serialNumber},1.0` });
    benches.push(bench);
    return bench.port;
}

const plugIn = async (socket: number, serialNumber: string) =>
    bus!.plugIn(socket, { port: await startBench(serialNumber), name: 'ACME Supply', serialNumber });

test('an instrument on USB is found by its name, used, unplugged and plugged in again', async () => {
    bus = await UsbBus.open();
    const plugged = await plugIn(1, 'L');
    application = new Application(bus.environment);
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('USBTMC');
    // Options of a closed list don't count as visible, so being attached has to do.
    await page.getByLabel('Device').locator('option:checked', { hasText: /^ACME Supply$/ }).waitFor({ state: 'attached' });
    await button('Connect').click();
    await page.getByText('ACME,Supply,L,1.0').first().waitFor();
    expect(plugged.hasDriver).toBe(false);

    await bus.unplug(plugged);
    await page.getByRole('alert').getByText('Is the cable plugged in').waitFor();
    const again = await plugIn(1, 'L');
    // With two devices of one name, the option shows the serial number too: 'ACME Supply' becomes
    // 'ACME Supply - L'.
    await plugIn(2, 'R');
    // It's the chosen one again without being looked for.
    await page.getByLabel('Device').locator('option:checked', { hasText: /^ACME Supply - L$/ }).waitFor({ state: 'attached' });
    await button('Connect').click();
    await button('Disconnect').waitFor();
    application.signal('SIGINT');
    expect(await application.ended).toBe(0);
    // The driver need not be back at the moment the process ends, so it is polled for.
    await until(() => again.hasDriver);
});

test('who may not use a USB device is told what to do', async () => {
    bus = await UsbBus.open();
    await plugIn(1, 'L');
    application = new Application({ ...bus.environment, USBFS_DENIED: '1' });
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('USBTMC');
    await button('Connect').click();
    await page.getByRole('alert').getByText('ATTR{idVendor}=="1ab1", ATTR{idProduct}=="04ce"').waitFor();
});

test('an instrument is reached through the VISA library of the computer, and who has none is told', async () => {
    application = new Application();
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('VISA');
    await page.getByText('R&S® VISA was not found on your system.').waitFor();
    // `afterEach` disposes only of the application assigned last, so this one has to go before it
    // is replaced.
    await application.dispose();

    application = new Application(installVisa([await startBench('1'), await startBench('2')]));
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('VISA');
    await button('Refresh list of available VISA resources').click();
    await button('Suggestions').click();
    // `nth` counts from 0, so 1 is the second TCPIP0 entry: bench '2', which answers
    // 'ACME,Supply,2,1.0'.
    await page.getByRole('menuitem', { name: /^TCPIP0::/ }).nth(1).click();
    await button('Connect').click();
    await page.getByText('ACME,Supply,2,1.0').first().waitFor();
});
