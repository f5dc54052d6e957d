/* Loading this module makes the parts of LVGL projects known to project documents, widgets in the order in which the palette offers them. */
import './styles/lvgl-style.ts';
import './groups/lvgl-groups.ts';
import './widgets/label.ts';
import './widgets/containers.ts';
import './widgets/ranges.ts';
