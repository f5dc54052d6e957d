/*
 * Runs checkFirmwareFile on a small valid file, on one built by makeFirmwareFile, and on damaged
 * copies that must throw.
 */
import { expect, it } from 'vitest';
import { checkFirmwareFile, makeFirmwareFile } from './firmware-file.ts';

const check = (text: string) => checkFirmwareFile(new TextEncoder().encode(text));

// The first record says "HDR".
const FILE = ['S00600004844521B', 'S1130000285F245F2212226A000424290008237C2A', 'S9030000FC', ''].join('\r\n');

it('finds every wrong byte of a firmware file', () => {
    expect(check(FILE)).toBe('HDR');
    // 70,000 bytes pass address 65,535, so the records need addresses longer than two bytes.
    expect(checkFirmwareFile(makeFirmwareFile('Bench 1.8.0', new Uint8Array(70_000).fill(7)))).toBe('Bench 1.8.0');
    for (const [text, error] of [
        ['', 'empty'],
        ['<html>Sign in to the network</html>', 'no firmware'],
        [FILE.replace('285F', '285E'), 'damaged in line 2'],
        [FILE.replace('285F', '28'), 'damaged in line 2'],
        [FILE.replace('285F', '28xF'), 'damaged in line 2'],
        [FILE.slice(0, 50), 'damaged in line 2'],
        [FILE.slice(0, FILE.indexOf('S9')), 'incomplete'],
        [FILE + FILE, 'damaged in line 4']
    ] as const)
        expect(() => check(text), text).toThrow(error);
});
