/*
 * Defines the general settings of a project as a table of properties, many of whose rules look at
 * `projectType`, so a change of type changes which settings are open and how they are labelled. On
 * loading, `setGeneralDefaults` works on the stored JSON and settles the type first, because the
 * defaults for display size, colour format, LVGL version and commands protocol depend on it.
 * `checkGeneral` reads the object itself and adds messages to the caller's list. Some rules go
 * through `getProject`, so they need an object that already belongs to a project.
 */
import { type ClassInfo, type JsonObject, makeClassInfo, makeEnumItems, type PropertyOf } from '../../model/class-info.ts';
import { registerClass } from '../../model/class-registry.ts';
import { PropertyType } from '../../model/property-type.ts';
import { QelObject } from '../../model/qel-object.ts';
import { type Message, MessageType } from '../../model/message.ts';
import { propertyMessage } from '../../messages/property-messages.ts';
import { takeKey } from '../../file/take-key.ts';
import { getProject } from '../project-helpers.ts';
import { partsOf } from '../project-parts.ts';
import {
    isLVGLProject,
    isNotDashboardProject,
    isNotFirmwareProject,
    isNotLVGLProject,
    isQelGuiLiteProject,
    isZIDIProject,
    PROJECT_TYPE_NAMES
} from '../project-types.ts';
import { checkFile, PROJECT_FILE_FILTERS } from './file-checks.ts';
import { ExtensionDirective, ImportDirective, ResourceFile } from './directives.ts';
import { LVGL_VERSIONS } from './lvgl-version.ts';

/**
 * Returns a predicate, so that a call such as `isType('zidi')` can stand directly as a `disabled`
 * rule and is evaluated anew for the object it is given.
 */
const isType =
    (...types: string[]) =>
    (general: General) =>
        types.includes(general.projectType);
const isNotType =
    (...types: string[]) =>
    (general: General) =>
        !types.includes(general.projectType);

/**
 * Asks the project for its parts instead of testing the type, so the rules for the documentation
 * folder follow what the project really contains.
 */
const hasPart = (general: General, part: 'scpi' | 'instrumentCommands') => Boolean(partsOf(getProject(general))[part]);
/**
 * Dashboards are named apart because `flowSupport` is disabled for them in the table below, so the
 * flag alone would not tell.
 */
const hasHiddenLines = (general: General) => Boolean(general.flowSupport) || general.projectType === 'dashboard';

/**
 * Resource projects choose from these, the other types from `PROJECT_VERSIONS`. Both are stored in
 * `projectVersion`, so 'v3' reads as '1.8 or newer' in a resource project and as plain 'v3'
 * elsewhere.
 */
const FIRMWARE_VERSIONS = makeEnumItems({ v2: '1.7.X or older', v3: '1.8 or newer' });
const PROJECT_VERSIONS = makeEnumItems({ v1: 'v1', v2: 'v2', v3: 'v3' });

/** What a project is and for whom: its type, its display and how it presents itself. */
export class General extends QelObject {
    /**
     * `declare` emits no field, so nothing here gives a property a value. For loaded projects the
     * defaults come from `setGeneralDefaults`; a new property that needs one must get it there.
     */
    declare projectType: string;
    declare projectVersion: string;
    declare commandsProtocol?: 'SCPI' | 'PROPRIETARY';
    declare lvglVersion?: string;
    declare commandsDocFolder?: string;
    declare masterProject?: string;
    declare extensions: ExtensionDirective[];
    declare imports: ImportDirective[];
    declare displayWidth?: number;
    declare displayHeight?: number;
    declare circularDisplay?: boolean;
    declare displayBorderRadius: number;
    declare darkTheme?: boolean;
    declare colorBpp: string;
    declare bitmapColorFormat: 'RGB' | 'BGR';
    declare flowSupport?: boolean;
    declare hiddenWidgetLines: 'visible' | 'dimmed' | 'hidden';
    /**
     * A percentage that may be held as text: the default set on loading is the string '20', so
     * convert it before calculating.
     */
    declare dimmedLinesOpacity: string | number;
    declare embedBitmaps: boolean;
    declare embedFonts: boolean;
    declare cacheFonts: boolean;
    declare defaultStyleForUserWidgetInEditor?: string;
    declare title?: string;
    declare icon?: string;
    declare description?: string;
    declare image?: string;
    declare keywords?: string;
    declare targetPlatform?: string;
    declare targetPlatformLink?: string;
    declare author?: string;
    declare authorLink?: string;
    declare minBrivonVersion?: string;
    declare resourceFiles: ResourceFile[];

    static override classInfo: ClassInfo<General> = makeClassInfo({
        label: () => 'General',
        defaultValue: {},
        properties: [
            {
                name: 'projectType',
                type: PropertyType.Enum,
                // No project becomes a lite one later.
                enumItems: ({ projectType }) => makeEnumItems(PROJECT_TYPE_NAMES).filter(({ id }) => id !== 'qel-gui-lite' || projectType === id),
                readOnlyInPropertyGrid: isNotType('undefined')
            },
            {
                name: 'projectVersion',
                type: PropertyType.Enum,
                displayName: general => (general.projectType === 'resource' ? 'Target Zarbo firmware' : 'Project version'),
                enumItems: general => (general.projectType === 'resource' ? FIRMWARE_VERSIONS : PROJECT_VERSIONS),
                // A project of another type can still change its version while it is on 'v1' or
                // 'v2'; once it is 'v3' the choice is closed. For 'undefined' and 'resource' it
                // stays open.
                disabled: general => isNotType('undefined', 'resource')(general) && general.projectVersion === 'v3'
            },
            {
                name: 'commandsProtocol',
                type: PropertyType.Enum,
                enumItems: makeEnumItems({ SCPI: 'SCPI', PROPRIETARY: 'Proprietary' }),
                enumDisallowUndefined: true,
                readOnlyInPropertyGrid: true,
                disabled: isNotType('zidi', 'firmware')
            },
            {
                name: 'lvglVersion',
                type: PropertyType.Enum,
                displayName: 'LVGL version',
                enumItems: LVGL_VERSIONS.map(id => ({ id, label: id })),
                enumDisallowUndefined: true,
                disabled: isNotType('lvgl')
            },
            {
                name: 'commandsDocFolder',
                type: PropertyType.RelativeFolder,
                // With both parts present the SCPI label wins; the folder is disabled only when
                // the project has neither.
                displayName: general => (hasPart(general, 'scpi') ? 'SCPI documentation folder' : 'Commands documentation folder'),
                disabled: general => !hasPart(general, 'scpi') && !hasPart(general, 'instrumentCommands')
            },
            {
                name: 'masterProject',
                type: PropertyType.RelativeFile,
                fileFilters: PROJECT_FILE_FILTERS,
                disabled: isNotType('resource', 'applet', 'firmware')
            },
            {
                name: 'extensions',
                type: PropertyType.Array,
                typeClass: ExtensionDirective,
                enumerable: false,
                formText:
                    "After adding an extension, you need to reload the project to see the changes. To reload the project select 'Reload Project' from the 'File' menu.",
                disabled: isZIDIProject
            },
            {
                name: 'imports',
                type: PropertyType.Array,
                typeClass: ImportDirective,
                // This asks the project for its `masterProject`, not this object's property of the
                // same name, which holds the path of a file.
                disabled: general => Boolean(getProject(general).masterProject) || isType('applet', 'zidi')(general)
            },
            ...displayProperties(),
            {
                name: 'flowSupport',
                type: PropertyType.Boolean,
                checkboxStyleSwitch: true,
                disabled: isNotType('firmware', 'firmware-module', 'lvgl')
            },
            {
                name: 'hiddenWidgetLines',
                type: PropertyType.Enum,
                enumItems: makeEnumItems({ visible: 'Fully visible', dimmed: 'Dimmed', hidden: 'Hidden' }),
                enumDisallowUndefined: true,
                disabled: general => !hasHiddenLines(general)
            },
            {
                name: 'dimmedLinesOpacity',
                type: PropertyType.Number,
                displayName: 'Dimmed lines opacity (%)',
                // Needs both: lines that can be hidden at all, and the choice to dim them. With
                // 'visible' or 'hidden' there is no opacity to set.
                disabled: general => !hasHiddenLines(general) || general.hiddenWidgetLines !== 'dimmed'
            },
            {
                name: 'embedBitmaps',
                type: PropertyType.Boolean,
                displayName: 'Embed bitmaps inside qel-project file',
                checkboxStyleSwitch: true,
                disabled: isQelGuiLiteProject
            },
            {
                name: 'embedFonts',
                type: PropertyType.Boolean,
                displayName: 'Embed fonts inside qel-project file',
                checkboxStyleSwitch: true,
                disabled: isNotType('lvgl')
            },
            {
                name: 'cacheFonts',
                type: PropertyType.Boolean,
                displayName: 'Cache font definitions',
                checkboxStyleSwitch: true,
                disabled: isNotType('lvgl')
            },
            {
                name: 'defaultStyleForUserWidgetInEditor',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allStyles',
                disabled: isLVGLProject
            },
            ...presentationProperties(),
            {
                name: 'resourceFiles',
                type: PropertyType.Array,
                typeClass: ResourceFile,
                enumerable: false,
                disabled: isType('zidi')
            }
        ],
        // Runs on the JSON before it is loaded, so old keys can still be renamed and old values
        // replaced.
        beforeLoadHook: (_general, json) => setGeneralDefaults(json),
        check: checkGeneral
    });
}
registerClass('General', General);

/**
 * Must stay a function declaration, as must `presentationProperties`: the static `classInfo` above
 * calls both while the module is being evaluated, when a `const` this far down would not be
 * initialised yet.
 */
function displayProperties(): PropertyOf<General>[] {
    const hasNoDisplaySize = (general: General) => !getProject(general).projectTypeTraits.hasDisplaySizeProperty;
    // The smallest devices have colours of one form, and no bitmaps.
    const hasNoColorFormat = (general: General) => isNotFirmwareProject(general) || isQelGuiLiteProject(general);
    return [
        { name: 'displayWidth', type: PropertyType.Number, disabled: hasNoDisplaySize },
        { name: 'displayHeight', type: PropertyType.Number, disabled: hasNoDisplaySize },
        { name: 'circularDisplay', type: PropertyType.Boolean, checkboxStyleSwitch: true, disabled: isNotLVGLProject },
        {
            name: 'displayBorderRadius',
            type: PropertyType.Number,
            // A circular display leaves no corner radius to choose, so this closes as soon as
            // `circularDisplay` is on.
            disabled: general => isNotLVGLProject(general) || Boolean(general.circularDisplay)
        },
        { name: 'darkTheme', type: PropertyType.Boolean, checkboxStyleSwitch: true, disabled: isNotLVGLProject },
        {
            name: 'colorBpp',
            type: PropertyType.Enum,
            displayName: 'Color BPP',
            enumItems: makeEnumItems({ 16: '16 bit', 32: '32 bit' }),
            disabled: hasNoColorFormat
        },
        {
            name: 'bitmapColorFormat',
            type: PropertyType.Enum,
            enumItems: [{ id: 'RGB' }, { id: 'BGR' }],
            disabled: hasNoColorFormat
        }
    ];
}

function presentationProperties(): PropertyOf<General>[] {
    // Shared by `targetPlatform` and `targetPlatformLink`, so that both labels change together:
    // 'Target instrument' and 'Target instrument link' for 'zidi'.
    const target = (general: General) => (general.projectType === 'zidi' ? 'Target instrument' : 'Target platform');
    return [
        { name: 'title', type: PropertyType.String, disabled: isNotDashboardProject },
        { name: 'icon', type: PropertyType.Image, embeddedImage: true, disabled: isNotDashboardProject },
        { name: 'description', type: PropertyType.MultilineText },
        { name: 'image', type: PropertyType.Image, embeddedImage: true },
        { name: 'keywords', type: PropertyType.String },
        { name: 'targetPlatform', type: PropertyType.MultilineText, displayName: target },
        { name: 'targetPlatformLink', type: PropertyType.String, displayName: general => `${target(general)} link` },
        { name: 'author', type: PropertyType.String },
        { name: 'authorLink', type: PropertyType.String },
        { name: 'minBrivonVersion', type: PropertyType.String, displayName: 'Min. brivon version' }
    ];
}

/** Brings the settings of older files up to date, and names what a file leaves open. */
function setGeneralDefaults(json: JsonObject): void {
    // Taken whether or not the type is known; its value matters only further down, where a missing
    // type is worked out.
    const namespace = takeKey(json, 'namespace');
    // Comes before the tests below, so that a former 'master' also receives the firmware defaults
    // for size and protocol.
    if (json.projectType === 'master') json.projectType = 'firmware';
    if (!json.projectType) {
        // A 'v1' file without a type becomes firmware even if it names a master project or a
        // namespace.
        if (json.projectVersion === 'v1') json.projectType = 'firmware';
        else {
            json.projectVersion ??= 'v3';
            // The master project outranks the namespace: a file with both becomes 'resource', one
            // with only a namespace 'firmware-module', one with neither 'firmware'.
            json.projectType = json.masterProject ? 'resource' : namespace ? 'firmware-module' : 'firmware';
        }
    }
    // Reaches files that state a type but no version, which skip the block above.
    json.projectVersion ??= 'v3';
    // Width and height are filled in separately, and only when null or undefined: a file with just
    // a width of 800 ends up as 800 by 272, and a stored 0 stays 0.
    if (json.projectType === 'firmware') {
        json.displayWidth ??= 480;
        json.displayHeight ??= 272;
    }
    if (json.projectType === 'lvgl') json.lvglVersion = lvglVersionOf(json.lvglVersion);
    json.colorBpp ??= '16';
    // The older key `colorFormat` wins over a stored `bitmapColorFormat`. The computed value comes
    // last and needs the type settled above.
    json.bitmapColorFormat = takeKey(json, 'colorFormat') ?? json.bitmapColorFormat ?? usualBitmapColorFormat(json);
    const scpiDocFolder = takeKey(json, 'scpiDocFolder');
    // The older key counts only when `commandsDocFolder` is absent, the reverse of the order used
    // for the colour format.
    json.commandsDocFolder ??= scpiDocFolder;
    if (json.projectType === 'zidi' || json.projectType === 'firmware') json.commandsProtocol ??= 'SCPI';
    json.displayBorderRadius ??= 0;
    json.hiddenWidgetLines ??= 'dimmed';
    json.dimmedLinesOpacity ??= '20';
    json.embedBitmaps ??= true;
    json.embedFonts ??= true;
    json.cacheFonts ??= false;
}

/**
 * Maps the short older versions to ids in `LVGL_VERSIONS`: '8.3' or nothing gives '8.4.0', '9.0'
 * gives '9.2.2'. Any other text, such as '9.4.0', passes through unchanged and is not checked
 * against the list.
 */
function lvglVersionOf(stored: string | undefined): string {
    if (!stored || stored === '8.3') return '8.4.0';
    return stored === '9.0' ? '9.2.2' : stored;
}

/**
 * LVGL gives 'BGR' with or without flows. The four firmware types give 'BGR' without flows and
 * 'RGB' with them; any other type, such as 'dashboard', gives 'RGB'.
 */
function usualBitmapColorFormat({ projectType, flowSupport }: JsonObject): string {
    if (projectType === 'lvgl') return 'BGR';
    const isFirmware = ['firmware', 'firmware-module', 'resource', 'applet'].includes(projectType);
    return isFirmware && !flowSupport ? 'BGR' : 'RGB';
}

function checkGeneral(general: General, messages: Message[]): void {
    // The test for a path satisfies the precondition of `checkFile`. It stands before the early
    // return below, so a missing master file is reported for any type of project.
    if (general.masterProject) checkFile(general, 'masterProject', messages);
    const { isFirmware, hasFlowSupport } = getProject(general).projectTypeTraits;
    if (!isFirmware || !hasFlowSupport) return;
    for (const name of ['displayWidth', 'displayHeight'] as const) {
        const size = general[name];
        // An undefined size passes; otherwise both ends are included, so 1 and 1280 pass while 0
        // and 1281 are reported. Each dimension gets its own message.
        if (size === undefined || (size >= 1 && size <= 1280)) continue;
        const text = `${name === 'displayWidth' ? 'Display width' : 'Display height'} must be between 1 and 1280 `;
        messages.push(propertyMessage(general, name, text, MessageType.ERROR));
    }
}
