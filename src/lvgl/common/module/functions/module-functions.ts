/*
 * Looks up a built-in font by name, giving 0 for none.
 */
import { define, text } from '../calls.ts';

define('lvglGetBuiltinFontPtr', [text], (name, host) => host.fonts.find(name) ?? 0);
