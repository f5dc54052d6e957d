/*
 * Takes one simulated USB instrument through connecting, losing its cable and connecting again.
 * The hooks give a test a fresh bus and an application built with that bus's environment, but not
 * yet started; `plugIn` starts a bench and puts it on the bus. Afterwards the application goes
 * first, then the benches and the bus it was using.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { SimulatedInstrument } from '../../src/instrument/node/simulator/simulated-instrument.ts';
import { UsbBus } from '../../src/instrument/node/testing/usb-bus.ts';
import { Application, until } from './application.ts';
import { addFirstInstrument } from './first-instrument.ts';

let bus: UsbBus;
let application: Application;
let page: Page;
const benches: SimulatedInstrument[] = [];

beforeEach(async () => {
    bus = await UsbBus.open();
    application = new Application(bus.environment);
});
afterEach(async () => {
    await application.dispose();
    for (const bench of benches.splice(0)) await bench.close();
    await bus.close();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });

async function plugIn(socket: number, serialNumber: string) {
    const bench = await SimulatedInstrument.start({ identification: `ACME,Supply,${serialNumber},1.0` });
    benches.push(bench);
    return bus.plugIn(socket, { port: bench.port, name: 'ACME Supply', serialNumber });
}

test('an instrument on USB is found by its name, used, unplugged and plugged in again', async () => {
    // Plugged in before the start, so that the device is there from the beginning; its name is
    // read below without waiting for it.
    const plugged = await plugIn(1, 'L');
    page = await application.start();
    await addFirstInstrument(page, 'Generic', 'SCPI Instrument');
    await page.getByLabel('Interface').selectOption('USBTMC');
    expect(await page.getByLabel('Device').locator('option:checked').innerText()).toBe('ACME Supply');
    await button('Connect').click();
    await page.getByText('ACME,Supply,L,1.0').first().waitFor();
    expect(plugged.hasDriver).toBe(false);

    await bus.unplug(plugged);
    await page.getByRole('alert').getByText('Is the cable plugged in').waitFor();
    const again = await plugIn(1, 'L');
    await button('Connect').click();
    // The click waits for the button, which shows that the connection stands. The application runs
    // on here, so disconnecting alone has to bring the driver back.
    await button('Disconnect').click();
    await until(() => again.hasDriver);
});
