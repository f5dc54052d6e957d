/*
 * Keeps the differences between project types in one family of classes and offers them as
 * predicates on any object of a project. `createProjectTypeTraits` picks the class by the
 * `projectType` setting when it is called. The predicates go from an object to the project that
 * contains it and ask that project's traits, so an object of an imported project is judged by its
 * own project's type. Flags are fixed by the class, while flow support may depend on a setting
 * that is read anew on each access.
 */
import type { PropertyInfo } from '../model/class-info.ts';
import type { QelNode } from '../model/object-tree.ts';
import { getProject } from './project-helpers.ts';
import type { Project } from './project.ts';

/** What runs a project. */
export enum RuntimeType {
    /**
     * Its value is 0, so it is falsy, unlike the other two.
     */
    NONE,
    /** The simulator over the flow engine. */
    WASM,
    /** An instrument. */
    REMOTE
}

/**
 * The keys are the values of the `projectType` setting. The first key is the string "undefined",
 * which is also what a lookup with an undefined type finds.
 */
export const PROJECT_TYPE_NAMES: Record<string, string> = {
    undefined: 'Undefined',
    firmware: 'QEL-GUI',
    'firmware-module': 'QEL-GUI Library',
    resource: 'Zarbo MicroPython Script',
    applet: 'Zarbo Applet',
    dashboard: 'Dashboard',
    lvgl: 'LVGL',
    zidi: 'ZIDI',
    'qel-gui-lite': 'QEL-GUI Lite'
};

/** What differs between project types. Ask `project.projectTypeTraits` each time; never compare type names. */
export class ProjectTypeTraits {
    /**
     * Stays -1 for a type that has no class of its own; the classes below use 1 to 8.
     */
    readonly id: number = -1;
    /**
     * The flags are declared as `boolean` because a bare `false` would give a readonly field the
     * type `false`, and no subclass could then set it to true.
     */
    readonly isFirmware: boolean = false;
    readonly isFirmwareModule: boolean = false;
    readonly isResource: boolean = false;
    readonly isApplet: boolean = false;
    readonly isDashboard: boolean = false;
    readonly isLVGL: boolean = false;
    readonly isZIDI: boolean = false;
    readonly isQelFlowLite: boolean = false;
    readonly isQelGuiLite: boolean = false;
    readonly hasDisplaySizeProperty: boolean = false;

    constructor(protected readonly project: Project) {}

    get hasFlowSupport(): boolean {
        return false;
    }

    get runtimeType(): RuntimeType {
        return RuntimeType.NONE;
    }

    /**
     * Dashboard and ZIDI projects keep this answer, whatever the variable's type.
     */
    isVariableTypeSupportedAsNative(_valueType: string): boolean {
        return false;
    }

    /**
     * An absent setting counts as off. Ask `hasFlowSupport` from outside: applets and dashboards
     * have flow support whatever is set here.
     */
    protected get flowSupportSetting(): boolean {
        return Boolean(this.project.settings.general.flowSupport);
    }
}

/**
 * Also the base of the library, script, applet and Lite types, so `isFirmware` is true for all of
 * them. Test the narrower flags first where they need other treatment.
 */
export class FirmwareProjectTypeTraits extends ProjectTypeTraits {
    override readonly id: number = 1;
    override readonly isFirmware = true;
    /**
     * Needs the wide type, since scripts and applets turn it off again.
     */
    override readonly hasDisplaySizeProperty: boolean = true;

    override get hasFlowSupport(): boolean {
        return this.flowSupportSetting;
    }

    /**
     * Goes through `hasFlowSupport` and not the setting, so a subclass that overrides that getter
     * changes this answer too.
     */
    override get runtimeType(): RuntimeType {
        return this.hasFlowSupport ? RuntimeType.WASM : RuntimeType.NONE;
    }

    override isVariableTypeSupportedAsNative(_valueType: string): boolean {
        return true;
    }
}

export class FirmwareModuleProjectTypeTraits extends FirmwareProjectTypeTraits {
    override readonly id = 2;
    override readonly isFirmwareModule = true;

    /**
     * Nothing runs a library, even if its flow support is on: `hasFlowSupport` doesn't imply a
     * runtime.
     */
    override get runtimeType(): RuntimeType {
        return RuntimeType.NONE;
    }
}

export class ResourceProjectTypeTraits extends FirmwareProjectTypeTraits {
    override readonly id = 3;
    override readonly isResource = true;
    override readonly hasDisplaySizeProperty = false;

    override get runtimeType(): RuntimeType {
        return RuntimeType.NONE;
    }

    override isVariableTypeSupportedAsNative(): boolean {
        return false;
    }
}

export class AppletProjectTypeTraits extends FirmwareProjectTypeTraits {
    override readonly id = 4;
    override readonly isApplet = true;
    override readonly hasDisplaySizeProperty = false;

    override get hasFlowSupport(): boolean {
        return true;
    }

    /**
     * The only type that runs on an instrument.
     */
    override get runtimeType(): RuntimeType {
        return RuntimeType.REMOTE;
    }

    override isVariableTypeSupportedAsNative(): boolean {
        return false;
    }
}

/**
 * Derives from the plain base, so a dashboard isn't firmware and has no display size property.
 */
export class DashboardProjectTypeTraits extends ProjectTypeTraits {
    override readonly id = 5;
    override readonly isDashboard = true;

    override get hasFlowSupport(): boolean {
        return true;
    }

    override get runtimeType(): RuntimeType {
        return RuntimeType.WASM;
    }
}

export class LVGLProjectTypeTraits extends ProjectTypeTraits {
    override readonly id = 6;
    override readonly isLVGL = true;
    override readonly hasDisplaySizeProperty = true;

    override get hasFlowSupport(): boolean {
        return this.flowSupportSetting;
    }

    /**
     * Unlike firmware, it has the simulator even when flow support is off.
     */
    override get runtimeType(): RuntimeType {
        return RuntimeType.WASM;
    }

    /**
     * Apart from the enum prefix, the whole name must match: "enum:Color" and "integer" pass,
     * "array:integer" doesn't.
     */
    override isVariableTypeSupportedAsNative(valueType: string): boolean {
        return valueType.startsWith('enum:') || ['integer', 'float', 'double', 'boolean', 'string'].includes(valueType);
    }
}

export class ZIDIProjectTypeTraits extends ProjectTypeTraits {
    override readonly id = 7;
    override readonly isZIDI = true;
}

/**
 * No other class sets these two flags, so both give the same answer for every project.
 */
export class QelGuiLiteProjectTypeTraits extends FirmwareProjectTypeTraits {
    override readonly id = 8;
    override readonly isQelFlowLite = true;
    override readonly isQelGuiLite = true;
}

/**
 * The keys must equal those of `PROJECT_TYPE_NAMES`, apart from "undefined". A type that is
 * missing here gets the base class.
 */
const TRAITS = new Map<string, new (project: Project) => ProjectTypeTraits>([
    ['firmware', FirmwareProjectTypeTraits],
    ['firmware-module', FirmwareModuleProjectTypeTraits],
    ['resource', ResourceProjectTypeTraits],
    ['applet', AppletProjectTypeTraits],
    ['dashboard', DashboardProjectTypeTraits],
    ['lvgl', LVGLProjectTypeTraits],
    ['zidi', ZIDIProjectTypeTraits],
    ['qel-gui-lite', QelGuiLiteProjectTypeTraits]
]);

export function createProjectTypeTraits(project: Project): ProjectTypeTraits {
    // An unknown type gives the base traits: no flag set, no flow support, no runtime. The
    // parentheses are needed, or `new` would be applied to `TRAITS.get` itself.
    return new (TRAITS.get(project.settings.general.projectType) ?? ProjectTypeTraits)(project);
}

/** Answers for the project that contains the object; the second argument lets each serve as a rule of a property record. */
type ProjectPredicate = (object: QelNode, propertyInfo?: PropertyInfo) => boolean;

/**
 * The project is looked up on each call of the predicate, not when the predicate is made. The
 * property record that may be passed along is ignored.
 */
const traits = (test: (traits: ProjectTypeTraits) => boolean): ProjectPredicate => object => test(getProject(object).projectTypeTraits);
const version = (test: (version: string) => boolean): ProjectPredicate => object =>
    test(getProject(object).settings.general.projectVersion);
const not =
    (predicate: ProjectPredicate): ProjectPredicate =>
    object =>
        !predicate(object);

export const isDashboardProject = traits(({ isDashboard }) => isDashboard);
/**
 * `not` takes its argument while the module loads, so a predicate must be declared above its
 * negation.
 */
export const isNotDashboardProject = not(isDashboardProject);
/**
 * Also true for applets, scripts, libraries and Lite projects, whose traits derive from the
 * firmware ones.
 */
export const isFirmwareProject = traits(({ isFirmware }) => isFirmware);
export const isNotFirmwareProject = not(isFirmwareProject);
/** @contract */
export const isFirmwareWithFlowSupportProject = traits(({ isFirmware, hasFlowSupport }) => isFirmware && hasFlowSupport);
/** @contract */
export const isAppletProject = traits(({ isApplet }) => isApplet);
/** @contract */
export const isDashboardOrApplet = traits(({ isDashboard, isApplet }) => isDashboard || isApplet);
export const hasFlowSupport = traits(traits => traits.hasFlowSupport);
export const hasNotFlowSupport = not(hasFlowSupport);
/** @contract */
export const isProjectWithFlowSupport = hasFlowSupport;
/** @contract */
export const isNotProjectWithFlowSupport = hasNotFlowSupport;
export const isV1Project = version(version => version === 'v1');
export const isNotV1Project = not(isV1Project);
/**
 * Whatever isn't exactly "v1" or "v2" counts as newer, an absent version included.
 */
export const isV3OrNewerProject = version(version => version !== 'v1' && version !== 'v2');
export const isLVGLProject = traits(({ isLVGL }) => isLVGL);
export const isNotLVGLProject = not(isLVGLProject);
export const isZIDIProject = traits(({ isZIDI }) => isZIDI);
/**
 * Asks the store and not the traits, so the object's project must have a store, or this throws.
 */
export const isNotScpiProject: ProjectPredicate = object => !getProject(object)._store!.isScpiInstrument;
export const isQelFlowLiteProject = traits(({ isQelFlowLite }) => isQelFlowLite);
export const isQelGuiLiteProject = traits(({ isQelGuiLite }) => isQelGuiLite);
