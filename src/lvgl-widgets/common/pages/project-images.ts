import { createAtom, type IAtom } from 'mobx';
import { messageOf } from '../../../base/common/error-message.ts';
import type { DecodedImage } from '../../../pages/common/bitmaps/bitmap-pixels.ts';
import type { Bitmap } from '../../../pages/common/bitmaps/bitmap.ts';

export type DecodeImage = (file: Uint8Array) => Promise<DecodedImage>;
let decode: DecodeImage = () => Promise.reject(new Error('Images can not be read here'));

/** Called once by whoever can read image files where the code runs. */
export const provideImageDecoder = (decoder: DecodeImage): void => void (decode = decoder);

interface LoadedImage {
    source: string | undefined;
    image?: DecodedImage;
    loaded: Promise<void>;
    atom: IAtom;
}
const images = new WeakMap<Bitmap, LoadedImage>();

function load(bitmap: Bitmap): LoadedImage {
    const source = bitmap.image;
    const known = images.get(bitmap);
    if (known && known.source === source) return known;
    const next: LoadedImage = { source, loaded: Promise.resolve(), atom: createAtom('image') };
    images.set(bitmap, next);
    if (source)
        next.loaded = bitmap
            .readImage()
            .then(decode)
            .then(image => {
                next.image = image;
                next.atom.reportChanged();
            })
            .catch(error => console.error(`The image of "${bitmap.name}" can not be shown: ${messageOf(error)}`));
    return next;
}

/** The pixels of a bitmap, as soon as they are there: whoever asks while MobX looks on hears of it then. */
export function getImage(bitmap: Bitmap): DecodedImage | undefined {
    const loaded = load(bitmap);
    loaded.atom.reportObserved();
    return loaded.image;
}

/** Completes when the images are there, or can't be. */
export async function preloadAllBitmaps(bitmaps: readonly Bitmap[]): Promise<void> {
    await Promise.all(bitmaps.map(bitmap => load(bitmap).loaded));
}
