/*
 * Shows bitmaps in two sizes: a full preview with its dimensions, and a small picture beside a
 * name in a list. Both hand the image source to `useImageAddress` and draw an image only when an
 * address comes back. The preview is given its bitmap and sits in a guard, while the thumbnail
 * begins with a name and has to find the bitmap in the project first.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Bitmap } from '../../../../assets/common/bitmaps/bitmap.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findBitmap } from '../../../../project/common/project/assets.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { getLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { GuardShown } from '../../../../ui/browser/guard-shown/guard-shown.tsx';
import { useImageAddress } from './image-address.ts';

/** A bitmap in its panel, or under the field that names it. */
export const BitmapPreview = observer(function BitmapPreview({ bitmap }: { bitmap: QelObject }) {
    // As the React key it gives another bitmap a fresh guard and preview, so the size measured for
    // one isn't shown for the next. Together with the file path it also identifies the guard.
    const key = getLastingKey(bitmap);
    return (
        <GuardShown key={key} id={`${getProjectStore(bitmap).filePath} ${key}`} name={`The bitmap "${(bitmap as Bitmap).name}"`}>
            <Preview bitmap={bitmap} />
        </GuardShown>
    );
});

const Preview = observer(function Preview({ bitmap }: { bitmap: QelObject }) {
    // The natural size of the image, known only once it has loaded. After a failed load it is
    // undefined again and the caption goes blank.
    const [size, setSize] = useState<{ width: number; height: number }>();
    const { imageSrc, backgroundColor } = bitmap as Bitmap;
    const address = useImageAddress(imageSrc ?? '');
    if (!address) return null;
    return (
        <figure className="bitmap-preview">
            <figcaption>{size ? `Dimension: ${size.width} x ${size.height} px` : ' '}</figcaption>
            <img
                src={address}
                alt=""
                style={{ backgroundColor }}
                onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) => setSize({ width, height })}
                onError={() => setSize(undefined)}
            />
        </figure>
    );
});

/** A bitmap in a list of names. */
export const BitmapThumbnail = observer(function BitmapThumbnail({ project, name }: { project: Project; name: string }) {
    const bitmap = findBitmap(project, name);
    // The name may belong to no bitmap. The hook must run at each render all the same, so it gets
    // an empty source, which gives no address; the cast below is therefore reached only with a
    // real bitmap.
    const address = useImageAddress(bitmap instanceof Bitmap ? bitmap.imageSrc : '');
    return (
        <>
            <span className="bitmap-thumbnail">{address && <img src={address} alt="" style={{ backgroundColor: (bitmap as Bitmap).backgroundColor }} />}</span>
            <span className="row-text">{name}</span>
        </>
    );
});
