import { projectFiles } from '../../../../project/common/store/project-files.ts';
import type { FontExtractParams } from '../extraction/font-extract.ts';

/** By path. */
export type FontFileDigests = Readonly<Record<string, string>>;

/** The digests of the font files that a recipe names, as they are now. Those that aren't there have none; embedded ones stand in the recipe itself. */
export async function findFontFileDigests(params: FontExtractParams): Promise<FontFileDigests> {
    const paths = [params, ...(params.additionalSources ?? [])].filter(({ embeddedFontFile }) => !embeddedFontFile).map(({ absoluteFilePath }) => absoluteFilePath);
    const versions = await Promise.all(paths.map(async path => [path, (await projectFiles().findVersion?.(path, true).catch(() => undefined))?.digest] as const));
    return Object.fromEntries(versions.filter((version): version is [string, string] => version[1] !== undefined));
}

/** Whether a font that was made of some files would still become the same. For files that have gone, what was made of them stays. */
export const isMadeOf = (digests: FontFileDigests = {}, now: FontFileDigests): boolean => Object.entries(now).every(([path, digest]) => digests[path] === digest);
