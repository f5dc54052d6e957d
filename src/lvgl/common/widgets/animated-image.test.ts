/*
 * Plays three pictures once in each version and checks which one remains. The font file has to be
 * built before.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { Engine } from '../engine/engine.ts';
import { BuiltInFonts } from '../text/built-in-fonts.ts';
import { AnimatedImage } from './animated-image.ts';

const fonts = new BuiltInFonts(readFileSync('out/pages/lvgl-fonts.bin'));

test.each([['8.4.0', 'a'], ['9.2.2', 'c']] as const)('in LVGL %s pictures that have ended show "%s"', (version, last) => {
    const engine = new Engine({ version, width: 100, height: 100, fonts });
    const image = new AnimatedImage(engine, engine.screen);
    image.setSources(['a', 'b', 'c']);
    image.repeatCount = 1;
    image.start();
    engine.advance(450);
    expect(image.src).toBe('c');
    // At 900 the 500 of the only round are over: index 3 wraps to "a" in version 8 and stops at
    // "c" in 9.
    engine.advance(450);
    expect(image.src).toBe(last);
});
