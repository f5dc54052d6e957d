import type { Bitmap } from '../../../pages/common/bitmaps/bitmap.ts';
import { chooseFileToSave } from '../../../project/common/dialogs/project-dialogs.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { info } from '../../../ui/browser/toast/toast.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';

registerNamedPropertyEditor('export-bitmap', ({ objects }) =>
    objects.length === 1 ? (
        <Button size="small" onClick={() => void tellFailure(() => exportBitmapFile(objects[0] as Bitmap))}>
            Export Bitmap File
        </Button>
    ) : null
);

async function exportBitmapFile(bitmap: Bitmap): Promise<void> {
    const [, kind] = /^data:image\/([^;,]+)/.exec(bitmap.image!) ?? [];
    const chosen = await chooseFileToSave({ defaultPath: `${bitmap.name}.${kind}`, filters: [{ name: 'All Files', extensions: ['*'] }] });
    if (!chosen) return;
    await projectFiles().write(chosen, await bitmap.readImage());
    info('Bitmap file exported.');
}
