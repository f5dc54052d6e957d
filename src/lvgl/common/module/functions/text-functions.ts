import { Label } from '../../widgets/label.ts';
import { a, define, integer, parent, text, yes } from '../calls.ts';

const label = a(Label);
define('lv_label_create', [parent], (above, host) => new Label(host.engine, above));
define('lv_label_set_text', [label, text], (target, value) => void (target.text = value));
define('lv_label_set_text_static', [label, text], (target, value) => void (target.text = value));
define('lv_label_get_text', [label], target => target.text);
define('lv_label_set_long_mode', [label, integer], (target, mode) => target.setLongMode(mode));
define('lv_label_get_long_mode', [label], target => target.longMode);
define('lv_label_set_recolor', [label, yes], (target, isRecolored) => target.setRecolor(isRecolored));
define('lv_label_set_text_selection_start', [label, integer], (target, from) => target.select({ from }));
define('lv_label_set_text_selection_end', [label, integer], (target, to) => target.select({ to }));
