/*
 * Installs and changes instrument extensions in a temporary folder, through a real registry and
 * installer that have the kind for instruments registered. The tests share that registry and run
 * in order: the first loads it, the second adds the extension "0-1-2", and the third changes what
 * the second has installed. Run alone, the third would find nothing to change.
 */
import { mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { writeZip } from '../../../base/node/zip-writer.ts';
import { ExtensionFolders } from '../../../platform/node/extensions/extension-folders.ts';
import { ExtensionsRegistry } from '../../../platform/node/extensions/extensions-registry.ts';
import { registerExtensionKind } from '../../../platform/node/extensions/load-extension.ts';
import { PackageInstaller } from '../../../platform/node/extensions/package-installer.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { HttpRoutes } from '../../../platform/node/server/routes.ts';
import { instrumentExtensionKind } from './instrument-extension-kind.ts';

// The registry knows instruments through this registration, so it comes before `load` in the first
// test.
registerExtensionKind(instrumentExtensionKind);

const folder = mkdtempSync(join(tmpdir(), 'instrument-kind-'));
/**
 * The folder isn't made here; the registry and the installer get its path alone.
 */
const own = join(folder, 'extensions');
const shipped = join(import.meta.dirname, '../../../../resources/extensions');
const registry = new ExtensionsRegistry(new Pages(), new HttpRoutes(), new ExtensionFolders(own, shipped));
const installer = new PackageInstaller(registry);

test('the instruments that come with the application are there from the start', async () => {
    await registry.load();
    const names = registry.getAll().map(({ displayName }) => displayName);
    // Sorted, so that the order in which folders are read doesn't matter.
    expect(names.sort()).toEqual(['Generic SCPI Instrument', 'Generic Text Instrument', 'QEL Zarbo']);
});

test('an archive with definition files alone installs as an extension', async () => {
    // The ending is in capitals because definition files are recognised in any case. There is no
    // package file in the archive: the id comes from `guid` and the version from
    // `firmwareVersion`.
    const path = join(folder, 'meter.zip');
    await writeZip(path, [
        { name: 'docs/a.html', data: '' },
        { name: 'Meter.IDF', data: '<ScpiConfigurations guid="0-1-2" name="Meter" firmwareVersion="3.1"/>' }
    ]);
    const extension = (await installer.read(path))!;
    expect(extension).toMatchObject({ id: '0-1-2', extensionType: 'zidi', version: '3.1' });
    await (await installer.prepare(path, extension)).accept();
    expect(registry.get('0-1-2')).toMatchObject({ name: 'Meter', isEditable: true, installationFolderPath: join(own, '0-1-2') });
    // One folder, named after the id, is all that an installation may leave behind.
    expect(readdirSync(own)).toEqual(['0-1-2']);
});

test('the properties of an extension can be changed where its user may do that', async () => {
    await installer.changeProperties('0-1-2', { channels: [{ maxVoltage: 30 }] });
    expect(registry.get('0-1-2')!.properties).toMatchObject({ properties: { channels: [{ maxVoltage: 30 }] } });
    // The package file was made from the definition at installation. Writing new properties into
    // it must keep the name and version beside them.
    const { name, version } = JSON.parse(readFileSync(join(own, '0-1-2/package.json'), 'utf8'));
    expect([name, version]).toEqual(['Meter', '3.1']);
    // Folders of shipped extensions are named after their ids, so any entry will do as an id that
    // is installed but not editable.
    const shippedId = readdirSync(shipped)[0]!;
    await expect(installer.changeProperties(shippedId, {})).rejects.toThrow('can not be changed');
});

test('an archive of something else is no extension', async () => {
    const path = join(folder, 'other.zip');
    await writeZip(path, [{ name: 'readme.txt', data: '' }]);
    // A foreign archive is answered with nothing, not with an error.
    expect(await installer.read(path)).toBeUndefined();
});
