/*
 * Registers the property editor that exports a bitmap to a file; it appears only when exactly one
 * object is selected.
 */
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import { ExportButton } from '../grid/editors/export-button.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';

registerNamedPropertyEditor('export-bitmap', ({ objects }) => {
    if (objects.length !== 1) return null;
    const bitmap = objects[0] as Bitmap;
    const getDefaultPath = () => {
        // The file ending comes from the data URL: "data:image/png;base64,..." in a bitmap called
        // logo suggests "logo.png".
        const [, kind] = /^data:image\/([^;,]+)/.exec(bitmap.image!) ?? [];
        return `${bitmap.name}.${kind}`;
    };
    return <ExportButton content="Bitmap" getDefaultPath={getDefaultPath} read={() => bitmap.readImage()} />;
});
