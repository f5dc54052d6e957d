/*
 * Tests the search for templates against a small local HTTP server, and the check of catalog
 * entries against variations of one valid example. The server answers from a table of addresses
 * that the test fills, and with 404 for the rest.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { isExample } from './online-entries.ts';
import { describeTemplateRepository, findTemplateRepositories } from './template-repositories.ts';

test('templates of a server say what they are', async () => {
    const files: Record<string, unknown> = {};
    // The table is read at each request, so it can be filled after the port is known.
    const server = createServer(({ url = '' }, response) => response.writeHead(files[url] ? 200 : 404).end(JSON.stringify(files[url] ?? 'Not found')));
    // Port 0 lets the system choose a free one.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    const lamp = { name: 'lamp', html_url: `${address}/ada/lamp`, clone_url: `${address}/ada/lamp.git` };
    // Only the first entry may come through, and without its id: the second has no addresses, and
    // the third has one that isn't a web address.
    files['/api/v1/repos/search?q=qel-flow-template&topic=true'] = { data: [{ ...lamp, id: 5 }, { name: 'damaged' }, { ...lamp, html_url: 'javascript:alert()' }] };
    // The placeholder becomes the repository's name, which leads to "src/lamp.qel-project" below.
    files['/ada/lamp/raw/branch/master/template/manifest.json'] = { 'qel-project-path': 'src/{{projectName}}.qel-project' };
    files['/ada/lamp/raw/branch/master/src/lamp.qel-project'] = { settings: { general: { projectType: 'lvgl', displayWidth: 240 } } };
    expect(await findTemplateRepositories(`${address}/`)).toEqual([lamp]);
    expect(await findTemplateRepositories('')).toEqual([]);
    expect(await describeTemplateRepository(lamp)).toMatchObject({ projectType: 'lvgl', displayWidth: 240 });
    await expect(describeTemplateRepository({ ...lamp, html_url: `${address}/gone` })).rejects.toThrow('404');
    server.close();
});

const example = { repository: 'https://a.example/lamp', qelProjectPath: 'a.qel-project', folder: 'Home', projectType: 'lvgl', projectName: 'Lamp' };

// Each row changes the valid example in a few fields; a description of null is accepted, a record
// of translations is not.
test.each([
    [{}, true],
    [{ description: null, displayWidth: 240, resourceFiles: ['a.md'] }, true],
    [{ repository: 'lamp' }, false],
    [{ projectName: '' }, false],
    [{ description: { en: 'A lamp' } }, false],
    [{ keywords: ['lamp'] }, false],
    [{ resourceFiles: 'a.md' }, false]
])('whether a catalog\'s example can be shown with %j: %s', (changes, expected) => {
    expect(isExample({ ...example, ...changes })).toBe(expected);
});
