/*
 * Defines the entries by which a project names things outside itself: other projects, extensions
 * and plain files. Each class pairs a stored path or name with a list label and a check. The
 * checks report a missing value first and only otherwise look at what it refers to, adding
 * messages to the list they are given. Imports find their project through the store's manager of
 * open projects, and extensions ask the shared extension registry.
 */
import { propertyMessage, propertyNotSetMessage } from '../../messages/property-messages.ts';
import { type ClassInfo, makeClassInfo } from '../../model/class-info.ts';
import { registerClass } from '../../model/class-registry.ts';
import { PropertyType } from '../../model/property-type.ts';
import { QelObject } from '../../model/qel-object.ts';
import { projectExtensions } from '../project-extensions.ts';
import { getProject } from '../project-helpers.ts';
import type { Project } from '../project.ts';
import { ANY_FILE_FILTERS, checkFile, PROJECT_FILE_FILTERS } from './file-checks.ts';

/** Another project whose parts this one uses. */
export class ImportDirective extends QelObject {
    declare projectFilePath?: string;
    /** Stands before the names of the imported parts. */
    declare importAs?: string;
    /** A row of its own in the property grid. */
    declare customUI?: undefined;

    /** The imported project, once it is loaded. */
    get project(): Project | undefined {
        // Without a path the manager isn't asked at all. With one, the directive must already
        // belong to a project that has a store, or reading the manager throws.
        return this.projectFilePath ? getProject(this)._store!.openProjectsManager.getImportDirectiveProject(this) : undefined;
    }

    static override classInfo: ClassInfo<ImportDirective> = makeClassInfo({
        defaultValue: {},
        // The path `lib/p` imported as `p` reads `"lib/p" As p`; without `importAs` it is the bare
        // path, and with neither it is empty.
        listLabel: ({ projectFilePath = '', importAs }) => (importAs ? `"${projectFilePath}" As ${importAs}` : projectFilePath),
        nameProperty: 'importAs',
        properties: [
            { name: 'projectFilePath', type: PropertyType.RelativeFile, fileFilters: PROJECT_FILE_FILTERS, isOptional: false },
            { name: 'importAs', type: PropertyType.String, unique: true, isOptional: true },
            {
                name: 'customUI',
                type: PropertyType.Any,
                displayName: 'Actions',
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'import-directive-actions',
                // The actions need a loaded project to work on, so the row is disabled while there
                // is none.
                disabled: directive => !directive.project
            }
        ],
        check: (directive, messages) => {
            if (directive.projectFilePath) checkFile(directive, 'projectFilePath', messages);
            else messages.push(propertyNotSetMessage(directive, 'projectFilePath'));
            // The list also covers extensions named by projects that the import itself reaches,
            // each name once. The messages are attached to the path because this directive has no
            // field for extensions.
            for (const name of directive.project?.missingExtensions ?? [])
                messages.push(propertyMessage(directive, 'projectFilePath', `Extension ${name}, which this project uses, is not installed`));
        }
    });
}
registerClass('ImportDirective', ImportDirective);

/** An extension whose classes the project uses. */
export class ExtensionDirective extends QelObject {
    declare extensionName?: string;
    declare customUI?: undefined;

    /**
     * A directive without a name counts as installed. `missingExtensions` of the project relies on
     * this: it takes the name of each entry that isn't installed as present.
     */
    get isInstalled(): boolean {
        return !this.extensionName || projectExtensions().isInstalled(this.extensionName);
    }

    static override classInfo: ClassInfo<ExtensionDirective> = makeClassInfo({
        defaultValue: {},
        listLabel: ({ extensionName = '' }) => extensionName,
        properties: [
            { name: 'extensionName', type: PropertyType.String, propertyGridRowComponent: 'extension-chooser' },
            {
                name: 'customUI',
                type: PropertyType.Any,
                displayName: ' ',
                computed: true,
                skipSearch: true,
                propertyGridRowComponent: 'extension-install',
                // Installing is offered only for an extension that is named and not yet installed.
                disabled: directive => directive.isInstalled
            }
        ],
        check: (directive, messages) => {
            const { extensionName } = directive;
            // The empty name has to be tested first: `isInstalled` is true for it, so the second
            // branch would stay silent.
            if (!extensionName) messages.push(propertyNotSetMessage(directive, 'extensionName'));
            else if (!directive.isInstalled)
                messages.push(propertyMessage(directive, 'extensionName', `Extension ${extensionName} is not installed`));
        }
    });
}
registerClass('ExtensionDirective', ExtensionDirective);

/** A file that goes with the project. */
export class ResourceFile extends QelObject {
    declare filePath?: string;

    static override classInfo: ClassInfo<ResourceFile> = makeClassInfo({
        defaultValue: {},
        listLabel: ({ filePath = '' }) => filePath,
        properties: [{ name: 'filePath', type: PropertyType.RelativeFile, fileFilters: ANY_FILE_FILTERS, isOptional: false }],
        // A file that isn't set gives one message and skips the file check, which needs a path.
        check: (file, messages) => {
            if (file.filePath) checkFile(file, 'filePath', messages);
            else messages.push(propertyNotSetMessage(file, 'filePath'));
        }
    });
}
registerClass('ResourceFile', ResourceFile);
