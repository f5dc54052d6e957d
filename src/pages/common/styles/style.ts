/*
 * Models how widgets look and works out which value of each attribute applies. A style finds its
 * parent by name or by being nested in another style, and most results are gathered by walking
 * that chain from the style outwards: single values, the text that compares looks, and the class
 * names and CSS of dashboards. What the chain leaves unset falls back to the attribute's default,
 * but not in dashboard projects. Conditions and CSS expressions are evaluated against the widget
 * around the style, by paths that a helper at the end also builds, so both sides must agree on
 * their form.
 */
import { validators } from '../../../base/common/validators.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, type JsonObject, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { humanizePropertyName } from '../../../project/common/model/labels.ts';
import { getClassInfo, getKey, getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { findFont, findStyle } from '../../../project/common/project/assets.ts';
import { newItemWithName } from '../../../project/common/project/new-item.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import { isNotDashboardProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { getThemedColor } from '../../../assets/common/colors/themed-color.ts';
import { getComponent } from '../components/component-around.ts';
import type { FlowContext } from '../components/flow-context.ts';
import { evalProperty } from '../drawing/property-values.ts';
import { checkStyle } from './check-style.ts';
import { ConditionalStyle } from './conditional-style.ts';
import { getDynamicClassName, toCss } from './style-css.ts';
import { useStylePropertyMenu } from './style-menus.ts';
import { COLOR_ATTRIBUTES, conditionalStyleConditionProperty, dynamicCssProperty, styleAttributes } from './style-properties.ts';
import { type CornerRadii, getRadiusSpec, getRect, type SideWidths } from './style-values.ts';

/**
 * Adds the collection that useStyle refers to by its name, "allStyles", to the shared type.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        allStyles: Style;
    }
}

/**
 * Optional, so code that reads the styles of a project has to allow for their absence.
 */
declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        styles?: Style[];
    }
}

/** Keeps styles of one name apart, in several open projects or without names. */
let nextTransientId = 1;

/**
 * Serves to look up defaults by name. A name that isn't among the style attributes finds no entry
 * and therefore has no default.
 */
const propertiesMap = new Map<string, PropertyInfo>(styleAttributes.map(info => [info.name, info as PropertyInfo]));

/** How widgets look: a named style of the project, or the own one of a widget. */
export class Style extends QelObject {
    declare id?: number;
    declare name?: string;
    declare description?: string;
    /** The named style that this one begins with. */
    declare useStyle?: string;
    /**
     * The position of an entry matters: it is part of the path by which its condition is
     * evaluated.
     */
    declare conditionalStyles: ConditionalStyle[];
    declare alwaysBuild?: boolean;
    declare font?: string;
    declare fontFamily?: string;
    declare fontSize?: string;
    declare fontWeight?: string;
    declare fontStyle?: string;
    declare alignHorizontal?: 'left' | 'center' | 'right';
    declare alignVertical?: 'top' | 'center' | 'bottom';
    declare direction?: 'ltr' | 'rtl' | 'initial' | 'inherit';
    declare color?: string;
    declare backgroundColor?: string;
    declare backgroundImage?: string;
    declare activeColor?: string;
    declare activeBackgroundColor?: string;
    declare focusColor?: string;
    declare focusBackgroundColor?: string;
    declare borderSize?: string;
    declare borderRadius?: string;
    declare borderColor?: string;
    declare borderStyle?: string;
    declare padding?: string;
    declare margin?: string;
    /** 0 to 255 on devices, 0 to 1 in dashboards. */
    declare opacity?: number;
    declare boxShadow?: string;
    declare blink?: boolean;
    declare css?: string;
    declare dynamicCSS?: string;
    /**
     * Styles in here inherit from this one, unless they name another with useStyle.
     */
    declare childStyles: Style[];

    /**
     * Counts up with each instance, so a style that is created anew also gets a new global class
     * name.
     */
    readonly _transientId = nextTransientId++;

    get store(): ProjectStore {
        return getProjectStore(this);
    }

    /** A name that no style has leads nowhere: the enclosing style doesn't take its place. */
    get parentStyle(): Style | undefined {
        if (this.useStyle) return findStyle(getProject(this), this.useStyle);
        // The direct parent of a nested style is the array that holds it, and the parent of that
        // array is the enclosing style. A style held directly by a property has no array as its
        // parent, and the array of the project's styles doesn't belong to a Style, so both end
        // their chain here.
        const list = getParent(this);
        const owner = Array.isArray(list) ? getParent(list) : undefined;
        return owner instanceof Style ? owner : undefined;
    }

    /** The style itself, then those that it inherits from. A ring ends where it closes. */
    private get chain(): { styles: Style[]; isRing: boolean } {
        const styles: Style[] = [];
        let style: Style | undefined = this;
        // If A uses B and B uses A, this gathers A and B, then meets A again and stops. The
        // variable is then still set, which is how a ring is told from a chain that simply ended.
        for (; style && !styles.includes(style); style = style.parentStyle) styles.push(style);
        return { styles, isRing: style !== undefined };
    }

    /** The value that applies and the style that sets it. Without translation the names of project colours stay. */
    getInheritedValue(name: string, translateThemedColors = true): { value: any; source?: Style } | undefined {
        const { styles, isRing } = this.chain;
        for (const source of styles) {
            const own = (source as unknown as JsonObject)[name];
            // Null counts as unset, like undefined. An empty text, 0 or false is a value and ends
            // the search.
            if (own === undefined || own === null) continue;
            const isColor = (COLOR_ATTRIBUTES as readonly string[]).includes(name);
            // Colours are translated with the store of the style that was asked, even if a parent
            // sets the value.
            return { value: translateThemedColors && isColor ? getThemedColor(this.store, own).colorValue : own, source };
        }
        // In a ring not even the default applies. The whole result is undefined, not an object
        // with an undefined value.
        if (isRing) return undefined;
        // A default comes without a source, which tells callers that no style in the chain sets
        // the value.
        return { value: isNotDashboardProject(this) ? propertiesMap.get(name)?.defaultValue : undefined };
    }

    /**
     * Drops the source, so a ring and an attribute without value or default look the same to the
     * caller: undefined.
     */
    getStyleProperty(name: string, translateThemedColors = true): any {
        return this.getInheritedValue(name, translateThemedColors)?.value;
    }

    get fontName(): string | undefined {
        return this.getStyleProperty('font');
    }

    /** The style that names the font, which belongs to the same project. */
    get fontOwner(): Style | undefined {
        // An empty font name is passed over like a missing one, and the search goes on with the
        // parent.
        return this.chain.styles.find(({ font }) => font);
    }

    get fontObject(): Asset | undefined {
        const owner = this.fontOwner;
        // The lookup starts from the style that names the font. Without such a style the result is
        // undefined and nothing is searched.
        return owner && findFont(getProject(owner), owner.font);
    }

    get backgroundImageProperty(): string | undefined {
        return this.getStyleProperty('backgroundImage');
    }

    get borderSizeProperty(): string | undefined {
        return this.getStyleProperty('borderSize');
    }

    get borderRadiusProperty(): string | undefined {
        return this.getStyleProperty('borderRadius');
    }

    get paddingProperty(): string | undefined {
        return this.getStyleProperty('padding');
    }

    get marginProperty(): string | undefined {
        return this.getStyleProperty('margin');
    }

    /**
     * Parsed from the text that applies along the chain, so a parent's border counts if this style
     * sets none.
     */
    get borderSizeRect(): SideWidths {
        return getRect(this.borderSizeProperty).rect;
    }

    get paddingRect(): SideWidths {
        return getRect(this.paddingProperty).rect;
    }

    get marginRect(): SideWidths {
        return getRect(this.marginProperty).rect;
    }

    get borderRadiusSpec(): CornerRadii {
        return getRadiusSpec(this.borderRadiusProperty).spec;
    }

    get opacityProperty(): number {
        const opacity = this.getStyleProperty('opacity');
        // An opacity of 0 is kept. Anything that isn't a proper number, such as undefined, NaN or
        // a text, becomes 255.
        return typeof opacity === 'number' && !Number.isNaN(opacity) ? opacity : 255;
    }

    /** "#" and six digits; transparent colours stay as they are. */
    getColor(name: (typeof COLOR_ATTRIBUTES)[number]): string | undefined {
        const color: string | undefined = this.getStyleProperty(name);
        // These return before the parsing, because six hex digits have no room for transparency.
        // An unset colour also leaves here, as it is.
        if (!color || color === 'transparent' || color === 'rgba(0, 0, 0, 0)') return color;
        return ColorFormat.parse(color, getProject(this)).getHexString();
    }

    /** What applies of all attributes, as one text. Names of project colours stay: themes change what they mean. */
    get look(): string {
        const { styles, isRing } = this.chain;
        // The same condition as in getInheritedValue; the two must stay alike, or styles would be
        // compared by values other than those that apply.
        const hasDefaults = !isRing && isNotDashboardProject(this);
        // The values stand in the order of styleAttributes, so their position tells which
        // attribute they belong to and no names are needed.
        const values = styleAttributes.map(({ name, defaultValue }: PropertyInfo) => {
            // Taken from the getter, so that a missing opacity and an explicit 255 give the same
            // text.
            if (name === 'opacity') return this.opacityProperty;
            // Turns null into undefined first, so that a null is passed over here as it is in
            // getInheritedValue.
            const owner = styles.find(style => ((style as unknown as JsonObject)[name] ?? undefined) !== undefined);
            const value: unknown = owner ? (owner as unknown as JsonObject)[name] : hasDefaults ? defaultValue : undefined;
            // Hex colours may differ in case alone: "#FF0000" and "#ff0000" both become "#ff0000".
            // Other texts keep their case.
            return typeof value === 'string' && value.startsWith('#') ? value.toLowerCase() : value;
        });
        // In an array, undefined is written as null, so a missing value doesn't shift those after
        // it.
        return JSON.stringify(values);
    }

    /** Whether both look alike, so that a build needs one of them only. */
    compareTo(other: Style): boolean {
        return this.look === other.look;
    }

    // Dashboards

    get isForDashboard(): boolean {
        return isDashboard(this);
    }

    get cssDeclarations(): string {
        return toCss(this);
    }

    get globalClassName(): string {
        // Each run of characters other than ASCII letters, digits, "_" and "-" becomes one "_".
        // With the transient id 7, "My style" gives "qel-project-style-My_style-7". Names that
        // become equal in this way still differ by the id.
        return `qel-project-style-${(this.name ?? '').replace(/[^\w-]+/g, '_')}-${this._transientId}`;
    }

    /** The farthest parent first, so that nearer ones win. */
    get classNames(): string[] {
        if (isNotDashboardProject(this)) return [];
        // Styles without declarations get no class. If Child uses Base and both declare something,
        // the chain is Child, Base and the result names Base first.
        return this.chain.styles.filter(({ cssDeclarations }) => cssDeclarations).map(({ globalClassName }) => globalClassName).reverse();
    }

    /** The styles whose rules must be in the page for this one: those that it inherits from, and those that its conditions bring. */
    get stylesInUse(): readonly Style[] {
        // Conditions aren't evaluated here: a conditional style counts with its whole chain even
        // while it doesn't apply, so its rules are there once it does. A name without a style adds
        // nothing.
        const conditional = this.conditionalStyles.flatMap(({ style }) => findStyle(getProject(this), style)?.chain.styles ?? []);
        // A style that is reached in several ways is kept once, at its first place.
        return [...new Set([...this.chain.styles, ...conditional])];
    }

    get cssPreview(): string {
        if (isNotDashboardProject(this)) return '';
        // The same choice and order as in classNames, so the preview lists the rules as they
        // override each other.
        const styles = this.chain.styles.filter(({ cssDeclarations }) => cssDeclarations).reverse();
        return styles.map(({ name, cssDeclarations }) => `/* ${name ?? 'inline style'} */\n${cssDeclarations}`).join('\n');
    }

    getConditionalClassNames(flowContext: FlowContext): string[] {
        // The widget is looked up only if there are conditions to evaluate. Without a widget no
        // conditional style applies.
        const widget = this.conditionalStyles.length ? getComponent(this) : undefined;
        if (!widget) return [];
        const { project } = flowContext.projectStore;
        return this.conditionalStyles.flatMap(({ style }, index) => {
            // The path starts at the widget. For a style in its property "style", the first entry
            // gives "style.conditionalStyles[0].condition", which is the name that
            // getAdditionalStyleFlowProperties builds for the same expression. Change both
            // together.
            const isActive = evalProperty(flowContext, widget, `${getKey(this)}.conditionalStyles[${index}].condition`);
            // An active entry brings the classes of its style's chain; an unknown name brings
            // none. Two active styles with a common parent list its class twice.
            return isActive ? (findStyle(project!, style)?.classNames ?? []) : [];
        });
    }

    /** The text that the style's expression gives now. */
    getDynamicCss(flowContext: FlowContext): string | undefined {
        const widget = this.dynamicCSS ? getComponent(this) : undefined;
        const css = widget && evalProperty(flowContext, widget, `${getKey(this)}.dynamicCSS`);
        // A result that is empty, 0, false or null counts as no CSS, and getClassNames then adds
        // no class for it.
        return css ? String(css) : undefined;
    }

    /** Names for style sheets: the style's own, and those of the conditional styles that apply now. */
    getClassNames(flowContext: FlowContext): string[] {
        // Evaluated once, because the same text decides whether there is a dynamic class and what
        // it is called.
        const css = this.getDynamicCss(flowContext);
        return [...this.classNames, ...this.getConditionalClassNames(flowContext), ...(css ? [getDynamicClassName(css)] : [])];
    }

    static override classInfo: ClassInfo<Style> = makeClassInfo({
        defaultValue: {},
        icon: 'material:format_color_fill',
        isPropertyMenuSupported: true,
        showTreeCollapseIcon: 'has-children',
        // Those of widgets have no names, but widgets have several.
        label: style => style.name || (isInWidget(style) ? humanizePropertyName(getParent(style) as QelObject, getKey(style)!) : 'Style'),
        propertiesPanelLabel: ({ name }) => `Project style: ${name}`,
        properties: [
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, uniqueInProject: true, propertyGridGroup: 'general', hideInPropertyGrid: isInWidget, disabled: isDashboard },
            { name: 'name', type: PropertyType.String, unique: true, uniqueInProject: true, propertyGridGroup: 'general', hideInPropertyGrid: isInWidget },
            { name: 'description', type: PropertyType.MultilineText, propertyGridGroup: 'general', hideInPropertyGrid: isInWidget },
            {
                name: 'useStyle',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allStyles',
                propertyMenu: useStylePropertyMenu,
                propertyGridGroup: 'style'
            },
            { name: 'conditionalStyles', type: PropertyType.Array, typeClass: ConditionalStyle, enumerable: false, propertyGridGroup: 'style', disabled: style => !isDashboard(style) },
            { name: 'alwaysBuild', type: PropertyType.Boolean, propertyGridGroup: 'general', hideInPropertyGrid: isInWidget, disabled: isDashboard },
            ...styleAttributes,
            { name: 'css', type: PropertyType.CSS, displayName: 'Additional CSS', propertyGridGroup: 'style', disabled: style => !isDashboard(style) },
            dynamicCssProperty,
            { name: 'childStyles', type: PropertyType.Array, typeClass: 'Style', hideInPropertyGrid: true }
        ],
        beforeLoadHook: (_style, json) => convertOldStyle(json),
        // Asks for untranslated values, so the name of a project colour arrives here and not the
        // colour it stands for in the theme.
        getInheritedValue: (style, name) => style.getInheritedValue(name, false),
        newItem: list => newItemWithName(list, Style, { title: 'New Style', field: 'name', validators: [validators.invalidCharacters('.')], backdrop: 'static' }),
        check: checkStyle
    });
}
registerClass('Style', Style);
// The texts have to match the names of the getters above, so renaming a getter means changing
// these lists too.
cacheGetters(Style, ['cssDeclarations', 'classNames', 'cssPreview', 'fontObject']);
cacheGetters(Style, ['borderSizeRect', 'paddingRect', 'marginRect', 'borderRadiusSpec'], { isKept: true });

/**
 * Relies on getKey giving a key for a style that a property holds directly, and undefined for an
 * item of a list. Nested styles therefore count as outside a widget.
 */
function isInWidget(style: Style): boolean {
    return getKey(style) !== undefined;
}

function isDashboard(style: Style): boolean {
    return !isNotDashboardProject(style);
}

/**
 * Changes the JSON in place, turning older fields into the texts that the class declares.
 */
function convertOldStyle(json: JsonObject): void {
    const { paddingHorizontal, paddingVertical } = json;
    if (paddingHorizontal !== undefined || paddingVertical !== undefined) {
        // A missing half counts as 0, so a vertical padding of 4 alone becomes "4 0", while 5 and
        // 5 become the single "5". The vertical value comes first, as in CSS.
        const [vertical, horizontal] = [paddingVertical ?? 0, paddingHorizontal ?? 0];
        json.padding = vertical === horizontal ? String(vertical) : `${vertical} ${horizontal}`;
        delete json.paddingHorizontal;
        delete json.paddingVertical;
    }
    // A number such as 8 becomes "8", because the attribute is a text that getRadiusSpec takes
    // apart.
    if (typeof json.borderRadius === 'number') json.borderRadius = String(json.borderRadius);
}

/** The expressions inside the styles of an object, as properties of the object: "style.conditionalStyles[0].condition". */
export function getAdditionalStyleFlowProperties(object: QelObject): PropertyInfo[] {
    return getClassInfo(object).properties.flatMap(info => {
        // Looks only at properties that hold a single object. An absent value or an object of
        // another class fails the instanceof test and adds nothing.
        const style = info.type === PropertyType.Object ? valueOf(object, info) : undefined;
        if (!(style instanceof Style)) return [];
        // Each entry gives a property, even with an empty condition, and its index is the one that
        // getConditionalClassNames uses.
        const conditions = style.conditionalStyles.map((_, index) => ({
            ...conditionalStyleConditionProperty,
            name: `${info.name}.conditionalStyles[${index}].condition`
        }));
        // The CSS expression is listed only if there is one, just as getDynamicCss evaluates
        // nothing without it.
        return [...conditions, ...(style.dynamicCSS ? [{ ...dynamicCssProperty, name: `${info.name}.dynamicCSS` }] : [])];
    });
}

