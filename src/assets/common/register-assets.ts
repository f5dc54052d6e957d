/* Loading this module makes colours, bitmaps, fonts, texts and SCPI commands known to project documents. */
import './colors/theme.ts';
import './bitmaps/bitmap.ts';
import './fonts/font.ts';
import './scpi/scpi.ts';
import './texts/texts.ts';
