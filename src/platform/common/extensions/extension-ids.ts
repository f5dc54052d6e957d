/** Names in the extensions folder that are the package manager's. */
const RESERVED = ['node_modules', 'cache', 'package.json', 'package-lock.json'];

/** Names that Windows gives to devices, whatever follows after a ".". */
const DEVICE = /^(con|prn|aux|nul|com\d|lpt\d)(\.|$)/i;

/** Bytes in a name that every file system takes, with room for the marks of folders that are being exchanged. */
const MAX_LENGTH = 200;

/** Whether an id can be the name of the extension's folder on every system: one name, not hidden, that leads nowhere else. */
export function isExtensionId(id: unknown): id is string {
    return (
        typeof id === 'string' &&
        /^[^\p{C}<>:"/\\|?*]+$/u.test(id) &&
        !/^[. ]|[. ]$/.test(id) &&
        !DEVICE.test(id) &&
        new TextEncoder().encode(id).length <= MAX_LENGTH &&
        // Some file systems take other forms of a letter for the same, such as "ſ" for "s".
        !RESERVED.includes(id.normalize('NFKC').toLowerCase()) &&
        !(id in Object.prototype)
    );
}

/** Whether the package manager knows a package by this name, and no file or address. */
export function isPackageName(name: unknown): name is string {
    return typeof name === 'string' && /^(@[a-z0-9~][\w.~-]*\/)?[a-z0-9~][\w.~-]*$/i.test(name) && !(name in Object.prototype);
}
