// Paths may come from any system and from instruments, so "/" and "\" both separate their components. They may be of any length: a search
// begins only where a component or a row of separators does.

/** The last component of a path. */
export function getFileName(path: string): string {
    return /(?<![^\\/])[^\\/]*$/.exec(withoutEnd(path))![0];
}

/** Everything before the last component; "." for a name alone. */
export function getFolderName(path: string): string {
    const folder = withoutEnd(path).slice(0, -getFileName(path).length || undefined);
    return folder ? withoutEnd(folder) : '.';
}

/** The last component up to its last ".". */
export function getFileNameWithoutExtension(path: string): string {
    return getFileName(path).replace(/\.[^.]*$/, '');
}

/** The part of the last component after its last "."; nothing when there is no ".". */
export function getFileNameExtension(path: string): string | undefined {
    return /\.([^.]*)$/.exec(getFileName(path))?.[1];
}

/** Puts "_" in place of every character that some file system refuses. */
export function getValidFileNameFromFileName(name: string): string {
    return name.replace(/[\0-\x1f\x7f\u0100-\uffff"*+,/:;<=>?\\[\]|]/g, '_');
}

/** Why Windows can't have a file or folder of this name, if it can't. */
export function findWindowsProblem(name: string): string | undefined {
    const [sign] = /[\0-\x1f"*:<>?|]/.exec(name) ?? [];
    if (sign) return `Windows allows no ${sign < ' ' ? 'control characters' : `'${sign}'`} in names.`;
    return /^(con|prn|aux|nul|(com|lpt)[1-9¹²³]) *(\.|$)/i.test(name) ? `Windows keeps the name "${name}" for a device.` : undefined;
}

/** The name in the 8.3 form of instruments: "my-data file.csv" gives "MYDATAFI.CSV". */
export function getShortFileName(path: string): string {
    const name = getFileNameWithoutExtension(path).replace(/\W/g, '').slice(0, 8);
    const extension = getFileNameExtension(path)?.slice(0, 3);
    return (extension ? `${name}.${extension}` : name).toUpperCase();
}

/** Whether a name can be used as it is: on every computer, or, when `isShort`, on an instrument with 8.3 names. */
export function isValidFileName(name: string, isShort = false): boolean {
    if (!isShort) return name === getValidFileNameFromFileName(name);
    return /^[\w.-]+$/.test(name) && /^(.{0,8}\.[^.]{0,3}|[^.]{1,8})$/.test(name);
}

/** Whether all components of a path are valid file names. The path may begin with a drive of an instrument, such as "0:". */
export function isValidPath(path: string, isShort = false): boolean {
    const components = path.replace(/^\d:/, '').split(/[\\/]/);
    if (components[0] === '') components.shift();
    if (components.at(-1) === '') components.pop();
    return components.every(name => isValidFileName(name, isShort));
}

/** @contract */
export function localPathToFileUrl(path: string): string {
    return `file://${path.replaceAll('\\', '/')}`;
}

/** Without separators at the end, but for those of a root such as "/" or "C:\". */
function withoutEnd(path: string): string {
    return /^([A-Za-z]:)?[\\/]*$/.test(path) ? path : path.replace(/(?<![\\/])[\\/]+$/, '');
}
