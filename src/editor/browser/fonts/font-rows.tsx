import { fromBase64 } from '../../../base/common/base64.ts';
import { askForBitsPerPixel } from '../../../assets/common/fonts/change-depth.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { AdditionalFontSource } from '../../../assets/common/fonts/font-source.ts';
import type { Glyph } from '../../../assets/common/fonts/glyph.ts';
import { onEditGlyphs } from '../../../assets/common/fonts/lvgl/new-lvgl-font.ts';
import { getWholeFilePath } from '../../../project/common/project/project-helpers.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { ExportButton } from '../grid/editors/export-button.tsx';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { findEditorSession } from '../session/editor-session.ts';
import { replaceGlyph } from './select-characters.tsx';

/** What can be done with a whole font. */
registerNamedPropertyEditor('font-commands', ({ objects, readOnly }) => {
    if (objects.length !== 1) return null;
    const font = objects[0] as Font;
    return (
        <span className="font-commands">
            {isLVGLProject(font) && !font.lvglUseFreeType && (
                <>
                    <Button size="small" onClick={() => findEditorSession(getProjectStore(font))?.navigationStore.showObjects([font], { params: { forceOpenEditor: true } })}>
                        View Glyphs
                    </Button>
                    <EditCharacters object={font} readOnly={readOnly} />
                </>
            )}
            {!font.lvglUseFreeType && (
                <Button size="small" disabled={readOnly} onClick={() => void tellFailure(() => askForBitsPerPixel(font))}>
                    Change bits per pixel
                </Button>
            )}
            {font.embeddedFontFile && <ExportButton content="Font" getDefaultPath={() => getFontFilePath(font)} read={() => fromBase64(font.embeddedFontFile!)} />}
        </span>
    );
});

function EditCharacters({ object, readOnly }: { object: Font | AdditionalFontSource; readOnly?: boolean | undefined }) {
    return (
        <Button size="small" disabled={readOnly} onClick={() => void tellFailure(() => onEditGlyphs(object))}>
            Add or Remove Characters
        </Button>
    );
}

registerNamedPropertyEditor('edit-characters', ({ objects, readOnly }) =>
    objects.length === 1 ? <EditCharacters object={objects[0] as AdditionalFontSource} readOnly={readOnly} /> : null
);

registerNamedPropertyEditor('select-character', ({ objects, readOnly }) =>
    objects.length === 1 ? (
        <Button size="small" disabled={readOnly} onClick={() => void replaceGlyph(objects[0] as Glyph)}>
            Select Character
        </Button>
    ) : null
);

function getFontFilePath(font: Font): string | undefined {
    const path = font.source?.filePath;
    return path && getWholeFilePath(font, path);
}
