import { realpathSync } from 'node:fs';
import { extname, relative, sep } from 'node:path';
import { isSafePicture } from '../../../base/common/safe-pictures.ts';
import { randomText } from '../../../base/node/random-text.ts';
import { fileAnswer, realPathInside, typeOfFile } from '../server/folder-files.ts';
import type { HttpAnswer, HttpRoutes } from '../server/routes.ts';
import { toPageModule } from './code-module.ts';

const CODE = '/extensions/code/';
const PICTURES = '/extensions/pictures/';
const SCRIPTS = ['.js', '.mjs', '.cjs'];
/** Documents could be opened as pages of the application. */
const DOCUMENTS = ['.html', '.htm', '.svg', '.pdf'];

export interface ServedCode {
    readonly address: string;
    /** Where the files are; set it after they have moved. */
    folder: string;
    close(): void;
}

/** Gives pages the code and the pictures of extensions, and nothing else of their folders. */
export class ExtensionFiles {
    #folders = new Map<string, ServedCode>();
    #findPicture: (id: string) => { folder: string; file: string } | undefined;
    #packagesFolder: string;

    constructor(routes: HttpRoutes, packagesFolder: string, findPicture: (id: string) => { folder: string; file: string } | undefined) {
        this.#packagesFolder = packagesFolder;
        this.#findPicture = findPicture;
        routes.getForElements(CODE, ({ rest }) => this.#answerCode(rest));
        routes.getForElements(PICTURES, ({ rest }) => this.#answerPicture(rest));
    }

    /**
     * Serves the code below a folder, under an address of its own each time: a page never takes the module of an earlier
     * version for the new one.
     */
    serveCode(folder: string, codeFile: string): ServedCode {
        const word = randomText(12, 'base64url');
        const path = relative(realpathSync(folder), codeFile).split(sep).map(encodeURIComponent).join('/');
        const served = { folder, address: `${CODE}${word}/${path}`, close: () => void this.#folders.delete(word) };
        this.#folders.set(word, served);
        return served;
    }

    getPictureAddress(id: string): string {
        return `${PICTURES}${encodeURIComponent(id)}?${randomText(6, 'hex')}`;
    }

    async #answerCode(rest: string): Promise<HttpAnswer | undefined> {
        const [word = '', ...path] = rest.split('/');
        const served = this.#folders.get(word);
        const file = served && (await realPathInside(served.folder, path.join('/')));
        if (!file) return;
        const ending = extname(file).toLowerCase();
        if (DOCUMENTS.includes(ending)) return;
        if (!SCRIPTS.includes(ending)) return fileAnswer(served.folder, path.join('/'));
        return { type: 'text/javascript; charset=utf-8', body: await toPageModule(file, [served.folder, this.#packagesFolder]) };
    }

    async #answerPicture(id: string): Promise<HttpAnswer | undefined> {
        const picture = this.#findPicture(id);
        const file = picture && (await realPathInside(picture.folder, picture.file));
        return file && isSafePicture(typeOfFile(file)) ? fileAnswer(picture.folder, picture.file) : undefined;
    }
}
