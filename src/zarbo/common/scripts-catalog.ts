import * as v from 'valibot';

const catalogScript = v.object({
    /** That of its ".py" file, without the ending. */
    name: v.string(),
    description: v.fallback(v.string(), ''),
    /** The oldest first. */
    versions: v.array(v.object({ version: v.string(), /** Their addresses. */ files: v.array(v.string()) }))
});

export type CatalogScript = v.InferOutput<typeof catalogScript>;
export type ScriptVersion = CatalogScript['versions'][number];

/** What is no script is left out, and so are its versions without files. */
export function readScriptsCatalog(list: unknown, address: string): CatalogScript[] {
    const entries: unknown[] = Array.isArray(list) ? list : [];
    return entries.flatMap(entry => {
        const { success, output } = v.safeParse(catalogScript, entry);
        if (!success) return [];
        const versions = output.versions.map(({ version, files }) => ({ version, files: files.filter(file => URL.canParse(file, address)).map(file => new URL(file, address).href) }));
        return [{ ...output, versions: versions.filter(({ files }) => files.length > 0) }];
    });
}
