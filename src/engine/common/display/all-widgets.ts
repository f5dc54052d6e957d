/* Loading this module lets displays show the widgets of devices. A new one is a file in `widgets/` and a line below. */
import './widgets/buttons.ts';
import './widgets/containers.ts';
import './widgets/curves.ts';
import './widgets/drop-down-list.ts';
import './widgets/graphs.ts';
import './widgets/input.ts';
import './widgets/line-chart.ts';
import './widgets/pages-inside.ts';
import './widgets/repeated.ts';
import './widgets/roller.ts';
import './widgets/sliders.ts';
import './widgets/texts.ts';
