/* Loading this module lets the page draw the widgets. A new one is a file and a line here. */
import '../../pages/browser/register-views.ts';
import './dashboard/text.tsx';
import './dashboard/inputs.tsx';
import './dashboard/displays.tsx';
import './dashboard/widgets.css';
