/* Loading this module lets the page draw the widgets. A new one is a file and a line here. */
import '../../pages/browser/register-views.ts';
import './containers/container.tsx';
import './containers/repeated-widgets.tsx';
import './containers/select.tsx';
import './containers/user-widget.tsx';
import './dashboard/text.tsx';
import './dashboard/inputs.tsx';
import './dashboard/displays.tsx';
import './dashboard/markdown.tsx';
import './chart/qel-chart.tsx';
import './figures/plotly.tsx';
import './figures/line-chart.tsx';
import './figures/gauge.tsx';
import './table/tabulator.tsx';
import './terminal/terminal.tsx';
import './terminal/instrument-terminal.tsx';
import './dashboard/widgets.css';
