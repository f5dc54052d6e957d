/*
 * Packs an instrument's definition, commands, pictures, help pages, simulator files and dashboards
 * into one zip file. `filesOf` yields the entries one by one, `withoutTwins` checks their names on
 * the way, and `writeZip` pulls them through, so sources are read while the package is being
 * written. Before that, a file already at the target path must carry the same id as the new
 * package, or nothing is written.
 */
import { existsSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { getFileName } from '../../../base/common/file-names.ts';
import { readForeignFile } from '../../../base/node/files.ts';
import { pathInProject, pathInside } from '../../../base/node/paths-inside.ts';
import { readZipEntry } from '../../../base/node/zip-reader.ts';
import { filesOfFolder, writeZip, type ZipInput } from '../../../base/node/zip-writer.ts';
import { buildIdf } from '../../common/extension/idf-writer.ts';
import type { InstrumentPackage, InstrumentPackageFile } from '../../common/extension/instrument-package.ts';
import { getDashboardFile } from '../../common/extension/instrument-properties.ts';
import { buildSdl } from '../../common/extension/sdl-writer.ts';

/** Writes the package of an instrument extension. It takes the place of an earlier one, and of nothing else. */
export async function buildInstrumentExtension({ path, content, image }: InstrumentPackageFile): Promise<void> {
    const made: InstrumentPackage = JSON.parse(new TextDecoder().decode(content));
    // The folder may hold links that others have made.
    pathInside(dirname(path), basename(path));
    // For a file that is no readable package `readId` gives undefined, which differs from the new
    // id, so such a file is kept as well.
    if (existsSync(path) && (await readId(path)) !== made.definition.idfGuid)
        throw new Error(`"${path}" is there already, and is another thing than this extension. Move it, or choose another name`);
    await writeZip(path, withoutTwins(filesOf(made, path, image)));
}

/** The id of the extension in a package; nothing when the file is none. */
async function readId(path: string): Promise<unknown> {
    try {
        // Whatever goes wrong here, be it a broken zip, a missing entry or bad JSON, means the
        // same to the caller: not this extension.
        return JSON.parse(new TextDecoder().decode(await readZipEntry(path, 'package.json'))).id;
    } catch {
        return undefined;
    }
}

async function* filesOf(made: InstrumentPackage, path: string, image: Uint8Array | undefined): AsyncGenerator<ZipInput> {
    const { definition, scpi, docFolder, simulatorFiles } = made;
    // All dashboards are read before the first entry, since package.json lists their titles and
    // icons. A damaged one therefore fails before anything is yielded.
    const dashboards = await Promise.all(made.dashboards.map(readDashboard));
    yield { name: 'package.json', data: buildPackageJson(made, dashboards) };
    if (scpi) {
        yield { name: `${definition.extensionName}.idf`, data: buildIdf(definition) };
        yield { name: `${definition.extensionName}.sdl`, data: buildSdl(scpi.commands, scpi.enums, definition.sdlFriendlyName) };
    }
    if (image) yield { name: 'image.png', data: image };
    if (docFolder) {
        // The package may be written among the help pages.
        const isWanted = (name: string) => !/(^|\/)\./.test(name) && join(docFolder, name) !== join(path);
        // Names that have a part beginning with a dot are left out at any depth, such as
        // "img/.cache/a.png".
        for await (const file of filesOfFolder(docFolder, isWanted)) yield { ...file, name: `docs/${file.name}` };
    }
    // Zip entries use forward slashes on every platform, so "sim\a.py" becomes "sim/a.py".
    for (const [source, name] of simulatorFiles) yield { name: pathInProject(name).replaceAll('\\', '/'), data: await readForeignFile(source) };
    // The index ties each file to its place in the list of package.json, so both must keep the
    // same order.
    for (const [index, { data }] of dashboards.entries()) yield { name: getDashboardFile(index), data };
}

function buildPackageJson({ definition, section }: InstrumentPackage, dashboards: Dashboard[]): string {
    const { extensionName, idfGuid, idfDescription, idfName, idfRevisionNumber, idfAuthor } = definition;
    const packageFile = {
        id: idfGuid,
        name: extensionName,
        description: idfDescription,
        displayName: idfName || extensionName,
        version: idfRevisionNumber,
        author: idfAuthor,
        brivon: { ...section, dashboards: dashboards.map(({ title, icon }) => ({ title, icon })) }
    };
    // The replacer sees keys at every depth, so `objID` disappears from nested objects of the
    // section too.
    return JSON.stringify(packageFile, (key, value) => (key === 'objID' ? undefined : value), 2);
}

interface Dashboard {
    title: string;
    icon?: string;
    data: Uint8Array;
}

async function readDashboard(path: string): Promise<Dashboard> {
    const data = await readForeignFile(path);
    const name = getFileName(path);
    try {
        const { title, icon } = JSON.parse(data.toString()).settings.general;
        // An empty title gives way to the file name, as a missing one does. If `settings` or
        // `general` is absent, the line above throws and the file counts as damaged.
        return { title: title || name, icon, data };
    } catch (cause) {
        throw new Error(`The dashboard "${name}" is no project, or it is damaged`, { cause });
    }
}

/** What unpacks the package could take either. */
async function* withoutTwins(files: AsyncIterable<ZipInput>): AsyncGenerator<ZipInput> {
    const names = new Set<string>();
    for await (const file of files) {
        // Names can meet because simulator files choose theirs freely: one called "image.png"
        // would clash with the picture. The comparison is exact, so names that differ in case both
        // pass.
        if (names.has(file.name)) throw new Error(`Two files of the package are called "${file.name}"`);
        names.add(file.name);
        yield file;
    }
}
