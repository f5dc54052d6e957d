import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { BuiltInFonts } from '../../common/text/built-in-fonts.ts';

/** The fonts that the build has made. */
export const readBuiltInFonts = (root = process.cwd()) => new BuiltInFonts(readFileSync(join(root, 'out/pages/lvgl-fonts.bin')));
