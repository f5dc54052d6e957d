/*
 * Puts the widgets that the class registry knows for an LVGL version on one screen, runs the
 * project, and expects neither a runtime error nor a call of `console.error`. The first test runs
 * twice: the objects of the first run tell which properties take an expression, and the second run
 * binds those to global variables. The second test needs no such first run, since it reads the
 * switches and choices from the prototypes of the classes.
 */
import { expect, test, vi } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { LVGLWidget } from '../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { findClass, getAllClasses, qelClassToClassNameMap } from '../../project/common/model/class-registry.ts';
import { getClassInfo } from '../../project/common/model/object-tree.ts';
import { PropertyType } from '../../project/common/model/property-type.ts';
import { visitObjects } from '../../project/common/model/visit-objects.ts';
import { describeScreen, runLvgl } from './testing/run-lvgl.ts';

const VARIABLES: Record<string, string> = { integer: '5', boolean: 'true', string: '"text"', float: '1.5', 'array:string': '["a", "b"]' };
/**
 * The colon of `array:string` has to go, so that the name, `v_array_string`, can stand in an
 * expression as one identifier.
 */
const variableOf = (type: string) => `v_${type.replace(':', '_')}`;
const globalVariables = Object.entries(VARIABLES).map(([type, defaultValue]) => ({ name: variableOf(type), type, defaultValue }));

/** Those that the palette offers for the version, by their short names. */
function widgetTypes(version: string) {
    const classes = getAllClasses().filter(type => type.prototype instanceof LVGLWidget);
    // `LVGLSliderWidget` becomes `Slider`: the pattern is global, so that both ends are cut. A
    // name made of nothing else becomes empty, and the filter below drops it.
    const names = classes.map(type => qelClassToClassNameMap.get(type)!.replace(/^LVGL|Widget$/g, ''));
    // `Scale` is left out for versions that start with 8, and `Meter`, `Colorwheel` and
    // `Imgbutton` for the others.
    return names.filter(name => name && !['Screen', 'Tab', 'User'].includes(name) && (version.startsWith('8') ? name !== 'Scale' : !['Meter', 'Colorwheel', 'Imgbutton'].includes(name)));
}

test.each(LVGL_VERSIONS)('every widget can stand on a screen of LVGL %s, with values and with expressions', async lvglVersion => {
    const errors = vi.spyOn(console, 'error');
    const widgets = Object.fromEntries(widgetTypes(lvglVersion).map(type => [type.toLowerCase(), { type }]));
    const { project, runtime, display } = await runLvgl([describeScreen('Main', widgets)], { general: { lvglVersion }, globalVariables });
    await vi.waitFor(() => expect(display.lastScreen).toBeDefined());
    expect(runtime.error).toBeUndefined();

    const following = Object.entries(widgets).map(([name, widget]) => {
        const object = [...visitObjects(project)].find(object => (object as LVGLWidget).identifier === name)!;
        // A literal property `value` of type `integer` would give `value: 'v_integer'` and
        // `valueType: 'expression'`. Types without an entry in `VARIABLES` give nothing, and such
        // properties keep their defaults.
        const values = getClassInfo(object).properties.flatMap(info =>
            info.literal && VARIABLES[info.expressionType!] ? [[info.name, variableOf(info.expressionType!)], [`${info.name}Type`, 'expression']] : []
        );
        return [name, { ...widget, ...Object.fromEntries(values) }];
    });
    const second = await runLvgl([describeScreen('Main', Object.fromEntries(following))], { general: { lvglVersion }, globalVariables });
    await vi.waitFor(() => expect(second.display.lastScreen).toBeDefined());
    // Expressions are evaluated while the flow runs, so errors may come after the first screen.
    // This leaves them a moment to be logged.
    await new Promise(resolve => setTimeout(resolve, 100));
    expect([second.runtime.error, second.runtime.logs.logs.map(({ label }) => label)]).toEqual([undefined, []]);
    // The spy was set before the first run, so this covers both.
    expect(errors.mock.calls).toEqual([]);
});

/** Each switch turned on and each choice made, one at a time: "slider mode RANGE". */
function describeVariants(type: string): [name: string, widget: { type: string }][] {
    const { properties, defaultValue = {} } = getClassInfo(findClass(`LVGL${type}Widget`)!.prototype as LVGLWidget);
    return properties.flatMap(({ name, type: kind, enumItems }) => {
        // A switch contributes just `true`, because the filter below takes away what equals the
        // default. Enum items that aren't a plain array are passed over.
        const values = kind === PropertyType.Boolean ? [true] : kind === PropertyType.Enum && Array.isArray(enumItems) ? enumItems.map(({ id }) => id) : [];
        return values.filter(value => value !== (defaultValue as Record<string, unknown>)[name]).map(value => [`${type} ${name} ${value}`, { type, [name]: value }] as [string, { type: string }]);
    });
}

test.each(LVGL_VERSIONS)('every switch and every choice of each widget works in LVGL %s', async lvglVersion => {
    const errors = vi.spyOn(console, 'error');
    const variants = widgetTypes(lvglVersion).flatMap(describeVariants);
    const { runtime, display } = await runLvgl([describeScreen('Main', Object.fromEntries(variants))], { general: { lvglVersion } });
    await vi.waitFor(() => expect(display.lastScreen).toBeDefined());
    expect([runtime.error, errors.mock.calls]).toEqual([undefined, []]);
});
