/*
 * Describes what a project's build can be told: the variants to build, the files to write from
 * templates, and options for export and generated code. The classes hold little logic themselves;
 * tables of properties say how each value is edited and when it is disabled, and those rules reach
 * the project's type through the object they are given. When a project is loaded, a hook works on
 * the raw JSON first, filling in absent options and carrying two older font keys over to the
 * present ones. The rules and the editor entries can therefore count on the export modes having a
 * value.
 */
import { takeKey } from '../../file/take-key.ts';
import type { Message } from '../../model/message.ts';
import { propertyInvalidValueMessage } from '../../messages/property-messages.ts';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../../model/class-info.ts';
import { registerClass } from '../../model/class-registry.ts';
import { PropertyType } from '../../model/property-type.ts';
import { QelObject } from '../../model/qel-object.ts';
import { newItemWithName } from '../new-item.ts';
import { getProject } from '../project-helpers.ts';
import { isLVGLProject, isNotLVGLProject, isNotV1Project } from '../project-types.ts';

/**
 * Merges an entry into the shared interface, so that this path is typed as a list of build
 * configurations. It exists for the type checker and does nothing at run time.
 */
declare module '../../model/collections.ts' {
    interface Collections {
        'settings/build/configurations': BuildConfiguration;
    }
}

/** One variant in which a project can be built. */
export class BuildConfiguration extends QelObject {
    /**
     * `declare` states a type without creating a field. An ordinary field declaration could be
     * initialised to undefined after the base constructor has run and so wipe out a value set
     * there.
     */
    declare name: string;
    declare description?: string;
    /** JSON text. */
    declare properties?: string;
    declare screenOrientation?: 'landscape' | 'portrait';

    static override classInfo: ClassInfo<BuildConfiguration> = makeClassInfo({
        label: configuration => configuration.name,
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'properties', type: PropertyType.JSON },
            {
                name: 'screenOrientation',
                type: PropertyType.Enum,
                enumItems: [{ id: 'landscape' }, { id: 'portrait' }],
                disabled: isNotV1Project
            }
        ],
        newItem: list => newItemWithName(list, BuildConfiguration, { title: 'New Configuration', field: 'name' }),
        check: checkConfiguration
    });
}
registerClass('BuildConfiguration', BuildConfiguration);

/**
 * Parses the text for the sake of the error alone and drops the result. Absent or empty text
 * passes, and so does any valid JSON, even a bare `5`; `{a: 1}` gives a message because its key
 * has no quotes.
 */
function checkConfiguration(configuration: BuildConfiguration, messages: Message[]): void {
    if (!configuration.properties) return;
    try {
        JSON.parse(configuration.properties);
    } catch {
        messages.push(propertyInvalidValueMessage(configuration, 'properties'));
    }
}

/** A file that a build writes from a template. */
export class BuildFile extends QelObject {
    declare fileName: string;
    declare description?: string;
    declare template: string;

    static override classInfo: ClassInfo<BuildFile> = makeClassInfo({
        label: file => file.fileName,
        properties: [
            { name: 'fileName', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'template', type: PropertyType.String, hideInPropertyGrid: true }
        ],
        // A new file starts with an empty template, so `template` is a string from the beginning,
        // as its type promises.
        newItem: list => newItemWithName(list, BuildFile, { title: 'New File', field: 'fileName', isFile: true }, { template: '' })
    });
}
registerClass('BuildFile', BuildFile);

/**
 * This list and the two rules after it have to stand above `Build`: its static table reads them
 * while the class is being set up, and a `const` can't be read before its line has run. The
 * function declarations further down are hoisted and may stay below.
 */
const EXPORT_MODES = [
    { id: 'source', label: 'Source code' },
    { id: 'binary', label: 'Binary' }
];
/**
 * False just for an LVGL project with flow support. The traits are not looked up for other
 * projects, because the first test already decides.
 */
const isNotQelFramework = (build: Build) => isNotLVGLProject(build) || !getProject(build).projectTypeTraits.hasFlowSupport;
/**
 * Also true while the switch for generated source code is off. In an LVGL project with flows and
 * the switch off, the switch itself can be edited, but compression, queue size and stack size
 * can't.
 */
const isNotQelFrameworkSource = (build: Build) => isNotQelFramework(build) || !build.generateSourceCodeForQelFramework;

/** What a build writes, and where. */
export class Build extends QelObject {
    declare configurations: BuildConfiguration[];
    declare files: BuildFile[];
    declare destinationFolder?: string;
    declare separateFolderForImagesAndFonts: boolean;
    declare imageExportMode: 'source' | 'binary';
    declare fontExportMode: 'source' | 'binary';
    declare fileSystemPath: string;
    declare lvglInclude: string;
    declare screensLifetimeSupport: boolean;
    declare useDockerDesktop: boolean;
    declare generateSourceCodeForQelFramework: boolean;
    declare compressFlowDefinition: boolean;
    declare executionQueueSize: number;
    declare expressionEvaluatorStackSize: number;

    static override classInfo: ClassInfo<Build> = makeClassInfo({
        label: () => 'Build',
        defaultValue: {},
        properties: [
            {
                name: 'configurations',
                type: PropertyType.Array,
                typeClass: BuildConfiguration,
                hideInPropertyGrid: true,
                showOnlyChildrenInTree: false,
                // LVGL projects leave the configurations out, whereas the list of files has no
                // such condition.
                enumerable: build => !isLVGLProject(build)
            },
            {
                name: 'files',
                type: PropertyType.Array,
                typeClass: BuildFile,
                hideInPropertyGrid: true,
                showOnlyChildrenInTree: false
            },
            { name: 'destinationFolder', type: PropertyType.RelativeFolder },
            lvglSwitch('separateFolderForImagesAndFonts', 'Store image and font files in a separate folder'),
            exportMode('imageExportMode'),
            exportMode('fontExportMode'),
            {
                name: 'fileSystemPath',
                type: PropertyType.String,
                // The path matters as soon as one kind of asset is exported as binary: images
                // `binary` with fonts `source` keeps it enabled, and `source` for both disables
                // it.
                disabled: build =>
                    isNotLVGLProject(build) || (build.imageExportMode === 'source' && build.fontExportMode === 'source')
            },
            { name: 'lvglInclude', type: PropertyType.String, displayName: 'LVGL include', disabled: isNotLVGLProject },
            lvglSwitch('screensLifetimeSupport'),
            lvglSwitch('useDockerDesktop', 'Use Docker Desktop for full simulator'),
            {
                name: 'generateSourceCodeForQelFramework',
                type: PropertyType.Boolean,
                displayName: 'Generate source code for QEL Flow engine (qel-framework)',
                checkboxStyleSwitch: true,
                disabled: isNotQelFramework
            },
            {
                name: 'compressFlowDefinition',
                type: PropertyType.Boolean,
                formText: 'Takes less flash, but more memory than it saves there: the device unpacks it when it starts.',
                checkboxStyleSwitch: true,
                disabled: isNotQelFrameworkSource
            },
            {
                name: 'executionQueueSize',
                type: PropertyType.Number,
                formText: 'More waiting steps than this end the flows with an error.',
                disabled: isNotQelFrameworkSource
            },
            {
                name: 'expressionEvaluatorStackSize',
                type: PropertyType.Number,
                formText: 'How many values an expression can hold at once. The build tells which need more.',
                disabled: isNotQelFrameworkSource
            }
        ],
        // The hook gets the JSON and not the finished object, so what it writes is loaded like any
        // value from the file.
        beforeLoadHook: (_build, json) => setBuildDefaults(json)
    });
}
registerClass('Build', Build);

/**
 * `Name` keeps the literal type of the name, so the entry still matches a field of `Build`; a
 * plain `string` would lose that link.
 */
function lvglSwitch<Name extends string>(name: Name, displayName?: string) {
    return { name, type: PropertyType.Boolean, displayName, checkboxStyleSwitch: true, disabled: isNotLVGLProject };
}

/**
 * An undefined mode can't be chosen, in line with the load hook, which gives both modes a value.
 */
function exportMode<Name extends string>(name: Name) {
    return { name, type: PropertyType.Enum, enumItems: EXPORT_MODES, enumDisallowUndefined: true, disabled: isNotLVGLProject };
}

/**
 * Changes the JSON in place. Values that the file already has are kept, except where an older font
 * key is present, which then takes precedence. For `fontsAreStoredInFilesystem: true` and
 * `fontsFilesystemPath: 'A:'` the result is fonts `binary`, images `source` and the path `A:`.
 */
function setBuildDefaults(json: JsonObject): void {
    // `||=` also replaces an empty include path. The `??=` lines below replace only null and
    // undefined, so a stored `false` or a queue size of 0 survives.
    json.lvglInclude ||= 'lvgl/lvgl.h';
    for (const key of [
        'generateSourceCodeForQelFramework',
        'compressFlowDefinition',
        'separateFolderForImagesAndFonts',
        'screensLifetimeSupport'
    ])
        json[key] ??= false;
    json.executionQueueSize ??= 1000;
    json.expressionEvaluatorStackSize ??= 20;
    json.useDockerDesktop ??= true;
    // Nothing but a literal `true` selects `binary`. With `false`, or without the key, the mode
    // stays as it is, and the default further down applies if there is none.
    if (takeKey(json, 'fontsAreStoredInFilesystem') === true) json.fontExportMode = 'binary';
    const fileSystemPath = takeKey(json, 'fontsFilesystemPath');
    // An older path overwrites one stored under the present key. A null passes this test as well
    // and is turned into an empty string by the last line.
    if (fileSystemPath !== undefined) json.fileSystemPath = fileSystemPath;
    json.imageExportMode ??= 'source';
    json.fontExportMode ??= 'source';
    json.fileSystemPath ??= '';
}
