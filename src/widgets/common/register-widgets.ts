/* Loading this module makes the widgets known to project documents. A new one is a file and a line here. */
import './dashboard/text.ts';
