/*
 * Checks which of the used paths listSerialPorts adds to those that the system lists.
 */
import { mkdtemp, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { listSerialPorts, loadSerialPort } from './serial-port-library.ts';

test.skipIf(process.platform === 'win32')('a link to a port is offered again as long as the port is there', async () => {
    const folder = await mkdtemp(join(tmpdir(), 'ports-'));
    const [link, unplugged, file] = ['scope', 'unplugged', 'file'].map(name => join(folder, name)) as [string, string, string];
    // The check follows links: this one leads to a character device and counts as a port, the next
    // leads nowhere, and the plain file is no device.
    await symlink('/dev/null', link);
    await symlink('/dev/ttyGone', unplugged);
    await writeFile(file, '');
    vi.spyOn(loadSerialPort(), 'list').mockResolvedValue([{ path: '/dev/ttyUSB0' }] as never);
    // Neither the repeated link nor the port that is already listed may appear twice.
    const ports = await listSerialPorts(['', link, link, unplugged, file, '/dev/ttyUSB0']);
    expect(ports.map(({ path }) => path)).toEqual(['/dev/ttyUSB0', link]);
    await rm(folder, { recursive: true });
});
