import type { Message } from '../messages/message.ts';
import type { ProjectStore } from '../store/project-store.ts';
import type { PropertyType } from './property-type.ts';
import type { QelObject, QelObjectClass } from './qel-object.ts';

/*
 * The two records by which a class of project objects describes itself. Loading, saving, checks, search, copying, undo
 * and the property grid read nothing else. docs/project-classes.md shows a whole class.
 *
 * An area that needs a further key adds it where it is read:
 *     declare module '../../project/common/model/class-info.ts' { interface PropertyInfo<T> { lvglStyleProp?: … } }
 */

/** A function that takes the object itself; written so that the record of a subclass fits where its base's is expected. */
export type Hook<Arguments extends unknown[], Result> = { hook(...args: Arguments): Result }['hook'];

/** A fixed value, or a rule that answers it for one object. */
export type Rule<T, Result> = Result | Hook<[object: T, propertyInfo: PropertyInfo], Result>;

export interface EnumItem {
    id: string | number;
    label?: string;
}

export type FlowProperty = 'input' | 'assignable' | 'template-literal' | 'scpi-template-literal';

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
    /** What a new object gets. A file that lacks the key stays without it. */
    defaultValue?: unknown;
    /** An Object or Array property that may be absent; others are created when a file lacks them. */
    isOptional?: Rule<T, boolean>;
    /** Derived by the class: never loaded, saved or updated. */
    computed?: boolean;
    /** Computed, yet an update may set it. */
    modifiable?: boolean;
    /** Read with a whole project only, not from a clipboard or a template. */
    computedIfNotLoadProject?: boolean;
    /** Whether an Object or Array property counts as a child in trees; absent: it does. */
    enumerable?: Rule<T, boolean>;
    /** Differs among siblings; kept so when objects are added. */
    unique?: boolean;
    uniqueIdentifier?: boolean;
    /**
     * Differs among all objects of the class in the project; kept so when objects are added. "inside": also when they are added
     * as a part of other objects.
     */
    uniqueInProject?: 'itself' | 'inside';
    /** The property names an object of this collection, such as "variables/globalVariables". */
    referencedObjectCollectionPath?: string;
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
    /** Checks an Array property as a whole. */
    check?: Hook<[list: QelObject[], messages: Message[]], void>;
    isFlowPropertyBuildable?: Hook<[object: T, propertyInfo: PropertyInfo], boolean>;
    inheritable?: boolean;
    nonInheritable?: boolean;
    /** The registered key of the property's own menu. */
    propertyMenu?: string;
    /** The values inside a record that search shall look at one by one. */
    visitProperty?: Hook<[object: T], QelObject[]>;

    /** The text is an expression or holds expressions. */
    flowProperty?: FlowProperty | Hook<[object: T], FlowProperty | undefined>;
    /** The value type that the expression yields. */
    expressionType?: string;
    /** The type that the object declares for the value of the expression; keys of records in the text name its fields. */
    declaredType?: Hook<[object: T], string | undefined>;
    expressionIsConstant?: boolean;
    /** The text names a value type, such as "array:struct:Point". */
    isValueType?: boolean;

    enumItems?: EnumItem[] | Hook<[object: T], EnumItem[]>;
    enumDisallowUndefined?: boolean;
    /** Views are named by the key under which the page registers them. */
    propertyGridGroup?: string;
    propertyGridRowComponent?: string;
    propertyGridColumnComponent?: string;
    propertyGridFullRowComponent?: string;
    checkboxStyleSwitch?: boolean;
    formText?: Rule<T, string | undefined>;
    inputPlaceholder?: Rule<T, string>;
    monospaceFont?: boolean;
    disableSpellcheck?: boolean;
    fileFilters?: { name: string; extensions: string[] }[];
    embeddedImage?: boolean;
    partOfNavigation?: boolean;
}

export interface ClassInfo<T = any> {
    /** In the order in which they are loaded, checked, searched and shown. */
    properties: PropertyInfo<T>[];
    /** The order of keys in the project file, where it differs from that of `properties`; unnamed ones follow. */
    fileKeys?: string[];
    /** The JSON of a new object, and of a missing Object property that isn't optional. */
    defaultValue?: Record<string, unknown>;
    /** Set by `makeDerivedClassInfo`. */
    parentClassInfo?: ClassInfo;

    /** Picks the class for a value that was declared as this one. No answer: the value is kept as it was read. */
    getClass?(store: ProjectStore, json: JsonObject, declaredClass: QelObjectClass): QelObjectClass | undefined;
    /** Brings older JSON up to date before it is read. A key that is moved must be deleted, or it is kept. */
    beforeLoadHook?(object: T, json: JsonObject, project: QelObject | undefined): void;
    afterLoadHook?(object: T, project: QelObject | undefined): void;
    /** Such an object is a flow: older files name the ends of its connection lines by ids of their own. */
    isFlow?: boolean;
    /** Renames what the object holds of other objects' ids after a load or a copy. */
    rewire?(object: T, ids: IdChanges): void;

    check?(object: T, messages: Message[]): void;
    /** Runs before an update; further commands join the same undo step. */
    updateObjectValueHook?(object: T, values: Record<string, unknown>): void;
    /** Runs before the object is put into the list; what it updates joins the same undo step. */
    addObjectHook?(object: T, parent: QelObject[]): void;
    /** Removes what refers to the object. With a drop place the object is only being moved. */
    deleteObjectRefHook?(object: T, options?: { dropPlace?: unknown }): void;
    /** False keeps the object out of a deletion of several. */
    deleteObjectFilterHook?(object: T): boolean;
    newItem?(parent: QelObject[]): Promise<QelObject | undefined>;
    pasteItemHook?(target: QelObject | QelObject[], clipboard: unknown): QelObject | undefined;
    findPastePlaceInside?(
        object: T,
        pastedClass: ClassInfo,
        isSingleObject: boolean
    ): QelObject | QelObject[] | PropertyInfo | undefined;
    objectsToClipboardData?(objects: T[]): string;
    onAfterPaste?(object: T, target: QelObject | QelObject[] | undefined): void;

    label?(object: T): string;
    listLabel?(object: T, isCollapsed: boolean): string;
    /** The name of an icon, such as "material:settings". */
    icon?: string;
    getIcon?(object: T | undefined, componentClass: unknown, store: ProjectStore): string | undefined;
    propertiesPanelLabel?(object: T): string;
    getPropertyDisplayName?(object: T, key: string): string;
    getInheritedValue?(object: T, propertyName: string): InheritedValue | undefined;
    isPropertyMenuSupported?: boolean;
    extendContextMenu?(object: T, context: unknown, objects: QelObject[], menuItems: unknown[], isEditable: boolean): void;
    showTreeCollapseIcon?: 'always' | 'never' | 'has-children';

    isSelectable?(object: T): boolean;
    isMoveable?(object: T): boolean;
    showSelectedObjectsParent?(object: T): boolean;
    getRect?(object: T): ObjectRect;
    setRect?(object: T, rect: Partial<ObjectRect>): void;
    getResizeHandlers?(object: T): { x: number; y: number; type: string }[] | undefined;
    open?(object: T): void;

    /** Further properties that are built into the flow data. */
    getAdditionalFlowProperties?(object: T): PropertyInfo[];
    lvgl?: LvglClassInfo | Hook<[object: T | QelObject, project: QelObject], LvglClassInfo>;

    /** The part of the project in which the object's name is known; absent: all of it. */
    referencedWithin?(object: T): QelObject | undefined;
    /** An object that stands for another project; references are asked of that project. */
    getImportedProject?(object: T): ImportedProject | undefined;

    /** Filled by `getArrayAndObjectProperties`. */
    _arrayAndObjectProperties?: PropertyInfo[];
}

export type JsonObject = Record<string, any>;

export interface ObjectRect {
    left: number;
    top: number;
    width: number;
    height: number;
}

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
    /** The name of an input or output; those that users add are named by their ids. */
    connector(name: string): string;
    /** The name of an output that its component's load hook has renamed. */
    renamedOutput(componentId: string, output: string): string;
    /** The id of any copied object. */
    object(id: string): string;
}
