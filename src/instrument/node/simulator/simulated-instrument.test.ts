/*
 * Runs the simulated bench instrument and the simulated sensor over real TCP connections on this
 * machine and compares the exact text that comes back. The first test needs no socket: it holds
 * the command groups against the commands loaded from the extension folder. The others start a
 * simulator on a free port, write to it through a socket, wait for a reply or for the connection
 * to close, and close the simulator at the end.
 */
import { connect } from 'node:net';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { plotterParseLine } from '../../common/plotter/plotter-lines.ts';
import { ZARBO_INSTRUMENT_EXTENSION_ID } from '../../common/extension/instrument-extension.ts';
import { makeFirmwareFile } from '../../common/firmware-file.ts';
import { normalizeHeader } from '../../common/scpi/command-header.ts';
import { makeItShort } from '../../common/scpi/mnemonics.ts';
import { loadCommandsFromExtensionFolder } from '../extension/load-commands.ts';
import { COMMAND_GROUPS, SimulatedInstrument } from './simulated-instrument.ts';
import { SimulatedSensor } from './simulated-sensor.ts';

it('understands every command of the bench instrument that it stands for', async () => {
    const folder = join(import.meta.dirname, '../../../../resources/extensions', ZARBO_INSTRUMENT_EXTENSION_ID);
    const { commands } = await loadCommandsFromExtensionFolder(folder, '');
    const known = Object.values(COMMAND_GROUPS).flat();
    // A command is missing if no header pattern in any group matches its short, normalized form,
    // so the failure message lists exactly the headers still to be written.
    const missing = commands.map(makeItShort).filter(header => !known.some(command => command.header.test(normalizeHeader(header))));
    expect(missing).toEqual([]);
});

it('answers messages one after the other, as they were written', async () => {
    const instrument = await SimulatedInstrument.start();
    const socket = connect(instrument.port, '127.0.0.1').setEncoding('latin1');
    let received = '';
    socket.on('data', text => (received += text));
    // CURR has no leading colon and so continues in the SOUR2 branch, which gives "0.020;1.500".
    // The refused VOLT 99 doesn't end its message: *OPC? behind it still answers 1. One error was
    // queued, so the second SYST:ERR? finds none.
    socket.write('SIM:SLOW? 20;*OPC?\n:SOUR2:VOLT 1.5V;CURR 20 mA;CURR?;VOLT?\nVOLT 99;*OPC?\nSYST:ERR?;:SYST:ERR?\n');
    // The semicolon in the file name and the semicolon and line end within the five bytes of the
    // block must not end a unit or message. The block is also cut between two writes.
    socket.write('MMEM:DOWN:FNAM "/Lists/a;b";*OPC?\nMMEM:DOWN:DATA #15');
    socket.write(';\n," \nMMEM:DOWN:END;*OPC?;:MMEM:CAT? "/Lists"\nMMEM:UPL? "/Lists/a;b"\nSIM:DROP?\n');
    // SIM:DROP? ends the connection, so at its close all answers are in. The last one, "12", has
    // no line end.
    await new Promise(resolve => socket.on('close', resolve));
    expect(received.split('\n')).toEqual([
        'done;1',
        '0.020;1.500',
        '**ERROR: -222,"Data out of range";1',
        '-222,"Data out of range";0,"No error"',
        '1',
        '1;"a;b,BIN,5"',
        '#15;',
        '," ',
        '12'
    ]);
    await instrument.close();
});

it('starts again with the firmware that lies ready, unless it is damaged', async () => {
    const instrument = await SimulatedInstrument.start();
    const { files, system } = instrument.model;
    const restartWith = async (file: Uint8Array) => {
        files.write('/o.s', Buffer.from(file));
        const socket = connect(instrument.port, '127.0.0.1', () => socket.write('SYST:RES\n'));
        // The restart destroys the connections and, with no pace set, loads the firmware in the
        // same call, so the version is settled when the close is seen.
        await new Promise(resolve => socket.on('close', resolve));
    };
    const file = makeFirmwareFile('Zarbo 1.8.0', new Uint8Array(100));
    await restartWith(file.subarray(0, 200));
    expect(system.firmware).toBe('1.7.3');
    await restartWith(file);
    expect(system.firmware).toBe('1.8.0');
    await instrument.close();
});

it('has a sensor beside it that sends lines for the plotter, until it is told to be silent', async () => {
    const sensor = await SimulatedSensor.start();
    const socket = connect(sensor.port, '127.0.0.1').setEncoding('latin1');
    let received = '';
    socket.on('data', text => (received += text));
    socket.write('rate 1000\n');
    await expect.poll(() => received.split('\n').length).toBeGreaterThan(10);
    expect(plotterParseLine(received.split('\r\n')[0]!).map(({ name }) => name)).toEqual(['temperature', 'humidity']);
    // "rate 0" stops the readings before "what" is answered, so the hint stays the end of the
    // text.
    socket.write('rate 0\nwhat\n');
    await expect.poll(() => received).toMatch(/how many lines a second\r\n$/);
    await sensor.close();
});
