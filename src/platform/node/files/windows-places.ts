import { createRequire } from 'node:module';

/** The folders that the user or a cloud may have moved, by the numbers that Windows has for them. */
const DESKTOP = 0x10;
const DOCUMENTS = 0x05;
/** Whether they are there is not asked: a disk of the network that is away answers after many seconds. */
const UNSEEN = 0x4000;

/** In 16-bit characters. */
const LONGEST_PATH = 260;

/** What Windows itself knows of drives and folders, without a look at any disk. */
export function findWindowsPlaces(): { drives: string[]; desktop: string | undefined; documents: string | undefined } {
    const koffi = createRequire(import.meta.url)('koffi') as typeof import('koffi');
    const getDrives = koffi.load('kernel32.dll').func('uint32_t __stdcall GetLogicalDrives()') as () => number;
    const getFolder = koffi.load('shell32.dll').func('int32_t __stdcall SHGetFolderPathW(void *window, int folder, void *user, uint32_t flags, void *path)');
    const findFolder = (folder: number) => {
        const path = Buffer.alloc(2 * LONGEST_PATH);
        return getFolder(null, folder | UNSEEN, null, 0, path) === 0 ? path.toString('utf16le').replace(/\0.*$/s, '') : undefined;
    };
    const drives = getDrives();
    return {
        drives: [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].filter((_, index) => (drives >>> index) & 1).map(letter => `${letter}:\\`),
        desktop: findFolder(DESKTOP),
        documents: findFolder(DOCUMENTS)
    };
}
