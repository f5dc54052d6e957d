/*
 * Describes to the project model the instrument extensions that are packed from a project, and the
 * dashboards that go with them. Each class carries a classInfo with its properties, labels and
 * checks, and is registered when the module loads. One set of properties serves both SCPI and
 * other projects: forScpi and forAll decide what the property grid hides or renames, and
 * checkDefinition demands fewer values where the instrument isn't a SCPI one.
 */
import type { Message } from '../../../project/common/model/message.ts';
import { propertyInvalidValueMessage, propertyNotSetMessage, propertyNotUniqueMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, type PropertyOf } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { newItemWithName } from '../../../project/common/project/new-item.ts';
import { isNotScpiProject } from '../../../project/common/project/project-types.ts';
import { checkFile, PROJECT_FILE_FILTERS } from '../../../project/common/project/settings/file-checks.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/**
 * Merges the part into the shared interface, so project.extensionDefinitions is typed without that
 * module importing this one.
 */
declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        extensionDefinitions?: ExtensionDefinition[];
    }
}

/** A dashboard that comes with an instrument extension. */
export class UseDashboardProject extends QelObject {
    /**
     * With declare this is a type and no field, so constructing the object doesn't set the
     * property to undefined.
     */
    declare projectFilePath?: string;

    static override classInfo: ClassInfo<UseDashboardProject> = makeClassInfo({
        defaultValue: {},
        listLabel: ({ projectFilePath = '' }) => projectFilePath,
        properties: [{ name: 'projectFilePath', type: PropertyType.RelativeFile, fileFilters: PROJECT_FILE_FILTERS, isOptional: false }],
        check: (dashboard, messages) => {
            if (dashboard.projectFilePath) checkFile(dashboard, 'projectFilePath', messages);
            else messages.push(propertyNotSetMessage(dashboard, 'projectFilePath'));
        }
    });
}
// Runs as the module loads. The name is a text of its own, so renaming the class doesn't change
// it.
registerClass('UseDashboardProject', UseDashboardProject);

/** An instrument extension that is packed from the project. Its definition files, IDF and SDL, are those of instruments that speak SCPI. */
export class ExtensionDefinition extends QelObject {
    declare name: string;
    declare description?: string;
    declare doNotBuild?: boolean;
    /**
     * Decides which shortcuts are packed: without a configuration, only those that have no usedIn
     * list go along.
     */
    declare buildConfiguration?: string;
    /** Where the package is written, seen from the project. */
    declare buildFolder?: string;
    /** Names the package and the files in it. */
    declare extensionName?: string;
    /** The path of a file, or an image as a data URL. */
    declare image?: string;
    declare idn?: string;
    /** JSON text of what the extension tells about its kind of instrument. */
    declare properties?: string;
    declare idfName?: string;
    declare idfShortName?: string;
    declare idfFirmwareVersion?: string;
    /** The id of the extension. */
    declare idfGuid?: string;
    /** The version of the extension. */
    declare idfRevisionNumber?: string;
    declare idfDescription?: string;
    declare idfSupportedModels?: string;
    declare idfRevisionComments?: string;
    declare idfAuthor?: string;
    declare sdlFriendlyName?: string;
    declare useDashboardProjects: UseDashboardProject[];

    static override classInfo: ClassInfo<ExtensionDefinition> = makeClassInfo({
        defaultValue: { useDashboardProjects: [] },
        icon: 'material:extension',
        // A definition 'Scope' with doNotBuild set reads 'Scope (build disabled)'.
        listLabel: ({ name, doNotBuild }) => `${name ?? ''}${doNotBuild ? ' (build disabled)' : ''}`,
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'doNotBuild', type: PropertyType.Boolean, defaultValue: false },
            { name: 'buildConfiguration', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'settings/build/configurations' },
            { name: 'buildFolder', type: PropertyType.String },
            { name: 'extensionName', type: PropertyType.String, displayName: 'ZIDI name' },
            { name: 'image', type: PropertyType.Image },
            forScpi('idn', 'IDN'),
            { name: 'properties', type: PropertyType.JSON },
            forScpi('idfName', 'IDF name'),
            forScpi('idfShortName', 'IDF short name'),
            forScpi('idfFirmwareVersion', 'IDF firmware version'),
            forAll('idfGuid', 'IDF GUID', 'GUID', PropertyType.GUID),
            forAll('idfRevisionNumber', 'IDF revision number (extension version)', 'Extension version'),
            forAll('idfDescription', 'IDF description', 'Description'),
            forScpi('idfSupportedModels', 'IDF supported models'),
            forScpi('idfRevisionComments', 'IDF revision comments'),
            forAll('idfAuthor', 'IDF author', 'Author'),
            forScpi('sdlFriendlyName', 'SDL friendly name'),
            { name: 'useDashboardProjects', type: PropertyType.Array, typeClass: UseDashboardProject, displayName: 'Dashboard projects' }
        ],
        newItem: list => newItemWithName(list, ExtensionDefinition, { title: 'New Instrument Definition File', field: 'name', backdrop: 'static' }),
        check: checkDefinition
    });
}
registerClass('ExtensionDefinition', ExtensionDefinition);

/**
 * Picks the keys that begin with "idf" and two more, so that forScpi and forAll refuse a
 * misspelled name or another kind of property at compile time.
 */
type TextName = Extract<keyof ExtensionDefinition, `idf${string}` | 'idn' | 'sdlFriendlyName'>;

/**
 * Hides the property instead of leaving it out of the list, so it stays part of the definition.
 * The test is handed over uncalled, because its answer depends on the project of the object that
 * is shown.
 */
function forScpi(name: TextName, displayName: string): PropertyOf<ExtensionDefinition> {
    return { name, type: PropertyType.String, displayName, hideInPropertyGrid: isNotScpiProject };
}

/** Other instruments have no definition files of which it could be a part. */
function forAll(name: TextName, displayName: string, otherName: string, type = PropertyType.String): PropertyOf<ExtensionDefinition> {
    // The label is worked out per definition: idfGuid reads 'IDF GUID' in a SCPI project and
    // 'GUID' elsewhere.
    return { name, type, displayName: definition => (isNotScpiProject(definition) ? otherName : displayName) };
}

function checkDefinition(definition: ExtensionDefinition, messages: Message[]): void {
    const isScpi = getProjectStore(definition).isScpiInstrument;
    // The shorter list leaves out idn, idfName and idfShortName, which forScpi hides in projects
    // without SCPI: users can't fill in what the grid doesn't show.
    const needed = isScpi
        ? (['extensionName', 'idn', 'idfGuid', 'idfRevisionNumber', 'idfName', 'idfShortName'] as const)
        : (['extensionName', 'idfGuid', 'idfRevisionNumber'] as const);
    for (const name of needed) if (!definition[name]) messages.push(propertyNotSetMessage(definition, name));
    const others = getParent(definition) as ExtensionDefinition[];
    // The list holds the definition itself, which must not count as its own double. Absent and
    // empty ids are the same here, so two definitions without a GUID get this message beside the
    // one for the missing value.
    if (others.some(other => other !== definition && (other.idfGuid || '') === (definition.idfGuid || '')))
        messages.push(propertyNotUniqueMessage(definition, 'idfGuid'));
    // Leaves early, so a further check belongs above this line unless it concerns the JSON text.
    if (!definition.properties) return;
    try {
        // Only whether the text parses counts; the result is dropped, and any JSON value will do,
        // not just an object.
        JSON.parse(definition.properties);
    } catch {
        messages.push(propertyInvalidValueMessage(definition, 'properties'));
    }
}
