/* Loading this module makes colours, bitmaps, fonts, texts, the descriptions of instruments, scripts and the readme known to project documents. */
import './colors/theme.ts';
import './bitmaps/bitmap.ts';
import './fonts/font.ts';
import './instruments/extension-definition.ts';
import './instruments/instrument-commands.ts';
import './instruments/shortcuts.ts';
import './micropython/micropython.ts';
import './readme/readme.ts';
import './scpi/scpi.ts';
import './texts/texts.ts';
