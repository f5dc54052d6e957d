/*
 * Edits an image property whose value is either a data URL or the path of a file.
 * `useImageAddress` turns both into something the preview can show. Choosing a file and pasting
 * write a new value, removing writes undefined, and copying only reads. The asynchronous actions
 * depend on files, dialogs or the clipboard, so they run inside `tellFailure`.
 */
import { mimeTypeOf, readImageFile } from '../../../../assets/common/bitmaps/new-bitmap.ts';
import { isImageEmbedded } from '../../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { getWholeFilePath } from '../../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { readAsDataUrl } from '../../../../platform/browser/files/read-as-data-url.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { info } from '../../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../../ui/common/file-dialog.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { useImageAddress } from './image-address.ts';
import { choosePaths } from './choose-file.ts';
import { fieldOf } from './field-props.ts';

const FILTERS = [
    { name: 'Image files', extensions: ['png', 'jpg', 'jpeg'] },
    ALL_FILES
];

/** The clipboard takes images of few kinds: the others go there as PNG. */
async function toClipboardImage(image: Blob): Promise<Blob> {
    // A type that the clipboard supports is passed on without being encoded again.
    if (ClipboardItem.supports(image.type)) return image;
    // The image is decoded, drawn on a canvas of its own size and encoded anew, as a Blob can't
    // simply be relabelled with another type.
    const picture = await createImageBitmap(image);
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    canvas.getContext('2d')!.drawImage(picture, 0, 0);
    return canvas.convertToBlob({ type: 'image/png' });
}

/** An image in the project itself, or the path of its file. */
const ImageEditor = (props: PropertyEditorProps) => {
    const { objects, propertyInfo, readOnly, onChange } = props;
    const value = typeof props.value === 'string' ? props.value : '';
    // This prefix alone tells the two forms apart: a value without it is taken as a path.
    const isEmbedded = value.startsWith('data:image');
    const store = getProjectStore(objects[0]!);
    // A path is made whole before it is read. Embedded data and an empty value go in as they are,
    // since the hook has to be called at each render.
    const address = useImageAddress(isEmbedded || !value ? value : getWholeFilePath(objects[0]!, value));

    const select = async () => {
        const [path] = await choosePaths(store, 'file', { filters: FILTERS });
        if (path === undefined) return;
        // The file is read before anything is written, so if reading fails the property keeps its
        // old value.
        const content = await readImageFile(path);
        // The property decides which form is stored. The bytes carry no type of their own, so it
        // is derived from the path; the data URL needs it to begin with 'data:image' and be
        // recognised as embedded. Otherwise only the path relative to the project is written.
        if (isImageEmbedded(objects[0]!, propertyInfo)) onChange(await readAsDataUrl(new Blob([content as BlobPart], { type: mimeTypeOf(path) })));
        else onChange(store.getFilePathRelativeToProjectPath(path));
    };
    const paste = async () => {
        // An item can offer the same content in several types: one with 'text/html' and
        // 'image/png' is taken as PNG. The first image found ends the search, so the message below
        // comes only if no item had one.
        for (const item of await navigator.clipboard.read()) {
            const type = item.types.find(type => type.startsWith('image/'));
            if (type) return onChange(await readAsDataUrl(await item.getType(type)));
        }
        info('The clipboard holds no image.');
    };
    const copy = async () => {
        // Fetching a data URL decodes it into a Blob with its type. The button is there only for
        // embedded images, so `value` is no path here.
        const image = await toClipboardImage(await (await fetch(value)).blob());
        // The key must name the type of the Blob, which may have become PNG, so it is read after
        // the conversion.
        await navigator.clipboard.write([new ClipboardItem({ [image.type]: image })]);
        info('Image copied to clipboard');
    };
    // Copying is offered for read-only properties too because it changes nothing; the buttons that
    // write are left out.
    return (
        <>
            <span className="input-group input-group-wide">
                <InputField {...fieldOf(props)} value={isEmbedded ? '<embedded image>' : value} readOnly />
                {isEmbedded && <IconAction icon="material:content_copy" iconSize={14} title="Copy image to clipboard" onClick={() => void tellFailure(copy)} />}
                {!readOnly && (
                    <>
                        <IconAction icon="material:content_paste" iconSize={14} title="Paste image from clipboard" onClick={() => void tellFailure(paste)} />
                        <Button title="Select image file" onClick={() => void tellFailure(select)}>
                            …
                        </Button>
                        {value && <IconAction icon="material:close" iconSize={14} title="Remove image" onClick={() => onChange(undefined)} />}
                    </>
                )}
            </span>
            {address && !propertyInfo.disableBitmapPreview && <img className="edited-image" src={address} alt="" />}
        </>
    );
};
registerPropertyEditor(PropertyType.Image, ImageEditor);
