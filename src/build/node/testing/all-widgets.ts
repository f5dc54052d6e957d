/*
 * Describes, as plain JSON, a whole LVGL project that uses as much as possible at once. Widgets
 * come from the palette's defaults and from describeFullWidget, and are combined with styles,
 * bitmaps of each color format and names that are awkward in C. The parts refer to one another by
 * name, so names of variables, colours, fonts and widgets must agree across the helpers and the
 * project. Each component passes through one shared counter before it is placed on a page, which
 * keeps the ids unique.
 */
import { PNG } from 'pngjs';
import { getOfferedWidgets, describeFullWidget, type Named } from '../../../lvgl-widgets/common/testing/full-widgets.ts';
import { lvglPropertiesMap } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { bitmapColorFormats8, bitmapColorFormats9 } from '../../../lvgl/common/versions/bitmap-formats.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { named, NAMES } from './odd-names.ts';

/**
 * Any version that doesn't start with "8." gets the formats of version 9.
 */
export const getBitmapFormats = (version: string) => (version.startsWith('8.') ? bitmapColorFormats8 : bitmapColorFormats9);
const PICTURE = `data:image/png;base64,${PNG.sync.write(new PNG({ width: 3, height: 2 })).toString('base64')}`;

interface WidgetJson {
    type: string;
    objID: string;
    [property: string]: unknown;
}

/** Enumerations whose type or constant has a meaning in C or among the screens. */
const KNOWN_TO_C = [['size_t', 'a'], ['va_list', 'a'], ['objects', 'a'], ['groups', 'a'], ['theme_colors', 'a'], ['INT32', 'MAX'], ['LV', 'ALIGN_CENTER']] as const;

/**
 * The colour is a name, which the project has to list among its colors.
 */
const COLORED = { definition: { MAIN: { DEFAULT: { bg_color: 'main' } } } };
/**
 * From the type of an expression to the variable that stands for it. The project at the end
 * declares variables under exactly these names.
 */
const VARIABLES: { [type: string]: string } = { integer: 'number', boolean: 'isOn', string: 'text', 'array:string': 'lines' };

/** Each property that the style editor has, with a value. */
function describeAllStyles({ color, bitmap, font }: Named) {
    const valueOf = ({ name, type, enumItems }: { name: string; type: PropertyType; enumItems?: unknown }) => {
        // The font and the animation are told by name, before the type is looked at, since they
        // need a value that the rules by type wouldn't give.
        if (name === 'text_font') return font;
        if (name === 'anim') return 'delay=300, repeat_count=2';
        // The last item is taken, which for a list of more than one differs from the first.
        if (type === PropertyType.Enum) return (enumItems as { id: string }[]).at(-1)!.id;
        if (type === PropertyType.NumberArrayAsString) return 'FR(1), 20, CONTENT';
        // What no case has caught gets 5, so a new type of property that can't be a number needs a
        // case of its own.
        return type === PropertyType.ThemedColor ? color : type === PropertyType.ObjectReference ? bitmap : type === PropertyType.Boolean ? true : 5;
    };
    const all = Object.fromEntries([...lvglPropertiesMap].map(([name, info]) => [name, valueOf(info)]));
    // The same values stand in the default state and in a combination of two states, so both ways
    // of naming a state occur.
    return { definition: { MAIN: { DEFAULT: all, 'CHECKED|PRESSED': all } } };
}

/**
 * The default value belongs to the class and is shared, so it is cloned before anything is
 * changed. The objID is a placeholder that number replaces later.
 */
const asInPalette = (type: string): WidgetJson => ({ ...structuredClone(findClass(type)!.classInfo.defaultValue), type, objID: type });

/** What stands in other widgets, and says something else there. */
const describeParts = (full: (type: string) => object) => [
    { ...asInPalette('LVGLScaleWidget'), children: ['LVGLLineWidget', 'LVGLImageWidget'].map(full) },
    { ...asInPalette('LVGLDropdownWidget'), children: [asInPalette('LVGLContainerWidget')] },
    { ...full('LVGLTabviewWidget'), children: [full('LVGLTabWidget')] },
    { ...asInPalette('LVGLTabviewWidget'), children: [asInPalette('LVGLContainerWidget'), { ...asInPalette('LVGLContainerWidget'), children: [full('LVGLTabWidget')] }] }
];

/**
 * Each kind of widget as the palette makes it, and with everything filled, on screens and in a user widget that stands there twice; each style,
 * each format of bitmaps, and names that C can't have.
 */
export function describeAllWidgets(hasFlows: boolean, lvglVersion: string) {
    // The label serves as the name, and the first of these is the bitmap that styles and filled
    // widgets refer to.
    const bitmaps = getBitmapFormats(lvglVersion).map(({ id, label }) => ({ name: label!, image: PICTURE, bpp: id }));
    // Must be the same as the name made for the style NORMAL in the list of fonts below. The
    // quotes and the letters beyond ASCII are there to test how names are turned into C.
    const font = 'Größe "NORMAL"';
    const things: Named = { expressionOf: type => VARIABLES[type]!, color: 'main', bitmap: bitmaps[0]!.name, font, hasFlows };
    let count = 0;
    /** Each object has an id of its own. */
    const number = (widget: object): object => {
        // A widget without children gets an empty list, so the recursion ends there.
        const { children = [] } = widget as { children?: object[] };
        // The parent takes its number before its children: a panel with two children gives widget
        // 0, widget 1 and widget 2. The widget is copied, so one object that is used twice, like
        // instance, still gets two ids.
        return { ...widget, objID: `widget ${count++}`, children: children.map(number) };
    };
    const offered = getOfferedWidgets();
    // Three events share the first action, which is the one that has parameters.
    const handlers = ['CLICKED', 'CHECKED', 'UNCHECKED'].map(eventName => ({ eventName, handlerType: 'action', action: NAMES[0], userData: 3 }));
    const moved = (value: number, easingFunction = 'linear') => ({ enabled: true, value, easingFunction });
    const keyframe = { start: 0.5, end: 1, left: moved(5), width: moved(20), opacity: moved(0.5, 'easeInQuad') };
    // The local styles stand before the palette's values, which may replace them; identifier,
    // handlers, group and timeline stand after and win. The space in the identifier can't stay in
    // a name of C.
    const plain = offered.map(type => ({ localStyles: COLORED, ...asInPalette(type), identifier: `my ${type}`, eventHandlers: handlers, group: NAMES[0], groupIndex: 1, timeline: [keyframe] }));
    // Called with true and with false, so that both settings of a switch are seen.
    const filled = (isOn: boolean) => {
        const full = (type: string) => describeFullWidget(type, things, isOn);
        return [...offered.map(full), ...describeParts(full)];
    };
    // In the label, backslashes, quotes and ??!, which C may read as a trigraph, must come out as
    // plain text. The keyboard names a text area by the identifier given in plain, so both have to
    // be on the same page.
    const extras = [
        { ...asInPalette('LVGLLabelWidget'), text: 'C:\\users "What??!" \\n' },
        // What was an expression before, and what nobody has set.
        { ...asInPalette('LVGLSliderWidget'), value: 'number', left: undefined },
        { ...asInPalette('LVGLLineWidget'), points: '0,0 10.5,20', timeline: [{ start: 1, end: 2 }] },
        { ...asInPalette('LVGLPanelWidget'), localStyles: describeAllStyles(things), useStyle: 'all' },
        { ...asInPalette('LVGLKeyboardWidget'), textarea: 'my LVGLTextareaWidget' }
    ];
    // What is in more comes last and can replace the defaults. Components are numbered here, so a
    // list that is used on two pages gets different ids on each.
    const page = (name: string, components: object[], more = {}) => ({ name, left: 0, top: 0, width: 320, height: 240, components: components.map(number), connectionLines: [], ...more });
    const instance = { type: 'LVGLUserWidgetWidget', userWidgetPageName: 'default', left: 0, top: 0, width: 10, height: 10 };
    const variable = (name: string, type: string) => ({ name, type, native: true });
    // The first screen holds the palette's widgets, the extras and the user widget twice; two more
    // hold the filled widgets, and an empty one follows for each odd name. In the user widget the
    // identifiers are set to undefined, which JSON leaves out. The first action alone has
    // parameters, one for each odd name, and each odd enumeration has a member for each of them,
    // with the index as its value.
    return {
        settings: {
            general: { projectType: 'lvgl', projectVersion: 'v3', lvglVersion, flowSupport: hasFlows, displayWidth: 320, displayHeight: 240 },
            build: { screensLifetimeSupport: true } as object
        },
        bitmaps,
        variables: {
            // Without flows the device's own code joins the lines.
            globalVariables: [
                ...[variable('number', 'integer'), variable('isOn', 'boolean'), variable('text', 'string')],
                hasFlows ? { name: 'lines', type: 'array:string', defaultValue: '[]' } : variable('lines', 'string'),
                ...named((_, index) => ({ type: ['integer', 'string', 'enum:int'][index % 3], native: true }))
            ],
            structures: [],
            enums: [...named(() => ({ members: named((_, specificValue) => ({ specificValue })) })), ...KNOWN_TO_C.map(([name, member]) => ({ name, members: [{ name: member, specificValue: 1 }] }))]
        },
        actions: named((_, index) => ({ implementationType: 'native', userProperties: index > 0 ? [] : named(() => ({ type: 'integer' })) })),
        lvglGroups: { groups: named(() => ({})) },
        lvglStyles: {
            styles: [...named(() => ({ forWidgetType: 'LVGLButtonWidget', definition: COLORED })), { name: 'all', forWidgetType: 'LVGLPanelWidget', definition: describeAllStyles(things) }, { name: 'nothing in C', forWidgetType: 'LVGLPanelWidget', definition: { definition: { MAIN: { DEFAULT: { anim: '' } } } } }]
        },
        fonts: ['NORMAL', 'BOLD_ITALIC'].map(style => ({
            ...{ name: `Größe "${style}"`, lvglUseFreeType: true, lvglFreeTypeStyle: style },
            ...{ lvglFreeTypeFilePath: 'S:\\font.ttf', lvglFallbackFont: 'lv_font_montserrat_14' }
        })),
        userPages: [
            page('1', [...plain, ...extras, instance, instance], { deleteOnScreenUnload: true }),
            page('on', filled(true)),
            page('off', filled(false)),
            ...NAMES.map(name => page(name, []))
        ],
        userWidgets: [
            page('default', [...plain.map(widget => ({ ...widget, identifier: undefined })), ...filled(true)], { isUsedAsUserWidget: true }),
            page('still', [asInPalette('LVGLPanelWidget')], { isUsedAsUserWidget: true }),
            page('empty', [], { isUsedAsUserWidget: true })
        ],
        themesVersion: 1,
        colors: [{ name: 'main' }, ...named(() => ({}))],
        themes: named(() => ({ colors: ['#102030'] }))
    };
}
