import { type ExtensionCode } from '../../../platform/browser/extensions/extension-code.ts';
import { extensionFailures, extensions, tryLoadExtensionCode } from '../../../platform/browser/extensions/extensions.ts';
import { type ExtensionDescriptor, getExtensionTitle, PROJECT_EXTENSION } from '../../../platform/common/extensions/extension-descriptor.ts';
import { validators } from '../../../base/common/validators.ts';
import { createObjectVariableType, type ObjectVariableType, objectVariableTypes } from '../../../flow/common/types/object-variable-types.ts';
import type { ActionComponentDefinition } from '../../../pages/common/actions/action-definition.ts';
import { createActionComponentClass } from '../../../pages/common/actions/define-actions.ts';
import { reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { provideProjectExtensions } from '../../../project/common/store/project-extensions.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';

/** What the code of an extension gets when a project that names it is read. */
export interface FlowExtensionContext {
    /** Adds an action to the palette. */
    registerActionComponent(definition: ActionComponentDefinition): void;
    /** Adds a type of variables that hold objects, such as connections. */
    registerObjectVariableType(name: string, type: ObjectVariableType): void;
    showGenericDialog: typeof showGenericDialog;
    validators: Pick<typeof validators, 'required' | 'rangeInclusive'>;
}

const loaded = new Map<ExtensionDescriptor, ExtensionCode>();

const findExtension = (name: string): ExtensionDescriptor | undefined => [...extensions.values()].find(extension => extension.name === name);

/** To be awaited before a project is read: what its extensions bring must be there at once. */
export async function loadProjectExtensions(): Promise<void> {
    const ofProjects = [...extensions.values()].filter(({ extensionType }) => extensionType === PROJECT_EXTENSION);
    await Promise.all(ofProjects.map(async extension => loaded.set(extension, await tryLoadExtensionCode(extension))));
}

provideProjectExtensions({
    isInstalled: name => findExtension(name) !== undefined,
    buildImportedExtensions: project => {
        for (const { extensionName } of project.settings.general.extensions) {
            const extension = extensionName ? findExtension(extensionName) : undefined;
            if (extension) addContributions(project, extension);
        }
    }
});

/** Those of imported projects join those of the main one. An extension that fails contributes nothing. */
function addContributions(project: Project, extension: ExtensionDescriptor): void {
    const init = loaded.get(extension)?.qelFlowExtensionInit;
    const failure = extensionFailures.get(extension.id);
    if (failure) reportError(`The extension "${getExtensionTitle(extension)}" can't be used: ${failure}`);
    if (typeof init !== 'function') return;
    const classes = new Map<string, QelObjectClass>();
    const types = new Map<string, ObjectVariableType>();
    const context: FlowExtensionContext = {
        registerActionComponent(definition) {
            const name = `${extension.name}/${definition.name}`;
            classes.set(name, createActionComponentClass(definition, name).actionComponentClass);
        },
        registerObjectVariableType: (name, type) => void types.set(`${extension.name}/${name}`, createObjectVariableType(type)),
        showGenericDialog,
        validators: { required: validators.required, rangeInclusive: validators.rangeInclusive }
    };
    try {
        init.call(loaded.get(extension), context);
    } catch (error) {
        console.error(error);
        reportError(`The extension "${getExtensionTitle(extension)}" can't be used: ${(error as Error).message}`);
        return;
    }
    const store = getProjectStore(project);
    for (const [name, objectClass] of classes) store.importedActionComponentClasses.set(name, objectClass);
    store.objectVariableTypes = new Map([...(store.objectVariableTypes ?? objectVariableTypes), ...types]);
}
