/*
 * Holds what the font editor and the navigation need to know about the selection in one font. The
 * chosen character isn't stored here but in the navigation of the editor session, so it's looked
 * up and checked at each access. Copying and pasting work on that character.
 */
import type { Font } from '../../../assets/common/fonts/font.ts';
import { Glyph } from '../../../assets/common/fonts/glyph.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findEditorSession } from '../session/editor-session.ts';
import type { EditorState } from '../session/editors/editor-registry.ts';
import type { SelectionPanel } from '../session/navigation/navigation-store.ts';
import { copyGlyph, pasteGlyph } from './glyph-images.ts';

/** Which character of a font is chosen: the one that the navigation remembers, if it belongs to this font. */
export class FontEditorState implements EditorState, SelectionPanel {
    /**
     * One object serves both as the editor's state and as its selection panel.
     */
    readonly editorState = this;

    constructor(readonly font: Font) {}

    get glyph(): Glyph | undefined {
        const glyph = this.remembered?.get();
        // What is remembered may be a deleted character or one of another font; both count as no
        // choice.
        return glyph instanceof Glyph && isObjectExists(glyph) && glyph.font === this.font ? glyph : undefined;
    }

    get selectedObjects(): readonly QelObject[] {
        // Never empty: without a character, the font itself is selected.
        return [this.glyph ?? this.font];
    }

    select(glyph: Glyph | undefined): void {
        this.remembered?.set(glyph);
    }

    canCopy(): boolean {
        return this.glyph !== undefined;
    }

    copySelection(): void {
        // Needs a chosen character, so canCopy has to be asked first.
        void tellFailure(() => copyGlyph(this.glyph!));
    }

    canPaste(): boolean {
        return this.glyph !== undefined && !isLVGLProject(this.font);
    }

    pasteSelection(): void {
        void tellFailure(() => pasteGlyph(this.glyph!));
    }

    selectObjectsAndEnsureVisible([object]: readonly QelNode[]): void {
        // Takes the first object alone and ignores anything that isn't a character.
        if (object instanceof Glyph) this.select(object);
    }

    private get remembered() {
        // Without a session for the project this is undefined: nothing is chosen then, and select
        // does nothing.
        return findEditorSession(getProjectStore(this.font))?.navigationStore.selectedObjects.selectedGlyphObject;
    }
}
