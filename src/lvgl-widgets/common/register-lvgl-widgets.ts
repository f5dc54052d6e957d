/* Loading this module makes the parts of LVGL projects known to project documents, widgets in the order in which the palette offers them. */
import './styles/lvgl-style.ts';
import './styles/migrate-version.ts';
import './groups/lvgl-groups.ts';
import './widgets/label.ts';
import './widgets/containers.ts';
import './widgets/ranges.ts';
import './widgets/images.ts';
import './widgets/text-inputs.ts';
import './widgets/selections.ts';
import './widgets/gauges.ts';
import './widgets/meter.ts';
import './widgets/matrix.ts';
import './widgets/spans.ts';
import './widgets/tab-view.ts';
import './widgets/others.ts';
import './widgets/user-widget.ts';
import './actions/lvgl-action-component.ts';
