import { getLvglIdentifiers } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import { getSelector, getStylePlaces, writeOwnStyle } from './build-styles.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { addRequirements } from './requirements.ts';

/** In the order of the numbers by which flows name them. */
const stylesOf = ({ project }: LVGLBuild): readonly LVGLStyle[] => getLvglIdentifiers(project).styles;

export function buildStylesDecl(build: LVGLBuild): string {
    const { names } = build;
    return build.capture(() => {
        for (const style of stylesOf(build)) {
            build.comment(`Style: ${style.name}`);
            for (const { part, state } of getStylePlaces(style)) build.line(`lv_style_t *${names.getGetStyle(style, part, state)}(void);`);
            build.line(`void ${names.getAddStyle(style)}(lv_obj_t *obj);`);
            build.line(`void ${names.getRemoveStyle(style)}(lv_obj_t *obj);`);
            build.line();
        }
    });
}

export function buildStylesDef(build: LVGLBuild): string {
    const styles = stylesOf(build);
    const text = build.capture(() => {
        for (const style of styles) defineStyle(build, style);
        if (styles.length === 0) return;
        for (const text of ['//', '//', '//', '']) build.line(text);
        defineDispatch(build, 'add', styles.map(build.names.getAddStyle));
        build.line();
        defineDispatch(build, 'remove', styles.map(build.names.getRemoveStyle));
    });
    return `#include "ui.h"\n#include "screens.h"\n\n${addRequirements(build, text)}`;
}

function defineStyle(build: LVGLBuild, style: LVGLStyle): void {
    const { names, code } = build;
    const places = getStylePlaces(style);
    build.line('//');
    build.comment(`Style: ${style.name}`);
    build.line('//');
    build.line();
    for (const { part, state } of places) {
        const [init, get] = [names.getInitStyle(style, part, state), names.getGetStyle(style, part, state)];
        const { parentStyle } = style;
        build.block(`void ${init}(lv_style_t *style) {`, () => {
            // Own values come last, and win.
            if (parentStyle?.fullDefinition?.[part]?.[state]) {
                build.line(`${names.getInitStyle(parentStyle, part, state)}(style);`);
                build.line();
            }
            writeOwnStyle(build, style, part, state);
            // Nothing of it may have a form in C.
            build.line('(void)style;');
        });
        build.line();
        build.block(`lv_style_t *${get}(void) {`, () => {
            build.line('static lv_style_t *style;');
            build.block('if (!style) {', () => {
                build.line(`style = ${code.newStyle};`);
                build.line('lv_style_init(style);');
                build.line(`${init}(style);`);
            });
            build.line('return style;');
        });
        build.line();
    }
    for (const [verb, name] of [
        ['add', names.getAddStyle(style)],
        ['remove', names.getRemoveStyle(style)]
    ] as const) {
        build.block(`void ${name}(lv_obj_t *obj) {`, () => {
            build.line('(void)obj;');
            for (const { part, state } of places) build.line(`lv_obj_${verb}_style(obj, ${names.getGetStyle(style, part, state)}(), ${getSelector(part, state)});`);
        });
        build.line();
    }
}

function defineDispatch(build: LVGLBuild, verb: 'add' | 'remove', functions: readonly string[]): void {
    const type = verb === 'add' ? 'AddStyleFunc' : 'RemoveStyleFunc';
    build.block(`void ${verb}_style(lv_obj_t *obj, int32_t styleIndex) {`, () => {
        build.line(`typedef void (*${type})(lv_obj_t *obj);`);
        build.block(`static const ${type} ${verb}_style_funcs[] = {`, () => functions.forEach(name => build.line(`${name},`)), '};');
        build.line(`${verb}_style_funcs[styleIndex](obj);`);
    });
}
