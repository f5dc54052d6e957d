/** Names in the extensions folder that are the package manager's. */
const RESERVED = ['node_modules', 'cache', 'package.json', 'package-lock.json'];

/** Whether an id can be the name of the extension's folder on every system: one name, not hidden, that leads nowhere else. */
export function isExtensionId(id: unknown): id is string {
    return (
        typeof id === 'string' &&
        /^[^\p{C}<>:"/\\|?*]+$/u.test(id) &&
        !/^[. ]|[. ]$/.test(id) &&
        // Some file systems take other forms of a letter for the same, such as "ſ" for "s".
        !RESERVED.includes(id.normalize('NFKC').toLowerCase()) &&
        !(id in Object.prototype)
    );
}

/** Whether the package manager knows a package by this name, and no file or address. */
export function isPackageName(name: unknown): name is string {
    return typeof name === 'string' && /^(@[a-z0-9~][\w.~-]*\/)?[a-z0-9~][\w.~-]*$/i.test(name) && !(name in Object.prototype);
}
