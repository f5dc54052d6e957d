import { fromBase64, toBase64 } from '../../../../base/common/base64.ts';
import { describeWriteError } from '../../../../base/common/file-errors.ts';
import { reportError, settle } from '../../../../project/common/dialogs/project-dialogs.ts';
import { partsOf } from '../../../../project/common/project/project-parts.ts';
import { projectFiles } from '../../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { SideFile } from '../../../../project/common/store/side-file.ts';
import type { FontExtractParams } from '../extraction/font-extract.ts';
import type { Font } from '../font.ts';
import type { MadeDefinition } from './definition.ts';
import { type FontFileDigests, isMadeOf } from './font-file-digests.ts';

interface CachedFont {
    extractFontParams: FontExtractParams;
    /** Of the files that it was made of. Older entries don't have them. */
    fileDigests?: FontFileDigests;
    /** Both in Base64. */
    binFile: string;
    sourceFile: string;
}

declare module '../../../../project/common/store/project-store.ts' {
    interface ProjectStore {
        /** Absent where nothing is kept beside projects. */
        fontsCacheStore?: FontsCacheStore;
    }
}

/** Keeps what the fonts of a project were converted to in a file beside it, if the project wants that: opening it then converts nothing. */
export class FontsCacheStore {
    private readonly file: SideFile<CachedFont[]>;
    private loading: Promise<CachedFont[]> | undefined;

    constructor(private readonly store: ProjectStore) {
        this.file = new SideFile({ getPath: () => this.getFontsCacheFilePath(), getContent: () => this.getContent(), failure: 'Failed to create fonts cache file: ' });
    }

    getFontsCacheFilePath(): string | undefined {
        return this.store.filePath && `${this.store.filePath}-fonts-cache`;
    }

    private get isOn(): boolean {
        const { settings, projectTypeTraits } = this.store.project!;
        return projectTypeTraits.isLVGL && settings.general.cacheFonts;
    }

    /** What a font with this very recipe was converted to, unless its files have changed since. The cache is read when the first font asks. */
    async getCachedFontDefinition(params: FontExtractParams, fileDigests: FontFileDigests): Promise<Omit<MadeDefinition, 'params'> | undefined> {
        if (!this.isOn) return undefined;
        const fonts = await (this.loading ??= this.file.load().then(content => (Array.isArray(content) ? content : [])));
        const wanted = JSON.stringify(params);
        const found = fonts.find(font => JSON.stringify(font.extractFontParams) === wanted && isMadeOf(font.fileDigests, fileDigests));
        return found && { binFile: found.binFile, sourceFile: new TextDecoder().decode(fromBase64(found.sourceFile)), fileDigests: found.fileDigests ?? {} };
    }

    /** Writes the fonts as they stand now. Without the setting nothing stays. Never rejects. */
    async save(): Promise<void> {
        const path = this.getFontsCacheFilePath();
        if (!path || !this.store.project?.projectTypeTraits.isLVGL) return;
        if (this.isOn) return this.file.save();
        try {
            if (await projectFiles().exists(path)) await projectFiles().remove?.(path);
            settle(path);
        } catch (error) {
            reportError(`Failed to delete fonts cache file: ${describeWriteError(error)}`, path);
        }
    }

    private getContent(): CachedFont[] {
        const fonts = (partsOf(this.store.project!).fonts ?? []) as Font[];
        return fonts.flatMap(({ _lvglFontDefinition: made }) =>
            made ? [{ extractFontParams: made.params, fileDigests: made.fileDigests, binFile: made.binFile, sourceFile: toBase64(new TextEncoder().encode(made.sourceFile)) }] : []
        );
    }
}
