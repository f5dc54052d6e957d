import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { TimelineKeyframe } from '../../../pages/common/timeline/timeline-keyframe.ts';
import type { LVGLBuild } from './lvgl-build.ts';

/** What a keyframe can move: its setting, and the style property before version 9 and since. */
const SETTINGS = [
    { setting: 'left', name: 'x', property: ['X', 'X'] },
    { setting: 'top', name: 'y', property: ['Y', 'Y'] },
    { setting: 'width', name: 'width', property: ['WIDTH', 'WIDTH'] },
    { setting: 'height', name: 'height', property: ['HEIGHT', 'HEIGHT'] },
    { setting: 'opacity', name: 'opacity', property: ['OPA', 'OPA'] },
    { setting: 'scale', name: 'scale', property: ['TRANSFORM_ZOOM', 'TRANSFORM_SCALE_X'] },
    { setting: 'rotate', name: 'rotate', property: ['TRANSFORM_ANGLE', 'TRANSFORM_ROTATION'] }
] as const;
type Setting = (typeof SETTINGS)[number];

const enabledIn = (keyframe: TimelineKeyframe) => SETTINGS.filter(({ setting }) => keyframe[setting].enabled);

/** What moves on a page, and the values that it begins with. */
function findAnimated(page: Page) {
    const animated = getLvglWidgets(page)
        .filter(({ timeline }) => timeline.some(keyframe => enabledIn(keyframe).length > 0))
        .map((widget, index) => ({ widget, id: `obj_${index}`, settings: [...new Set(widget.timeline.flatMap(enabledIn))] }));
    const initial = animated.flatMap(({ widget, id, settings }) => settings.map(setting => ({ widget, setting, name: `${id}_${setting.name}_init_value` })));
    return { animated, initial };
}

/** Each instance of a user widget has a timeline of its own, and a screen that is made again begins anew. */
export function beginTimeline(build: LVGLBuild, page: Page): void {
    const { animated, initial } = findAnimated(page);
    if (animated.length === 0) return;
    build.line(`${getState(build, initial)}.last_timeline_position = -1;`);
}

function getState(build: LVGLBuild, initial: readonly { name: string }[]): string {
    const fields = ['last_timeline_position', ...initial.map(({ name }) => name)].map(name => `float ${name};`);
    return build.genStateVar('timeline', `struct { ${fields.join(' ')} }`, 'anim_state');
}

/** Moves the objects of a page to where they are at the timeline's position. */
export function writeTimeline(build: LVGLBuild, page: Page): void {
    const { animated, initial } = findAnimated(page);
    if (animated.length === 0) return;
    const propertyOf = ({ property }: Setting) => `LV_STYLE_${property[build.code.isV9 ? 1 : 0]}`;
    const state = getState(build, initial);
    build.block('{', () => {
        build.line('float timeline_position = getTimelinePosition(flowState);');
        build.line();
        build.block(`if (${state}.last_timeline_position == -1) {`, () => {
            build.line(`${state}.last_timeline_position = 0;`);
            for (const { widget } of animated)
                build.ifThere(widget, () => {
                    build.line(`lv_obj_update_layout(${build.getLvglObjectAccessor(widget)});`);
                    for (const each of initial) if (each.widget === widget) build.line(`${state}.${each.name} = ${readFirst(build, widget, each.setting, propertyOf(each.setting))};`);
                });
        });
        build.line();
        build.block(`if (timeline_position != ${state}.last_timeline_position) {`, () => {
            build.line(`${state}.last_timeline_position = timeline_position;`);
            for (const { widget, id, settings } of animated) {
                build.line();
                build.ifThere(widget, () => writeObject(build, widget, id, settings, propertyOf, state));
            }
        });
    });
}

/** The value that a setting begins with. A length that follows from the content or the parent begins with the pixels that it has. */
function readFirst(build: LVGLBuild, widget: LVGLWidget, { setting, name }: Setting, property: string): string {
    const object = build.getLvglObjectAccessor(widget);
    const getLength = (pixels: string) => {
        build.helpers.add('getLengthInPixels');
        return `getLengthInPixels(${object}, ${property}, ${pixels})`;
    };
    if (setting === 'width' || setting === 'height') return getLength(`lv_obj_get_${setting}(${object})`);
    if ((setting === 'left' || setting === 'top') && widget[`${setting}Unit`] === '%')
        return getLength(`${Math.round(widget[setting])} * lv_obj_get_content_${setting === 'left' ? 'width' : 'height'}(lv_obj_get_parent(${object})) / 100`);
    return `lv_obj_get_style_prop(${object}, LV_PART_MAIN, ${property}).num${name === 'opacity' ? ' / 255.0f' : ''}`;
}

function writeObject(build: LVGLBuild, widget: LVGLWidget, id: string, settings: readonly Setting[], propertyOf: (setting: Setting) => string, state: string): void {
    build.line(`lv_obj_t *obj = ${build.getLvglObjectAccessor(widget)};`);
    build.line();
    for (const { name } of settings) build.line(`float ${name}_value = ${state}.${id}_${name}_init_value;`);
    build.line();
    build.block('while (1) {', () => {
        let end = -Infinity;
        for (const [index, keyframe] of widget.timeline.entries()) {
            writeKeyframe(build, keyframe, index, keyframe.start > end);
            end = keyframe.end;
        }
        build.line('break;');
    });
    build.line();
    build.line('lv_style_value_t value;');
    for (const setting of settings) {
        build.line();
        build.line(`value.num = (int32_t)roundf(${setting.name}_value${setting.name === 'opacity' ? ' * 255.0f' : ''});`);
        const apply = (property: string) => build.line(`lv_obj_set_local_style_prop(obj, ${property}, value, LV_PART_MAIN);`);
        apply(propertyOf(setting));
        if (propertyOf(setting) === 'LV_STYLE_TRANSFORM_SCALE_X') apply('LV_STYLE_TRANSFORM_SCALE_Y');
    }
}

function writeKeyframe(build: LVGLBuild, keyframe: TimelineKeyframe, index: number, hasPause: boolean): void {
    const { start, end } = keyframe;
    const settings = enabledIn(keyframe);
    build.line(`// keyframe #${index + 1}`);
    if (hasPause) build.block(`if (timeline_position < ${start}) {`, () => build.line('break;'));
    if (start < end)
        build.block(`if (timeline_position >= ${start} && timeline_position < ${end}) {`, () => {
            if (settings.length > 0) build.line(`float t = (timeline_position - ${start}) / ${end - start};`);
            for (const setting of settings) writeStep(build, keyframe, setting);
            build.line('break;');
        });
    for (const { setting, name } of settings) build.line(`${name}_value = ${keyframe[setting].value ?? 0};`);
    build.line();
}

function writeStep(build: LVGLBuild, keyframe: TimelineKeyframe, { setting, name }: Setting): void {
    const { value = 0, easingFunction } = keyframe[setting];
    build.line(`// ${name}`);
    if (name !== 'x' && name !== 'y') return build.line(`${name}_value += qel_${easingFunction}(t) * (${value} - ${name}_value);`);
    const points = keyframe.controlPointsArray;
    const [first, second] = name === 'x' ? [points[0], points[2]] : [points[1], points[3]];
    const rest = '(1 - t2)';
    const path =
        points.length === 4
            ? `${rest} * ${rest} * ${rest} * ${name}_value + 3 * ${rest} * ${rest} * t2 * ${first} + 3 * ${rest} * t2 * t2 * ${second} + t2 * t2 * t2 * ${value}`
            : points.length === 2
              ? `${rest} * ${rest} * ${name}_value + 2 * ${rest} * t2 * ${first} + t2 * t2 * ${value}`
              : `${rest} * ${name}_value + t2 * ${value}`;
    build.block('{', () => {
        build.line(`float t2 = qel_${easingFunction}(t);`);
        build.line(`${name}_value = ${path};`);
    });
}
