import { observable, runInAction } from 'mobx';
import type { DecodedImage } from './bitmap-pixels.ts';
import { decodeImage } from './decode-image.ts';

/** The image of a bitmap, read and decoded once. Whoever draws it is told when it has come. */
export class LoadedImage {
    readonly whenLoaded: Promise<DecodedImage>;
    private readonly state = observable.box<DecodedImage | null | undefined>(undefined, { deep: false });

    constructor(
        /** What the bitmap had as its image then. */
        readonly image: string | undefined,
        read: () => Promise<Uint8Array>
    ) {
        this.whenLoaded = read().then(decodeImage);
        const keep = (image: DecodedImage | null) => runInAction(() => this.state.set(image));
        this.whenLoaded.then(keep, () => keep(null));
    }

    /** Nothing while it is being read, null when that has failed. */
    get pixels(): DecodedImage | null | undefined {
        return this.state.get();
    }
}
