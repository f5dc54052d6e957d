import { Part } from '../../constants/codes.ts';
import { ImageSource } from '../../draw/image.ts';
import { Chart, ChartCursor, ChartSeries } from '../../widgets/chart.ts';
import { MOST_TICKS } from '../../widgets/chart-ticks.ts';
import { Image } from '../../widgets/image.ts';
import { Line } from '../../widgets/line.ts';
import { Meter, MeterIndicator, MeterScale } from '../../widgets/meter.ts';
import { Scale, ScaleSection } from '../../widgets/scale.ts';
import { a, color, define, image, integer, length, part, parent, style, textList, yes } from '../calls.ts';

const chart = a(Chart);
const series = a(ChartSeries);
const cursor = a(ChartCursor);
define('lv_chart_create', [parent], (above, host) => new Chart(host.engine, above));
define('lv_chart_set_type', [chart, integer], (target, type, host) => {
    target.type = host.engine.traits.chartTypes[type] ?? 0;
    target.invalidate();
});
define('lv_chart_set_point_count', [chart, integer], (target, count) => void (target.points = count));
define('lv_chart_get_point_count', [chart], target => target.points);
define('lv_chart_set_axis_range', [chart, integer, integer, integer], (target, axis, min, max) => target.setRange(axis, min, max));
define('lv_chart_set_axis_tick', [chart, integer, integer, integer, integer, integer, yes, integer], (target, axis, majorLength, minorLength, majorCount, minorCount, hasLabels, size) =>
    target.setTicks(axis, { majorLength, minorLength, majorCount, minorCount, hasLabels, size })
);
define('lv_chart_set_div_line_count', [chart, integer, integer], (target, horizontal, vertical) => {
    target.divisions = { horizontal, vertical };
    target.invalidate();
});
define('lv_chart_set_update_mode', [chart, integer], (target, mode) => void (target.isCircular = mode === 1));
define('lv_chart_add_series', [chart, color, integer], (target, shade, axis) => target.addSeries(shade, axis));
define('lv_chart_set_next_value', [chart, series, integer], (target, line, value) => target.addValue(line, value));
define('lv_chart_set_next_value2', [chart, series, integer, integer], (target, line, x, y) => target.addValue(line, y, x));
define('lv_chart_refresh', [chart], target => target.invalidate());
define('lv_chart_add_cursor', [chart, color, integer], (target, shade, direction) => target.addCursor(shade, direction));
define('lv_chart_set_cursor_point', [chart, cursor, series, integer], (target, mark, line, index) => {
    mark.point = { series: line, index };
    mark.position = undefined;
    target.invalidate();
});
define('lv_chart_set_cursor_pos', [chart, cursor, (value, host) => ({ x: host.memory.words[value >> 2]!, y: host.memory.words[(value >> 2) + 1]! })], (target, mark, position) => {
    mark.position = position;
    target.invalidate();
});

const meter = a(Meter);
const meterScale = a(MeterScale);
const indicator = a(MeterIndicator);
define('lv_meter_create', [parent], (above, host) => new Meter(host.engine, above));
define('lv_meter_add_scale', [meter], target => target.addScale());
define('lv_meter_set_scale_ticks', [meter, meterScale, integer, integer, integer, color], (target, scale, count, width, size, shade) => {
    scale.ticks = { count: count & 0xffff, width, length: size, color: shade };
    target.invalidate();
});
define('lv_meter_set_scale_major_ticks', [meter, meterScale, integer, integer, integer, color, integer], (target, scale, every, width, size, shade, labelGap) => {
    scale.majorTicks = { every, width, length: size, color: shade, labelGap };
    target.invalidate();
});
define('lv_meter_set_scale_range', [meter, meterScale, integer, integer, integer, integer], (target, scale, min, max, angleRange, rotation) => {
    Object.assign(scale, { min, max, angleRange, rotation });
    target.invalidate();
});
define('lv_meter_add_needle_line', [meter, meterScale, integer, color, integer], (target, scale, width, shade, radius) => target.addIndicator(scale, { line: { width, color: shade, radius } }));
define('lv_meter_add_needle_img', [meter, meterScale, image, integer, integer], (target, scale, source, x, y) =>
    target.addIndicator(scale, source instanceof ImageSource ? { image: { source, pivot: { x, y } } } : {})
);
define('lv_meter_add_arc', [meter, meterScale, integer, color, integer], (target, scale, width, shade, radius) => target.addIndicator(scale, { arc: { width, color: shade, radius } }));
define('lv_meter_add_scale_lines', [meter, meterScale, color, color, yes, integer], (target, scale, colorStart, colorEnd, isLocal, widthChange) =>
    target.addIndicator(scale, { ticks: { colorStart, colorEnd, isLocal, widthChange } })
);
for (const [suffix, ends] of [['value', ['start', 'end']], ['start_value', ['start']], ['end_value', ['end']]] as const) {
    define(`lv_meter_set_indicator_${suffix}`, [meter, indicator, integer], (target, mark, value) => {
        for (const end of ends) mark[end] = value;
        target.invalidate();
    });
}

const scale = a(Scale);
const section = a(ScaleSection);
define('lv_scale_create', [parent], (above, host) => new Scale(host.engine, above));
define('lv_scale_set_mode', [scale, integer], (target, mode) => target.set({ mode }));
define('lv_scale_set_total_tick_count', [scale, integer], (target, tickCount) => target.set({ tickCount: tickCount & MOST_TICKS }));
define('lv_scale_set_major_tick_every', [scale, integer], (target, majorEvery) => target.set({ majorEvery }));
define('lv_scale_set_label_show', [scale, yes], (target, showsLabels) => target.set({ showsLabels }));
define('lv_scale_set_range', [scale, integer, integer], (target, min, max) => target.set({ min, max }));
define('lv_scale_set_angle_range', [scale, integer], (target, angleRange) => target.set({ angleRange }));
define('lv_scale_set_rotation', [scale, integer], (target, rotation) => target.set({ rotation }));
define('lv_scale_set_text_src', [scale, textList], (target, list) => target.set({ texts: list(target.majorEvery > 0 ? Math.ceil(target.tickCount / target.majorEvery) : 0) }));
define('lv_scale_set_draw_ticks_on_top', [scale, yes], (target, drawsTicksOnTop) => target.set({ drawsTicksOnTop }));
define('lv_scale_set_post_draw', [scale, yes], (target, isOverChildren) => target.set({ isOverChildren }));
define('lv_scale_get_rotation', [scale], target => target.rotation);
define('lv_scale_get_range_min_value', [scale], target => target.min);
define('lv_scale_get_range_max_value', [scale], target => target.max);
define('lv_scale_set_line_needle_value', [scale, a(Line), length, integer], (target, needle, size, value) => target.setNeedle(needle, size, value));
define('lv_scale_set_image_needle_value', [scale, a(Image), integer], (target, needle, value) => target.setNeedle(needle, 0, value));
define('lv_scale_add_section', [scale], target => target.addSection());
define('lv_scale_section_set_range', [section, integer, integer], (target, min, max, host) => {
    Object.assign(target, { min, max });
    host.engine.invalidateAll();
});
define('lv_scale_section_set_style', [section, part, style], (target, where, values, host) => {
    target.styles.set(where, values);
    host.engine.invalidateAll();
});

define('lv_scale_set_section_range', [scale, section, integer, integer], (target, area, min, max) => {
    Object.assign(area, { min, max });
    target.invalidate();
});
for (const end of ['min', 'max'] as const) {
    define(`lv_scale_set_section_${end}_value`, [scale, section, integer], (target, area, value) => {
        area[end] = value;
        target.invalidate();
    });
}
for (const [suffix, where] of [['main', Part.main], ['indicator', Part.indicator], ['items', Part.items]] as const) {
    define(`lv_scale_set_section_style_${suffix}`, [scale, section, style], (target, area, values) => {
        area.styles.set(where, values);
        target.invalidate();
    });
}
