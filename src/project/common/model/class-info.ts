import type { Rect } from '../../../base/common/geometry.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import type { Message } from './message.ts';
import type { CollectionPath } from './collections.ts';
import type { FieldOf, NewValues } from './new-values.ts';
import type { ObjectStore, ProjectRoot } from './object-store.ts';
import type { QelNode } from './object-tree.ts';
import type { PropertyType } from './property-type.ts';
import type { QelObject, QelObjectClass } from './qel-object.ts';

/*
 * The two records by which a class of project objects describes itself. Loading, saving, checks, search, copying, undo
 * and the property grid read nothing else. docs/project-classes.md shows a whole class.
 *
 * An area that needs a further key adds it where it is read. A function there must be a `Hook`, or no subclass fits its base:
 *     declare module '../../project/common/model/class-info.ts' {
 *         interface PropertyInfo<T> { lvglStyleProp?: string }
 *         interface ClassInfo<T> { widgetEvents?: Hook<[object: T], WidgetEvents> }
 *     }
 */

/** A function that takes the object itself; written so that the record of a subclass fits where its base's is expected. */
export type Hook<Arguments extends unknown[], Result> = { hook(...args: Arguments): Result }['hook'];

/** A fixed value, or a rule that answers it for one object. */
export type Rule<T, Result> = Result | Hook<[object: T, propertyInfo: PropertyInfo], Result>;

export interface EnumItem {
    id: string | number;
    label?: string;
    /** Given for all items: the choice is shown by it alone. */
    icon?: string;
    /** Items that follow each other with the same one stand below it. */
    group?: string;
}

/** From their ids to what the user reads. */
export const makeEnumItems = (labels: Readonly<Record<string, string>>) => Object.entries(labels).map(([id, label]) => ({ id, label }));

export type FlowProperty = 'input' | 'assignable' | 'template-literal' | 'scpi-template-literal';

/** How a value is edited, and what it names, where an expression could stand in its place. */
export type LiteralInfo = Pick<PropertyInfo, 'type' | 'enumItems' | 'referencedObjectCollectionPath' | 'enumDisallowUndefined'>;

export interface PropertyInfo<T = any> {
    /** The field's name, and its key in the project file. */
    name: string;
    type: PropertyType;
    /**
     * The class of an Object property's value or of an Array property's elements: the class, or its registered name where
     * importing it would make a ring. While no class of that name is registered the value stays the JSON that was read.
     */
    typeClass?: QelObjectClass | string;
    /** Absent: the name in words. */
    displayName?: string | Hook<[object: T], string>;
    /** What a new object gets, or what applies where nobody sets an inheritable property. A file that lacks the key stays without it. */
    defaultValue?: unknown;
    /** An Object or Array property that may be absent; others are created when a file lacks them. */
    isOptional?: Rule<T, boolean>;
    /** Derived by the class: never loaded, saved or updated. */
    computed?: boolean;
    /** Computed, yet an update may set it. @contract */
    modifiable?: boolean;
    /** How files and copies hold the value. The load hook of the class reads it. */
    toFile?(value: any): unknown;
    /** Read with a whole project only, not from a clipboard or a template. */
    computedIfNotLoadProject?: boolean;
    /** For what depends on other objects of the project: what the property holds here with the values that another state of the object has. */
    valueFrom?: Hook<[object: T, other: T], unknown>;
    /** Whether an Object or Array property counts as a child in trees; absent: it does. */
    enumerable?: Rule<T, boolean>;
    /** Differs among siblings; kept so when objects are added, and told by Checks. */
    unique?: boolean;
    uniqueIdentifier?: boolean;
    /** The objects among which it differs, where these are more than the list. */
    uniqueAmong?: Hook<[list: readonly QelObject[]], readonly QelObject[]>;
    /** Gives the value of a copy beside its original; absent: the next name or number. Those are given again when their object has gone. */
    makeUnique?(): unknown;
    /** Not every equal value is a fault: the class tells those that are. */
    isUniqueByOwnRule?: boolean;
    /** The objects of a project are found at once by what they hold here: `_objectsMap.getHolders`. */
    indexed?: boolean;
    /** Differs among all objects of the class in the project; kept so when objects are added, also as a part of others. */
    uniqueInProject?: boolean;
    /** The property names an object of this collection, such as "variables/globalVariables". */
    referencedObjectCollectionPath?: CollectionPath;
    hideInPropertyGrid?: Rule<T, boolean>;
    readOnlyInPropertyGrid?: Rule<T, boolean>;
    /** The property doesn't apply to this object: not shown, not checked, not searched. */
    disabled?: Hook<[object: T, propertyInfo: PropertyInfo], boolean>;
    /** Replaces an object on its way into this Array property. */
    interceptAddObject?: Hook<[parent: QelObject[], object: QelObject], QelObject>;
    /** The list into which an object goes that is added to this one. */
    redirectAddObject?: Hook<[parent: QelObject[], object: QelObject], QelObject[]>;
    childLabel?: Hook<[child: QelObject, label: string], string>;
    /** Elements show directly under their owner; false gives the list a node of its own. */
    showOnlyChildrenInTree?: boolean;
    skipSearch?: boolean;
    /** The documentation of components leaves the property out: of all of them, or of one kind. */
    hideInDocumentation?: 'all' | 'widget' | 'action';
    /** Checks an Array property as a whole. */
    check?: Hook<[list: QelObject[], messages: Message[]], void>;
    isFlowPropertyBuildable?: Hook<[object: T, propertyInfo: PropertyInfo], boolean>;
    inheritable?: boolean;
    /** Shown as changed and reset as an inheritable one, though no other object gives it a value. @contract */
    nonInheritable?: boolean;
    /** The entries of the property's own menu, for the objects that are being edited. */
    propertyMenu?: Hook<[objects: T[], propertyInfo: PropertyInfo], MenuEntry[]>;
    /** Lets the user choose a value in a dialog; rejects when it is cancelled. The answer goes to `updateObject`. */
    onSelect?: Hook<[object: T, propertyInfo: PropertyInfo, params?: SelectParams], Promise<Record<string, unknown>>>;
    isOnSelectAvailable?: Hook<[object: T], boolean>;
    /** The values inside a record that search shall look at one by one. */
    visitProperty?: Hook<[object: T], QelObject[]>;

    /** The text is an expression or holds expressions. */
    flowProperty?: FlowProperty | Hook<[object: T], FlowProperty | undefined>;
    /** What the property holds while `flowProperty` answers nothing. See `getPresentInfo`. */
    literal?: Hook<[object: T], LiteralInfo>;
    /** The value type that the expression yields. */
    expressionType?: string;
    /** The type that the object declares for the value of the expression; keys of records in the text name its fields. */
    declaredType?: Hook<[object: T], string | undefined>;
    /** The path of the list, such as "texts.languages", in which an object has the name that the expression gives. */
    givesNameIn?: string;
    expressionIsConstant?: boolean;
    /** The text names a value type, such as "array:struct:Point". */
    isValueType?: boolean;
    /** The text is a record that gives values to variables: `{"speed": 42}`. */
    givesVariables?: boolean;

    enumItems?: EnumItem[] | Hook<[object: T], EnumItem[]>;
    enumDisallowUndefined?: boolean;
    /** Views are named by the key under which the page registers them. */
    propertyGridGroup?: string;
    propertyGridRowComponent?: string;
    propertyGridColumnComponent?: string;
    propertyGridFullRowComponent?: string;
    checkboxStyleSwitch?: boolean;
    /** For long lists: each element is one line until the user opens it. */
    showArrayCollapsedByDefaultInPropertyGrid?: boolean;
    /** The labels of the elements tell which one it is. */
    hideElementIndexInPropertyGrid?: boolean;
    formText?: Rule<T, string | undefined>;
    inputPlaceholder?: Rule<T, string>;
    monospaceFont?: boolean;
    disableSpellcheck?: boolean;
    fileFilters?: { name: string; extensions: string[] }[];
    /** A chosen image is kept in the project; otherwise the project holds the path of its file. */
    embeddedImage?: Rule<T, boolean>;
    /** The image is shown elsewhere while the property is edited. */
    disableBitmapPreview?: boolean;
    partOfNavigation?: boolean;
}

export interface ClassInfo<T = any> {
    /** In the order in which they are loaded, checked, searched and shown. */
    properties: PropertyInfo<T>[];
    /** The order of keys in the project file, where it differs from that of `properties`; unnamed ones follow. */
    fileKeys?: string[];
    /** Observable fields that are never saved and are set directly, without a command: what a view has measured, for example. */
    transient?: string[];
    /** The JSON of a new object, and of a missing Object property that isn't optional. */
    defaultValue?: Record<string, unknown>;
    /** Set by `makeDerivedClassInfo`. */
    parentClassInfo?: ClassInfo;

    /** Picks the class for a value that was declared as this one. No answer: the value is kept as it was read. */
    getClass?(store: ObjectStore, json: JsonObject, declaredClass: QelObjectClass): QelObjectClass | undefined;
    /** Such an object stands for one of an unknown class: it keeps the whole JSON, and copies get ids of their own throughout. */
    isPlaceholder?: boolean;
    /** Brings older JSON up to date before it is read. A key that is moved must be deleted, or it is kept. */
    beforeLoadHook?(object: T, json: JsonObject, project: ProjectRoot | undefined): void;
    afterLoadHook?(object: T, project: ProjectRoot | undefined): void;
    /** Such an object is a flow: older files name the ends of its connection lines by ids of their own. */
    isFlow?: boolean;
    /** Whoever calls the flow has a connector that is named by the id of this object. */
    isParameter?: boolean;
    /** Renames what the object holds of other objects' ids after a load or a copy. */
    rewire?(object: T, ids: IdChanges): void;

    check?(object: T, messages: Message[]): void;
    /** Runs before an update; further commands join the same undo step. */
    updateObjectValueHook?(object: T, values: NewValues<T>): void;
    /** Runs before the object is put into the list, new or from elsewhere, so that it is what that list asks for; what it updates joins the same undo step. */
    addObjectHook?(object: T, parent: QelObject[]): void;
    /** Removes what refers to the object. With a drop place the object is only being moved: `movesWithin` tells whether that is still in reach. */
    deleteObjectRefHook?(object: T, options?: Move): void;
    /** Runs before that when several objects of the class go: removes in one go what would take long one by one. */
    deleteObjectsRefHook?(objects: readonly T[]): void;
    /** False keeps the object out of a deletion of several. */
    deleteObjectFilterHook?(object: T): boolean;
    newItem?(parent: QelObject[]): Promise<QelObject | undefined>;
    /** Pastes objects of the class, one or several, in a way of its own. */
    pasteItemHook?(target: QelObject | QelObject[], clipboard: ClipboardCheck): QelObject | QelObject[] | undefined;
    /** Such an object stands in no project: it only brings others along through the clipboard. */
    isEnvelope?: boolean;
    findPastePlaceInside?(
        object: T,
        pastedClass: ClassInfo,
        isSingleObject: boolean
    ): QelObject | QelObject[] | PropertyInfo | undefined;
    objectsToClipboardData?(objects: T[]): string;
    /** Takes an object or a list for the place of what is pasted, though it has no property for it. Goes with `pasteItemHook`. */
    isPastedInto?(target: QelObject | QelObject[]): boolean;
    /** Prepares objects for the list into which they are pasted. */
    beforePaste?(objects: readonly QelObject[], list: QelObject[]): void;
    /** Called once the object has its place. @contract */
    onAfterPaste?(object: T, target: QelObject | QelObject[] | undefined): void;

    label?(object: T): string;
    listLabel?(object: T, isCollapsed: boolean): string;
    /** The name of an icon, such as "material:settings". */
    icon?: string;
    /** Of an object, or of what the palette offers. */
    getIcon?(object: T | undefined, componentClass?: any, store?: ObjectStore): string | undefined;
    propertiesPanelLabel?(object: T): string;
    getPropertyDisplayName?(object: T, key: string): string;
    getInheritedValue?(object: T, propertyName: string): InheritedValue | undefined;
    isPropertyMenuSupported?: boolean;
    extendContextMenu?(object: T, context: EditingContext, objects: QelObject[], menuItems: MenuEntry[], isEditable: boolean): void;
    showTreeCollapseIcon?: 'always' | 'never' | 'has-children';

    /** Its owner can't be without it: whoever selects it gets the owner, and it is deleted only with that. */
    isInseparable?(object: T): boolean;
    /** By a press on a canvas. */
    isSelectable?(object: T): boolean;
    isMoveable?(object: T): boolean;
    showSelectedObjectsParent?(object: T): boolean;
    getRect?(object: T): ObjectRect;
    setRect?(object: T, rect: Partial<ObjectRect>): void;
    getResizeHandlers?(object: T): { x: number; y: number; type: string }[] | undefined;
    open?(object: T): void;

    /** Further properties that are built into the flow data. */
    getAdditionalFlowProperties?(object: T): PropertyInfo[];
    lvgl?: LvglClassInfo | Hook<[object: T | QelObject, project: ProjectRoot], LvglClassInfo>;

    /** The property by which others name the object; absent: `name`. */
    nameProperty?: string;
    /** The part of the project in which the object's name is known; absent: all of it. */
    referencedWithin?(object: T): QelObject | undefined;
    /** An object that stands for another project; references are asked of that project. */
    getImportedProject?(object: T): ImportedProject | undefined;

    /** Filled by `getArrayAndObjectProperties`. */
    _arrayAndObjectProperties?: PropertyInfo[];
}

/** The list or object into which something goes that is taken out of its place. */
export interface Move {
    dropPlace?: QelObject | QelObject[];
}

export type JsonObject = Record<string, any>;

/** The view in which an object's menu is opened. */
export interface EditingContext {
    selectObject(object: QelObject): void;
}

/** What a clipboard holds for a place: new objects that stand nowhere yet. */
export interface ClipboardCheck {
    serializedData: { objectClassName: string; object?: QelObject; objects?: QelObject[] };
    pastePlace: QelNode | PropertyInfo;
}

/** What the property grid hands to the dialog in which a value is chosen. */
export interface SelectParams {
    textInputSelection?: { start: number; end: number };
}

export type ObjectRect = Rect;

export interface InheritedValue {
    value: unknown;
    /** Absent when the value is the default. */
    source?: QelObject;
}

export interface LvglClassInfo {
    parts: string[] | Hook<[object: QelObject], string[]>;
    defaultFlags: string;
    oldInitFlags?: string;
    oldDefaultFlags?: string;
}

export interface ImportedProject {
    findReferencedObject(object: QelObject, collectionPath: string, name: string): QelObject | undefined;
}

/** The ids that a load or a copy has changed, as one flow sees them. Each answers its argument where nothing changed. */
export interface IdChanges {
    /** The id of an object that a connection line leaves or enters. */
    component(id: string): string;
    /** The name of an input or output; parameters of a flow have their ids for names. */
    connector(name: string): string;
    /** The name of an output that its component's load hook has renamed. */
    renamedOutput(componentId: string, output: string): string;
    /** The id of any copied object. */
    object(id: string): string;
}

/** A property that is a field of the class. Functions that make properties answer `PropertyInfo & { name: Name }`. */
export type PropertyOf<T> = PropertyInfo<T> & { name: FieldOf<T> };

/** A class record whose names and default values are those of the class's fields. */
export type ClassInfoOf<T> = Omit<ClassInfo<T>, 'properties' | 'transient' | 'defaultValue'> & {
    properties: PropertyOf<T>[];
    transient?: FieldOf<T>[];
    defaultValue?: NewValues<T>;
};

/** The record of a class that derives from `QelObject` itself. */
export function makeClassInfo<T>(classInfo: ClassInfoOf<NoInfer<T>>): ClassInfo<T> {
    return classInfo as ClassInfo<T>;
}

/** Hooks of which both the base's and the subclass's run, in this order. Any other hook of the subclass replaces the base's. */
const CHAINED = ['beforeLoadHook', 'check', 'updateObjectValueHook'] as const;

/** The record of a subclass: what it doesn't say itself comes from its base. */
export function makeDerivedClassInfo<T>(base: ClassInfo, own: Partial<ClassInfoOf<NoInfer<T>>>): ClassInfo<T> {
    const derived = own as Partial<ClassInfo<T>>;
    const result: ClassInfo<T> = {
        ...base,
        ...derived,
        properties: mergeProperties(base.properties, derived.properties ?? []),
        parentClassInfo: base
    };
    delete result._arrayAndObjectProperties;
    if (base.defaultValue && derived.defaultValue) result.defaultValue = { ...base.defaultValue, ...derived.defaultValue };
    if (base.transient && derived.transient) result.transient = [...base.transient, ...derived.transient];
    if (base.fileKeys && derived.fileKeys) result.fileKeys = [...new Set([...base.fileKeys, ...derived.fileKeys])];
    for (const name of CHAINED) {
        const first = base[name] as AnyHook | undefined;
        const second = derived[name] as AnyHook | undefined;
        if (first && second)
            Object.assign(result, {
                [name]: (...args: unknown[]) => {
                    first(...args);
                    second(...args);
                }
            });
    }
    const [baseFlow, derivedFlow] = [base.getAdditionalFlowProperties, derived.getAdditionalFlowProperties];
    if (baseFlow && derivedFlow) result.getAdditionalFlowProperties = object => [...baseFlow(object), ...derivedFlow(object)];
    return result;
}

type AnyHook = (...args: unknown[]) => void;

/** An override stays at its base's place; new properties follow. */
function mergeProperties(base: PropertyInfo[], derived: PropertyInfo[]): PropertyInfo[] {
    const overrides = new Map(derived.map(propertyInfo => [propertyInfo.name, propertyInfo]));
    const merged = base.map(propertyInfo => overrides.get(propertyInfo.name) ?? propertyInfo);
    const names = new Set(merged.map(propertyInfo => propertyInfo.name));
    return [...merged, ...derived.filter(propertyInfo => !names.has(propertyInfo.name))];
}
