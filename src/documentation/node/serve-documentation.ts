/*
 * Serves the help of components to pages: reading texts and templates, telling of changed files,
 * and, in a development copy, writing texts, HTML pages and ODT documents. Each handler that
 * writes first calls mayWrite, which throws otherwise. Every page has at most one watch on the
 * help folder, kept in a map until the page ends it or asks for a new one. Text files go through
 * one helper that makes the folder first, while ODT documents are streamed into a zip archive.
 */
import { type FSWatcher, watch } from 'node:fs';
import { readdir, readFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { copyDir, fileExists, makeFolder } from '../../base/node/files.ts';
import { filesOfFolder, writeZip, type ZipInput } from '../../base/node/zip-writer.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { fileAnswer } from '../../platform/node/server/folder-files.ts';
import type { HttpRoutes } from '../../platform/node/server/routes.ts';
import { documentationService, HELP_PICTURES, helpFilesChanged } from '../common/documentation-service.ts';
import type { OdtDocument } from '../common/odt/odt-document.ts';
import { APPLICATION_FOLDER, HELP_FOLDER, shippedSources } from './help-folder.ts';

const PICTURES = join(HELP_FOLDER, 'images');
const DOCS_FOLDER = join(APPLICATION_FOLDER, 'docs');
const HTML_FOLDER = join(DOCS_FOLDER, 'components/html/en-US');
const ODT_TEMPLATE = join(DOCS_FOLDER, 'odt-template');
/** Whoever saves several files at once is given this time to go on, in milliseconds. */
const QUIET = 100;

/** Lets pages show the help of components. `isDev`: they may also write it, and make documents of it. */
export function serveDocumentation(pages: Pages, routes: HttpRoutes, isDev: boolean): void {
    routes.getForElements(HELP_PICTURES, ({ rest }) => fileAnswer(PICTURES, rest));
    // For each watching page, the function that ends its watch.
    const watches = new Map<PageConnection, () => void>();
    // Does nothing for a page without a watch, so it can be called at any time.
    const unwatch = (page: PageConnection) => {
        watches.get(page)?.();
        watches.delete(page);
    };
    // Must come first in a handler, before it touches the disk.
    const mayWrite = () => {
        if (!isDev) throw new Error('This copy of the application is not one to work on');
    };
    pages.serve(documentationService, {
        readTemplate: (_page, path) => shippedSources.readTemplate(path),
        readHelpFiles: () => shippedSources.readHelpFiles(),
        watchHelpFiles: page => {
            // Without this, a second request would leave the first watcher running with nothing
            // left in the map to stop it.
            unwatch(page);
            const stop = watchFolder(HELP_FOLDER, () => page.emit(helpFilesChanged, null));
            // The page gets the stop function as its own; ending the watch by hand first takes it
            // back and then calls it.
            const disown = page.own(stop);
            watches.set(page, () => {
                disown();
                stop();
            });
        },
        unwatchHelpFiles: unwatch,
        writeHelpFile: async (_page, name, text) => {
            mayWrite();
            const path = join(HELP_FOLDER, `${name}.md`);
            // One that can't be read would lose its texts.
            if (await fileExists(path)) await readFile(path);
            await write(path, text);
        },
        readPageParts: async () => {
            mayWrite();
            const read = (path: string) => readFile(join(APPLICATION_FOLDER, path), 'utf8');
            const styles = await Promise.all(['src/ui/browser/theme/tokens.css', 'src/documentation/browser/component-help.css'].map(read));
            // The body rule stands after both style sheets, so it wins over earlier rules of equal
            // weight.
            return { styles: `${styles.join('\n')}\nbody { margin: 0; container-type: inline-size; }`, script: await read('libs/component-doc.js') };
        },
        writeHtmlPage: async (_page, name, html) => {
            mayWrite();
            await write(join(HTML_FOLDER, `${name}.html`), html);
        },
        copyPictures: async () => {
            mayWrite();
            if (await fileExists(PICTURES)) await copyDir(PICTURES, join(HTML_FOLDER, 'images'));
        },
        // A missing folder counts as one without pictures.
        listPictures: async () => ((await fileExists(PICTURES)) ? readdir(PICTURES) : []),
        writeOdtDocument: async (_page, name, document) => {
            mayWrite();
            await writeOdtDocument(join(DOCS_FOLDER, 'components/odt/en-US', `${name}.odt`), document);
        }
    });
}

async function writeOdtDocument(path: string, { content, manifest, pictures }: OdtDocument): Promise<void> {
    await makeFolder(dirname(path));
    // The entries come from a generator, so each picture is read only when its turn comes, not all
    // of them beforehand.
    await writeZip(
        path,
        (async function* (): AsyncGenerator<ZipInput> {
            // By it, others know what the file is without unpacking it.
            yield { name: 'mimetype', data: 'application/vnd.oasis.opendocument.text', isStored: true };
            // Comes after the mimetype, which the ODF packaging rules want as the first entry and
            // uncompressed.
            yield* filesOfFolder(ODT_TEMPLATE);
            yield { name: 'content.xml', data: content };
            yield { name: 'META-INF/manifest.xml', data: manifest };
            // The names must be those that the frames in the content refer to under "Pictures/".
            for (const name of pictures) yield { name: `Pictures/${name}`, data: await readFile(join(PICTURES, name)) };
        })()
    );
}

async function write(path: string, text: string): Promise<void> {
    await makeFolder(dirname(path));
    await writeFileSafely(path, text);
}

/**
 * Calls onChange once per burst of changes and returns the function that ends the watch. If
 * watching can't begin, it warns and still returns one, which then has nothing to close.
 */
function watchFolder(folder: string, onChange: () => void): () => void {
    let timer: NodeJS.Timeout | undefined;
    let watcher: FSWatcher | undefined;
    try {
        watcher = watch(folder, { recursive: true }, () => {
            // Each event starts the wait anew: with events at 0, 50 and 90 ms, onChange runs once,
            // at about 190 ms.
            clearTimeout(timer);
            timer = setTimeout(onChange, QUIET);
        });
        // An error event without a listener would be thrown by Node and could end the process.
        watcher.on('error', error => console.warn('The help texts are watched no more:', error));
    } catch (error) {
        console.warn("The help texts can't be watched:", error);
    }
    return () => {
        // A call that is still waiting is dropped too, so onChange doesn't run after the watch has
        // ended.
        clearTimeout(timer);
        watcher?.close();
    };
}
