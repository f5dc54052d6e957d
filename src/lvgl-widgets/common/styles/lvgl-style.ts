/*
 * Holds the named LVGL styles of a project as a tree, in which a style inside another takes over
 * the values it doesn't set. The merged values of `fullDefinition` are what the engine gets: a
 * runtime creates engine styles from them, adds them to objects or removes them, and deletes them
 * in the end. `LVGLStyles` is the root, with the top list and, for each widget type, the name of
 * the default style. Styles are referred to by name, which is why a name has to be unique in the
 * whole tree.
 */
import { validators } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import { readLvglInfo } from '../lvgl-class-info.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { QelValueObject } from '../../../project/common/model/value-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { uniqueValue } from '../../../project/common/project/unique-value.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { createEngineStyles, type EngineStyles } from './apply-styles.ts';
import { entriesOf, LVGLStylesDefinition, type StyleEntry, type StyleMap } from './lvgl-styles-definition.ts';
import { getSelectorCode } from './selectors.ts';
import { getStyledTypes, getWidgetTypeName } from './styled-types.ts';

/**
 * Adds the collection to a type declared elsewhere. This has no effect at run time.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        allLvglStyles: LVGLStyle;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        lvglStyles: LVGLStyles;
    }
}

/** Style values with a name, for widgets of one type. The styles inside one take over what they don't set. */
export class LVGLStyle extends QelObject {
    /**
     * `declare` gives the types without creating fields; the properties are described in
     * `classInfo` below.
     */
    declare name: string;
    declare forWidgetType: string;
    declare childStyles: LVGLStyle[];
    declare definition: LVGLStylesDefinition;

    get parentStyle(): LVGLStyle | undefined {
        // The first parent is the list that holds the style, the second the owner of that list:
        // another style, or the `LVGLStyles` at the root, for which the result is undefined.
        const owner = getParent(getParent(this)!);
        return owner instanceof LVGLStyle ? owner : undefined;
    }

    /** Own values, and those of the styles around. */
    get fullDefinition(): StyleMap | undefined {
        const own = this.definition.definition;
        // Goes up through all the styles around, as each one asks its own parent in the same way.
        const inherited = this.parentStyle?.fullDefinition;
        // Here the result is the stored map itself and not a copy, so callers must not change it.
        if (!inherited) return own;
        // Only undefined counts as not set: an own value of 0 or false stays in force.
        const missing = [...entriesOf(inherited)].filter(({ part, state, propertyName }) => own?.[part]?.[state]?.[propertyName] === undefined);
        // Works on a copy, or the inherited values would be written into the style's own
        // definition.
        const full: StyleMap = structuredClone(own ?? {});
        // With radius 4 and bg_opa 100 of its own, inside a style with radius 4 and pad_top 2, the
        // result is radius 4, bg_opa 100 and pad_top 2.
        for (const { part, state, propertyName, value } of missing) ((full[part] ??= {})[state] ??= {})[propertyName] = value;
        return full;
    }

    /** Own values that would be the same without being set here. */
    get redundantModifications(): StyleEntry[] {
        // Compares with all that the styles around give together, not just with what the nearest
        // one sets itself. Without a style around, nothing is redundant.
        const inherited = this.parentStyle?.fullDefinition;
        return [...entriesOf(this.definition.definition)].filter(
            ({ part, state, propertyName, value }) => value !== undefined && inherited?.[part]?.[state]?.[propertyName] === value
        );
    }

    /** All widgets of the type that name no other style have it. */
    get isDefault(): boolean {
        // Compares names, so the entry in `defaultStyles` must follow when a style is renamed.
        return getProject(this).lvglStyles.defaultStyles[this.forWidgetType] === this.name;
    }

    removeRedundantModifications(): void {
        // The values are all taken out first and stored with one update. The result is undefined
        // if none is left.
        const definition = this.definition.removeModifications(this.redundantModifications);
        getProjectStore(this).updateObject<LVGLStylesDefinition>(this.definition, { definition });
    }

    /**
     * The engine gets the merged values, so it needs to know nothing of how styles are nested. A
     * change in a style therefore also concerns the engine styles of those inside it.
     */
    lvglCreateStyles(runtime: LVGLPageRuntime): EngineStyles {
        return createEngineStyles(runtime, this, this.fullDefinition);
    }

    /**
     * LVGL objects point to their styles and hold no copies, so the styles must be removed from
     * the objects before they are deleted here.
     */
    lvglDeleteStyles(runtime: LVGLPageRuntime, styles: EngineStyles): void {
        for (const { style } of styles.values()) runtime.wasm._lvglStyleDelete!(style);
    }

    /**
     * Takes the engine styles that the runtime keeps for this style, one for each part and state,
     * and does nothing if there are none yet.
     */
    lvglAddStyleToObject(runtime: LVGLPageRuntime, object: number): void {
        for (const { part, state, style } of runtime.styleObjMap.get(this)?.values() ?? [])
            runtime.wasm._lvglObjAddStyle!(object, style, getSelectorCode(this, part, state));
    }

    /**
     * The selector must be worked out just as in `lvglAddStyleToObject`, since LVGL removes a
     * style only where the selector matches.
     */
    lvglRemoveStyleFromObject(runtime: LVGLPageRuntime, object: number): void {
        for (const { part, state, style } of runtime.styleObjMap.get(this)?.values() ?? [])
            runtime.wasm._lvglObjRemoveStyle!(object, style, getSelectorCode(this, part, state));
    }

    static override classInfo: ClassInfo<LVGLStyle> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true, uniqueInProject: true },
            {
                name: 'forWidgetType',
                type: PropertyType.Enum,
                // The type can't be changed in the property grid, so the only item is the present
                // one, there to give it a readable label.
                enumItems: ({ forWidgetType: id }) => [{ id, label: getWidgetTypeName(id) }],
                enumDisallowUndefined: true,
                readOnlyInPropertyGrid: true
            },
            {
                name: 'defaultStyle',
                displayName: 'Default',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                formText: 'All widgets of the type that name no other style have it.',
                propertyGridColumnComponent: 'lvgl-default-style'
            } as PropertyInfo & { name: 'name' },
            { name: 'childStyles', type: PropertyType.Array, typeClass: 'LVGLStyle', hideInPropertyGrid: true, defaultValue: [] },
            { name: 'definition', type: PropertyType.Object, typeClass: LVGLStylesDefinition, enumerable: false }
        ],
        defaultValue: { forWidgetType: 'LVGLPanelWidget', definition: {} },
        showTreeCollapseIcon: 'has-children',
        icon: 'material:format_color_fill',
        // A style has the parts of its widgets.
        lvgl: (style, project: Project) => readLvglInfo(findClass((style as LVGLStyle).forWidgetType)?.classInfo, style, project),
        // Asks for name and type, and returns the new style without adding it to the list. If the
        // dialog is rejected, that goes on to the caller.
        newItem: async list => {
            const store = getProjectStore(list);
            // The name's own info tells `uniqueValue` how far the name must be unique.
            const nameInfo = LVGLStyle.classInfo.properties.find(({ name }) => name === 'name');
            const { values } = await showGenericDialog(store, {
                dialogDefinition: {
                    title: 'New Style',
                    fields: [
                        { name: 'name', type: 'string', validators: [validators.required, uniqueValue({}, list, nameInfo)] },
                        { name: 'forWidgetType', type: 'enum', displayName: 'For widget type', enumItems: getStyledTypes(store) }
                    ]
                },
                values: { name: '', forWidgetType: 'LVGLPanelWidget' },
                modal: true,
                backdrop: 'static'
            });
            return createObject(store, { name: values.name, forWidgetType: values.forWidgetType, childStyles: [], definition: {} }, LVGLStyle);
        },
        // The entry is only there for a single style that can be edited and has something to
        // remove.
        extendContextMenu: (style, _context, objects, menuItems, isEditable) => {
            if (isEditable && objects.length === 1 && style.redundantModifications.length > 0)
                menuItems.push({ text: 'Remove Redundant Modifications', onClick: () => style.removeRedundantModifications() });
        },
        check: (style, messages) => style.definition.check(messages)
    });
}
// `childStyles` refers to the class by this name.
registerClass('LVGLStyle', LVGLStyle);
// The getter climbs through all styles around and copies maps, so its result is kept.
cacheGetters(LVGLStyle, ['fullDefinition']);

/**
 * Marks the names in `defaultStyles` as references to styles, which the type `Any` of that
 * property doesn't tell.
 */
const defaultStyleInfo = { type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'allLvglStyles' } as const;

/** The named styles of an LVGL project. */
export class LVGLStyles extends QelObject {
    declare styles: LVGLStyle[];
    /** By the type of widget, the name of the style that new ones shall have. */
    declare defaultStyles: { [widgetType: string]: string | undefined };

    /** Each before those inside it. */
    get allStyles(): readonly LVGLStyle[] {
        // Goes into depth: "base" with "child" inside it, followed by "other", gives base, child,
        // other.
        const withChildren = (styles: readonly LVGLStyle[]): LVGLStyle[] => styles.flatMap(style => [style, ...withChildren(style.childStyles)]);
        return withChildren(this.styles);
    }

    static override classInfo: ClassInfo<LVGLStyles> = makeClassInfo({
        label: () => 'Styles',
        icon: 'material:format_color_fill',
        properties: [
            { name: 'styles', type: PropertyType.Array, typeClass: LVGLStyle, hideInPropertyGrid: true },
            {
                name: 'defaultStyles',
                type: PropertyType.Any,
                hideInPropertyGrid: true,
                // Makes a value object of each entry, named for example
                // `defaultStyles.LVGLButtonWidget`, so that the default names are visited as
                // references too.
                visitProperty: styles =>
                    Object.entries(styles.defaultStyles).map(([widgetType, name]) =>
                        QelValueObject.create(styles, { ...defaultStyleInfo, name: `defaultStyles.${widgetType}` }, name)
                    )
            }
        ],
        defaultValue: { styles: [], defaultStyles: {} },
        // Fills in what a project lacks, since `allStyles` and `isDefault` read both without
        // asking whether they exist.
        beforeLoadHook: (_styles, json) => {
            json.styles ??= [];
            json.defaultStyles ??= {};
        }
    });
}
registerClass('LVGLStyles', LVGLStyles);
cacheGetters(LVGLStyles, ['allStyles']);
