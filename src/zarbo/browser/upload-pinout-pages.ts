/*
 * Downloads the pinout pictures, turns them into JPEG and stores them in one folder of the
 * instrument. The downloads come first and are kept in memory; the connection is taken only when
 * all are there. So a failed download changes nothing on the instrument, and others can use it
 * meanwhile.
 */
import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { downloads, fetchFileUrl } from './downloads.ts';
import { listFolder, order, upload, useConnection, workInSteps } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

const FOLDER = 'Docs';

/** Puts pictures of the modules' connectors on the instrument, which can show them. */
export async function uploadPinoutPages({ instrument, setBusy }: ZarboInstrument): Promise<void> {
    // Without addresses the list is empty. `tellStep` is then never called, so its division by
    // zero pages doesn't occur.
    const pages = (downloads.addresses?.PINOUT_PAGES ?? []).map(({ url, fileName }) => ({ url, fileName: getValidFileNameFromFileName(fileName) }));
    await workInSteps({ instrument, setBusy }, { render: '', hideProgressBar: false, progress: 0 }, async tell => {
        // Downloads fill the first half of the bar and uploads the second. With 3 pages,
        // downloading index 1 shows 1/6, and uploading it shows (3 + 1)/6.
        const tellStep = (render: string, done: number) => tell({ render, progress: done / (2 * pages.length) });
        const pictures: Uint8Array<ArrayBuffer>[] = [];
        for (const [index, { url, fileName }] of pages.entries()) {
            tellStep(`Downloading ${fileName}...`, index);
            pictures.push(await pngToJpg(url));
        }
        await useConnection(instrument, { isRecorded: false }, async connection => {
            // The name has to match in its exact spelling. `order` waits until the folder is made,
            // as the uploads need it.
            if (!(await listFolder(connection, '/')).includes(FOLDER)) await order(connection, `MMEM:MDIR "/${FOLDER}"`);
            for (const [index, { fileName }] of pages.entries()) {
                tellStep(`Uploading ${fileName} ...`, pages.length + index);
                // `pictures` was filled in the order of `pages`, so one index serves both.
                await upload(connection, instrument, {
                    sourceData: pictures[index],
                    sourceFileType: 'application/octet-stream',
                    destinationFileName: fileName,
                    destinationFolderPath: `/${FOLDER}`
                });
            }
        });
        return { render: 'Done.', type: 'success', autoClose: 1000 };
    });
}

/** The instrument shows no PNG images. */
export async function pngToJpg(address: string): Promise<Uint8Array<ArrayBuffer>> {
    // Stays outside the `try`, so a failed download keeps its own message.
    const { fileData } = await fetchFileUrl(address);
    try {
        const picture = await createImageBitmap(new Blob([fileData]));
        const canvas = new OffscreenCanvas(picture.width, picture.height);
        canvas.getContext('2d')!.drawImage(picture, 0, 0);
        // Frees the decoded pixels at once instead of leaving them to the garbage collector.
        picture.close();
        return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 })).arrayBuffer());
    } catch (error) {
        console.error(error);
        throw new Error(`Failed to load pinout image from "${address}"!`);
    }
}
