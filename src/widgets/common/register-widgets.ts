/* Loading this module makes the widgets known to project documents, in the order in which the palette offers them. */
import './dashboard/text.ts';
import './dashboard/rectangle.ts';
import './dashboard/text-input.ts';
import './dashboard/number-input.ts';
import './dashboard/check-widgets.ts';
import './dashboard/drop-down-list.ts';
import './dashboard/progress.ts';
import './dashboard/qr-code.ts';
import './dashboard/button.ts';
import './dashboard/bitmap.ts';
import './dashboard/slider.ts';
