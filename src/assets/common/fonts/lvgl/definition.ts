import { observable, runInAction } from 'mobx';
import { allowChanges } from '../../../../project/common/model/guarded-changes.ts';
import { insertElements } from '../../../../project/common/model/object-list.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { linkToList } from '../../../../project/common/undo/update-command.ts';
import { extractFont, type FontExtractParams } from '../extraction/font-extract.ts';
import type { Font } from '../font.ts';
import { makeGlyphs } from '../glyph.ts';
import { findFontFileDigests, type FontFileDigests, isMadeOf } from './font-file-digests.ts';

/** A font as LVGL reads it. */
export interface LvglFontDefinition {
    /** In Base64. */
    binFile: string;
    /** In C. */
    sourceFile: string;
}

/** With what it was made of. */
export interface MadeDefinition extends LvglFontDefinition {
    params: FontExtractParams;
    fileDigests: FontFileDigests;
}

/** What a font is made of: another one each time when its recipe has changed, or a file that it names. */
interface Source {
    params: FontExtractParams | undefined;
    /** Of its files when it was last tried. */
    fileDigests?: FontFileDigests;
    /** What is made of it, once somebody has asked. */
    definition?: Promise<LvglFontDefinition | undefined>;
    /** Why nothing could be made of it. */
    failure?: unknown;
}

/**
 * Keeps what a font's recipe makes. It is made when somebody first asks for it, and again when the recipe has changed; until then the
 * one before stays.
 */
export class LvglDefinition {
    private readonly current = observable.box<MadeDefinition | undefined>(undefined, { deep: false });
    private lastSource: Source = { params: undefined, definition: Promise.resolve(undefined) };
    private shownSource: Source | undefined;

    constructor(private readonly font: Font) {}

    /** The last one that was made, and nothing is begun for it. Observable. */
    get made(): MadeDefinition | undefined {
        return this.current.get();
    }

    /** The same. When the recipe has changed since, another one will follow. */
    get(): LvglFontDefinition | undefined {
        void this.build();
        return this.made;
    }

    /** Why there is none of the recipe as it stands now. */
    get failure(): unknown {
        return this.source.failure;
    }

    /** The one of the recipe and its font files as they are now; nothing while it can't be made. */
    async buildCurrent(): Promise<LvglFontDefinition | undefined> {
        const definition = await this.build();
        const { source } = this;
        if (!source.params || isMadeOf(source.fileDigests, await findFontFileDigests(source.params))) return definition;
        // Whoever else asked meanwhile has begun it.
        if (source === this.lastSource) this.lastSource = { params: source.params };
        return this.build();
    }

    private get source(): Source {
        const { _lvglExtractFontParams: params } = this.font;
        if (params !== this.lastSource.params) this.lastSource = { params };
        return this.lastSource;
    }

    /** The one of the recipe as it stands now. */
    private build(): Promise<LvglFontDefinition | undefined> {
        const { source } = this;
        return (source.definition ??= this.convert(source));
    }

    private async convert(source: Source): Promise<LvglFontDefinition | undefined> {
        const definition = source.params && (await this.findOrMake(source, source.params));
        // Meanwhile the recipe may have changed again.
        if (source !== this.source) return this.build();
        runInAction(() => this.current.set(definition));
        return definition;
    }

    private async findOrMake(source: Source, params: FontExtractParams): Promise<MadeDefinition | undefined> {
        const fileDigests = (source.fileDigests = await findFontFileDigests(params));
        const known = await getProjectStore(this.font).fontsCacheStore?.getCachedFontDefinition(params, fileDigests);
        if (known) return { params, ...known };
        const { lvglBinFile: binFile, lvglSourceFile: sourceFile } = (await extractFont(params).catch(error => void (source.failure = error))) ?? {};
        return binFile && sourceFile ? { params, fileDigests, binFile, sourceFile } : undefined;
    }

    /** Makes the characters that the font editor shows. They belong to no undo step and to no file. */
    async reloadGlyphs(): Promise<void> {
        const { font, source } = this;
        if (!source.params || source === this.shownSource) return;
        this.shownSource = source;
        const made = await extractFont({ ...source.params, createGlyphs: true }).catch(() => undefined);
        if (!made || source !== this.shownSource) return;
        const glyphs = await makeGlyphs(getProjectStore(font), made.glyphs);
        if (source !== this.shownSource) return;
        runInAction(() =>
            allowChanges(() => {
                linkToList(glyphs, font.glyphs);
                font.glyphs.splice(0);
                insertElements(font.glyphs, 0, glyphs);
            })
        );
    }
}
