/*
 * Supplies font extraction with its engines through callbacks: FreeType's bytes are fetched and
 * the opentype.js engine is imported only when their callback is called.
 */
import { registerFontEngine } from '../../common/fonts/extraction/font-extract.ts';
import { provideFreeType } from '../../common/fonts/extraction/freetype-extract.ts';

provideFreeType(async () => {
    const answer = await fetch(new URL('freetype.wasm', import.meta.url));
    // An HTTP error doesn't make fetch reject.
    if (!answer.ok) throw new Error(`FreeType could not be loaded: ${answer.status}.`);
    return new Uint8Array(await answer.arrayBuffer());
});
registerFontEngine('opentype', async () => (await import('./opentype-extract.ts')).OpenTypeExtract);
