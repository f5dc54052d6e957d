import { autorun, observable, type ObservableMap, runInAction } from 'mobx';
import { messageOf } from '../../../base/common/error-message.ts';
import { rememberAnswers } from '../../../base/common/remember-answers.ts';
import { type ExtensionCode, importExtensionCode } from '../../common/extensions/extension-code.ts';
import type { ExtensionDescriptor } from '../../common/extensions/extension-descriptor.ts';
import '../../common/extensions/extension-helpers.ts';
import { extensionsMirror } from '../../common/extensions/extensions-service.ts';
import { mirror } from '../messages/main-process.ts';

/** An extension that is part of the application's own code. */
export interface BuiltInExtension extends ExtensionDescriptor {
    preInstalled: true;
    code: ExtensionCode;
}

/** Every extension by its id, the application's own ones and the installed ones. */
export const extensions: ReadonlyMap<string, ExtensionDescriptor> = observable.map([], { deep: false });

const registered = extensions as ObservableMap<string, ExtensionDescriptor>;
const installed = mirror(extensionsMirror);

autorun(() => {
    const changes = Object.entries(installed);
    runInAction(() => {
        for (const [id, extension] of changes) {
            if (extension) registered.set(id, extension);
            else registered.delete(id);
        }
    });
});

/** Features add extensions of the application's own here when they load. @contract */
export function registerExtension(extension: BuiltInExtension): void {
    runInAction(() => registered.set(extension.id, extension));
}

/** Why the code of an extension can't be used in this page, by the extension's id. */
export const extensionFailures = observable.map<string, string>();

const loaded = new Set<ExtensionCode>();

const loadCode = rememberAnswers(async (codeAddress: string) => {
    const code = await importExtensionCode(codeAddress);
    callHook(code, 'init');
    loaded.add(code);
    return code;
});

/**
 * What the code of an extension offers. It is loaded when it is first asked for, once in this page, and `init` runs then.
 * After a failure the next request tries again.
 */
export async function loadExtensionCode(extension: ExtensionDescriptor): Promise<ExtensionCode> {
    if ('code' in extension) return extension.code as ExtensionCode;
    const { codeAddress } = extension;
    if (codeAddress === undefined) return {};
    try {
        const code = await loadCode(codeAddress);
        runInAction(() => extensionFailures.delete(extension.id));
        return code;
    } catch (error) {
        runInAction(() => extensionFailures.set(extension.id, messageOf(error)));
        throw error;
    }
}

/** The same for features that ask every extension: one whose code can't be loaded offers nothing. */
export const tryLoadExtensionCode = (extension: ExtensionDescriptor): Promise<ExtensionCode> =>
    loadExtensionCode(extension).catch(error => {
        console.error(`The code of "${extension.id}" can't be loaded:`, error);
        return {};
    });

/** Lets the extensions whose code this page has loaded release what they hold: the page is about to go. */
export function destroyExtensions(): void {
    for (const code of loaded) {
        try {
            callHook(code, 'destroy');
        } catch (error) {
            console.error('An extension could not be released:', error);
        }
    }
}

function callHook(code: ExtensionCode, name: 'init' | 'destroy'): void {
    const hook = code[name];
    if (typeof hook === 'function') hook.call(code);
}
