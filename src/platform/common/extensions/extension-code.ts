/** What an extension's module offers; features read what is theirs. */
export type ExtensionCode = Record<string, unknown>;

declare global {
    /** What the code of extensions may use, by the name under which `require` gives it. */
    var brivonHelpers: Record<string, unknown> | undefined;
}

const NEEDS_NODE = 'The code of extensions runs in a page: it can use nothing of Node, and only packages that it brings along.';
const NODE_ERRORS = /Cannot find module|Failed to resolve module specifier|(?:process|Buffer|require|module|exports|__dirname|__filename|setImmediate) is not defined/;

/** Loads the module of an extension, which runs it. Its default export is what the extension offers. */
export async function importExtensionCode(address: string): Promise<ExtensionCode> {
    const module = await (import(address) as Promise<{ default?: unknown }>).catch(error => {
        const message = (error as Error).message;
        throw new Error(NODE_ERRORS.test(message) ? `${message}. ${NEEDS_NODE}` : message);
    });
    const code = module.default;
    if (typeof code !== 'object' || code === null) throw new Error('The code of the extension has no default export.');
    return code as ExtensionCode;
}
