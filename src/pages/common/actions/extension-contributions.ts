import { validators } from '../../../base/common/validators.ts';
import { createObjectVariableType, type ObjectVariableType, objectVariableTypes } from '../../../flow/common/types/object-variable-types.ts';
import type { ExtensionCode } from '../../../platform/common/extensions/extension-code.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../../platform/common/extensions/extension-descriptor.ts';
import { reportError, settle } from '../../../project/common/dialogs/project-dialogs.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { type ProjectExtensions, provideProjectExtensions } from '../../../project/common/project/project-extensions.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Component } from '../components/component.ts';
import type { ActionComponentDefinition } from './action-definition.ts';
import { createActionComponentClass } from './define-actions.ts';

/** What the code of an extension gets when a project that names it is read. */
export interface FlowExtensionContext {
    /** Adds an action to the palette. */
    registerActionComponent(definition: ActionComponentDefinition): void;
    /** Adds a type of variables that hold objects, such as connections. */
    registerObjectVariableType(name: string, type: ObjectVariableType): void;
    /** Asks the user for values. Fails when he cancels. */
    showGenericDialog: (options: any) => Promise<unknown>;
    validators: Pick<typeof validators, 'required' | 'rangeInclusive'>;
}

/** The installed extensions, as whoever opens projects has them. */
export interface InstalledExtensions extends Pick<ProjectExtensions, 'load'> {
    find(name: string): ExtensionDescriptor | undefined;
    /** What the extension offers, or why it can't be used. */
    getCode(extension: ExtensionDescriptor): ExtensionCode | string;
    showGenericDialog: FlowExtensionContext['showGenericDialog'];
}

/** Lets projects use the extensions that they name. Those of imported projects join those of the main one. */
export function connectExtensions(installed: InstalledExtensions): void {
    provideProjectExtensions({
        load: installed.load,
        isInstalled: name => installed.find(name) !== undefined,
        buildImportedExtensions: project => {
            for (const { extensionName } of project.settings.general.extensions) {
                const extension = extensionName ? installed.find(extensionName) : undefined;
                if (extension) addContributions(project, extension, installed);
            }
        }
    });
}

/** An extension that fails contributes nothing. */
function addContributions(project: Project, extension: ExtensionDescriptor, { getCode, showGenericDialog }: InstalledExtensions): void {
    const classes = new Map<string, QelObjectClass>();
    const types = new Map<string, ObjectVariableType>();
    const context: FlowExtensionContext = {
        registerActionComponent(definition) {
            refuseTakenNames(definition);
            const name = `${extension.name}/${definition.name}`;
            classes.set(name, createActionComponentClass(definition, name).actionComponentClass);
        },
        registerObjectVariableType: (name, type) => void types.set(`${extension.name}/${name}`, createObjectVariableType(type)),
        showGenericDialog,
        validators: { required: validators.required, rangeInclusive: validators.rangeInclusive }
    };
    const matter = `extension ${extension.id}`;
    try {
        const code = getCode(extension);
        if (typeof code === 'string') throw new Error(code);
        const init = code['qelFlowExtensionInit'];
        if (typeof init === 'function') init.call(code, context);
        settle(matter);
    } catch (error) {
        console.error(error);
        reportError(`The extension "${getExtensionTitle(extension)}" can't be used: ${(error as Error).message}`, matter);
        return;
    }
    const store = getProjectStore(project);
    for (const [name, objectClass] of classes) store.importedActionComponentClasses.set(name, objectClass);
    store.objectVariableTypes = new Map([...(store.objectVariableTypes ?? objectVariableTypes), ...types]);
}

/** Where old files have the place of a component. */
const OLD_NAMES = ['x', 'y'];

/** What is stored under a name of all components would be taken for that when the project is opened. */
function refuseTakenNames({ name: action, properties = [] }: ActionComponentDefinition): void {
    const taken = [...OLD_NAMES, ...Component.classInfo.properties.map(({ name }) => name)];
    const clash = properties.find(({ name }) => taken.includes(name));
    if (clash) throw new Error(`Its action "${action}" has a property "${clash.name}", which every component has already. It needs another name.`);
}
