import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { messageOf } from '../../base/common/error-message.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import { downloads, fetchFileUrl } from './downloads.ts';
import { listFolder, order, upload, useConnection, work } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

const FOLDER = 'Docs';

/** Puts pictures of the modules' connectors on the instrument, which can show them. */
export async function uploadPinoutPages({ instrument, setBusy }: ZarboInstrument): Promise<void> {
    const pages = (downloads.addresses?.PINOUT_PAGES ?? []).map(({ url, fileName }) => ({ url, fileName: getValidFileNameFromFileName(fileName) }));
    await work({ instrument, setBusy }, 'Uploading pinout pages', async () => {
        const id = toast.info('', { autoClose: false, hideProgressBar: false, progress: 0 });
        const tell = (render: string, done: number) => toast.update(id, { render, progress: done / (2 * pages.length) });
        try {
            const pictures: Uint8Array<ArrayBuffer>[] = [];
            for (const [index, { url, fileName }] of pages.entries()) {
                tell(`Downloading ${fileName}...`, index);
                pictures.push(await pngToJpg(url));
            }
            await useConnection(instrument, { isRecorded: false }, async connection => {
                if (!(await listFolder(connection, '/')).includes(FOLDER)) await order(connection, `MMEM:MDIR "/${FOLDER}"`);
                for (const [index, { fileName }] of pages.entries()) {
                    tell(`Uploading ${fileName} ...`, pages.length + index);
                    await upload(connection, instrument, {
                        sourceData: pictures[index],
                        sourceFileType: 'application/octet-stream',
                        destinationFileName: fileName,
                        destinationFolderPath: `/${FOLDER}`
                    });
                }
            });
            toast.update(id, { render: 'Done.', type: 'success', autoClose: 1000, hideProgressBar: true });
        } catch (error) {
            console.error(error);
            toast.update(id, { render: messageOf(error), type: 'error', autoClose: 10_000, hideProgressBar: true });
        }
    });
}

/** The instrument shows no PNG images. */
export async function pngToJpg(address: string): Promise<Uint8Array<ArrayBuffer>> {
    const { fileData } = await fetchFileUrl(address);
    try {
        const picture = await createImageBitmap(new Blob([fileData]));
        const canvas = new OffscreenCanvas(picture.width, picture.height);
        canvas.getContext('2d')!.drawImage(picture, 0, 0);
        picture.close();
        return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 1 })).arrayBuffer());
    } catch (error) {
        console.error(error);
        throw new Error(`Failed to load pinout image from "${address}"!`);
    }
}
