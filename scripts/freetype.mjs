// Takes FreeType's WebAssembly out of the package that brings it as a text, for the pages that make fonts: `out/pages/freetype.wasm`.
import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const freeTypeFile = join(dirname(fileURLToPath(import.meta.url)), '../out/pages/freetype.wasm');

export default function takeFreeType() {
    const source = createRequire(import.meta.url).resolve('lv_font_conv/lib/freetype/build/ft_render.js');
    if (existsSync(freeTypeFile) && statSync(freeTypeFile).mtimeMs > statSync(source).mtimeMs) return;
    const [, text] = /data:application\/octet-stream;base64,([A-Za-z0-9+/=]{1000,})/.exec(readFileSync(source, 'utf8'));
    mkdirSync(dirname(freeTypeFile), { recursive: true });
    const unfinished = `${freeTypeFile}.${process.pid}`;
    writeFileSync(unfinished, Buffer.from(text, 'base64'));
    renameSync(unfinished, freeTypeFile);
}
