/*
 * Binds the calls for widgets that show or take a value, namely bars, sliders, arcs, spinners,
 * switches and LEDs, to their classes. Bars and sliders get the same set of calls from one loop,
 * and the few that only one of them has are added after it. Handlers pass the read arguments
 * straight to the widget, which holds the value, range and angles; no range is checked here. Only
 * the creation of a spinner depends on the version.
 */
import { Arc } from '../../widgets/arc.ts';
import { Bar } from '../../widgets/bar.ts';
import { Led } from '../../widgets/led.ts';
import { Slider } from '../../widgets/slider.ts';
import { Spinner } from '../../widgets/spinner.ts';
import { Switch } from '../../widgets/switch.ts';
import { a, color, define, integer, parent, yes } from '../calls.ts';

// The as const keeps each entry a pair of a literal name and a class. Without it both would have
// the type of a mixed array element, and new kind would not compile.
for (const [name, kind] of [
    ['bar', Bar],
    ['slider', Slider]
] as const) {
    const bar = a(kind);
    define(`lv_${name}_create`, [parent], (above, host) => new kind(host.engine, above));
    define(`lv_${name}_set_value`, [bar, integer, yes], (target, value, isAnimated) => target.setValue(value, isAnimated));
    define(`lv_${name}_set_start_value`, [bar, integer, yes], (target, value, isAnimated) => target.setStartValue(value, isAnimated));
    define(`lv_${name}_set_range`, [bar, integer, integer], (target, min, max) => target.setRange(min, max));
    define(`lv_${name}_set_mode`, [bar, integer], (target, mode) => target.setMode(mode));
    // The orientation is assigned as a property, so the redraw is requested explicitly, unlike the
    // mode, which goes through a method.
    define(`lv_${name}_set_orientation`, [bar, integer], (target, orientation) => {
        target.orientation = orientation;
        target.invalidate();
    });
    define(`lv_${name}_get_value`, [bar], target => target.value);
    define(`lv_${name}_get_min_value`, [bar], target => target.min);
    define(`lv_${name}_get_max_value`, [bar], target => target.max);
    define(`lv_${name}_get_mode`, [bar], target => target.mode);
}
define('lv_bar_get_start_value', [a(Bar)], target => target.startValue);
// What the slider calls its left value is the same startValue that lv_slider_set_start_value sets
// and that a bar reports as its start value.
define('lv_slider_get_left_value', [a(Slider)], target => target.startValue);
define('lv_slider_is_dragged', [a(Slider)], target => target.isDragged);

const arc = a(Arc);
define('lv_arc_create', [parent], (above, host) => new Arc(host.engine, above));
define('lv_arc_set_value', [arc, integer], (target, value) => target.setValue(value));
define('lv_arc_set_range', [arc, integer, integer], (target, min, max) => target.setRange(min, max));
define('lv_arc_set_mode', [arc, integer], (target, mode) => target.setMode(mode));
define('lv_arc_set_rotation', [arc, integer], (target, rotation) => target.setRotation(rotation));
define('lv_arc_set_angles', [arc, integer, integer], (target, start, end) => target.setIndicator({ start, end }));
// Passes only the start, so the call says nothing about the end; lv_arc_set_angles gives both at
// once. The background angles below follow the same pattern.
define('lv_arc_set_start_angle', [arc, integer], (target, start) => target.setIndicator({ start }));
define('lv_arc_set_end_angle', [arc, integer], (target, end) => target.setIndicator({ end }));
define('lv_arc_set_bg_angles', [arc, integer, integer], (target, start, end) => target.setBackground({ start, end }));
define('lv_arc_set_bg_start_angle', [arc, integer], (target, start) => target.setBackground({ start }));
define('lv_arc_set_bg_end_angle', [arc, integer], (target, end) => target.setBackground({ end }));
// The rate belongs to the arc's drag object, not to the arc itself.
define('lv_arc_set_change_rate', [arc, integer], (target, rate) => void (target.drag.rate = rate));
define('lv_arc_get_value', [arc], target => target.value);
define('lv_arc_get_min_value', [arc], target => target.min);
define('lv_arc_get_max_value', [arc], target => target.max);
define('lv_arc_get_mode', [arc], target => target.mode);
define('lv_arc_get_rotation', [arc], target => target.rotation);
define('lv_arc_get_angle_start', [arc], target => target.indicator.start);
define('lv_arc_get_angle_end', [arc], target => target.indicator.end);
define('lv_arc_get_bg_angle_start', [arc], target => target.background.start);
define('lv_arc_get_bg_angle_end', [arc], target => target.background.end);

// Duration and length count only in version 8. In other versions they are read but dropped, and
// the caller gives them later through lv_spinner_set_anim_params.
define('lv_spinner_create', [parent, integer, integer], (above, duration, length, host) =>
    host.engine.traits.isVersion8 ? new Spinner(host.engine, above, duration, length) : new Spinner(host.engine, above));
define('lv_spinner_set_anim_params', [a(Spinner), integer, integer], (target, duration, length) => target.run(duration, length));

define('lv_switch_create', [parent], (above, host) => new Switch(host.engine, above));

const led = a(Led);
define('lv_led_create', [parent], (above, host) => new Led(host.engine, above));
define('lv_led_set_color', [led, color], (target, value) => void (target.color = value));
define('lv_led_set_brightness', [led, integer], (target, value) => void (target.brightness = value));
define('lv_led_get_brightness', [led], target => target.brightness);
define('lv_led_on', [led], target => target.toggle(true));
define('lv_led_off', [led], target => target.toggle(false));
// Without an argument no state is asked for, in contrast to the on and off calls, which pass true
// and false.
define('lv_led_toggle', [led], target => target.toggle());
