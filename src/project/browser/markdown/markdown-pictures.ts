import { projectFiles } from '../../common/store/project-files.ts';
import { PICTURE_SOURCE } from '../../../ui/browser/html/picture-source.ts';

/*
 * Pictures beside the project or in the web have no address in the page: they are read like other files, and shown from memory.
 */

/** Whose pictures these are. */
export interface PictureOwner {
    /** The project for which addresses of the web are asked. */
    openedPath: string;
    /** From the source of a picture that is no such address to the path of its file. */
    findPicture(source: string): string;
}

/** Answers how to forget them. One that can't be read leaves its description, and says why under the pointer. */
export function showPictures(element: Element, owner: PictureOwner): () => void {
    const addresses: string[] = [];
    let isWanted = true;
    const show = async (picture: HTMLImageElement) => {
        const source = picture.getAttribute(PICTURE_SOURCE)!;
        try {
            const bytes = await readPicture(source, owner);
            if (!isWanted) return;
            const type = /\.svg$/i.test(source.replace(/[?#].*/, '')) ? 'image/svg+xml' : '';
            addresses.push((picture.src = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>], { type }))));
        } catch (error) {
            picture.title = `${source}: ${(error as Error).message}`;
        }
    };
    for (const picture of element.querySelectorAll<HTMLImageElement>(`img[${PICTURE_SOURCE}]`)) void show(picture);
    return () => {
        isWanted = false;
        addresses.forEach(URL.revokeObjectURL);
    };
}

function readPicture(source: string, { openedPath, findPicture }: PictureOwner): Promise<Uint8Array> {
    if (/^https?:\/\//i.test(source)) return projectFiles().fetch(source, openedPath);
    return projectFiles().read(findPicture(decodeURIComponent(source)));
}
