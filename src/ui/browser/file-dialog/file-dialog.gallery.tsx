/*
 * Adds buttons to the gallery that open the dialogs for opening, saving and selecting a folder,
 * over a file system that lives in memory. That file system is handed over as the module loads,
 * before a button can be pressed, and each answer is shown as JSON in a toast. Folders made in a
 * dialog are added to the shared tree, so later dialogs list them too until the page is loaded
 * again.
 */
import type { FileSystem } from '../../common/file-dialog.ts';
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { success } from '../toast/toast.tsx';
import { setFileSystem, showOpenDialog, showSaveDialog } from './show-file-dialog.tsx';

/** A few folders in memory, by path. Names that end with a slash are folders. */
const TREE = new Map([
    ['/', ['home/']],
    ['/home', ['Documents/', 'Measurements/', 'sweep.csv', 'sweep 2.csv', 'notes.txt', 'supply.qel-project', '.settings']],
    ['/home/Documents', []],
    ['/home/Measurements', Array.from({ length: 60 }, (_, index) => `run ${index + 1}.csv`)]
]);

const inMemory: FileSystem = {
    async list(path) {
        const names = TREE.get(path || '/home');
        if (!names) throw new Error(`"${path}" is not a folder.`);
        // Sizes and dates are worked out from the position, so that rows differ: the first entry
        // has 700 bytes, the second 700 * 16 = 11200. Days start again after 28 and so stay within
        // April, which is month 3 here.
        const entries = names.map((name, index) => ({
            name: name.replace('/', ''),
            isFolder: name.endsWith('/'),
            size: 700 * (index + 1) ** 4,
            modified: Date.UTC(2026, 3, 1 + (index % 28), 9, 30)
        }));
        // "/home" is cut down to nothing, which stands for the root; the empty path for home comes
        // out the same.
        const parent = path.replace(/\/[^/]*$/, '') || '/';
        return { path: path || '/home', ...(path !== '/' && { parent }), entries };
    },
    async createFolder(path) {
        // Splits at the last slash: "/home/new" gives "/home" and "new", while "/new" gives an
        // empty parent, read as "/". The parent must already be in the tree, or the next line
        // throws.
        const [, parent, name] = /^(.*)\/(.*)$/.exec(path)!;
        TREE.get(parent || '/')!.push(`${name}/`);
        TREE.set(path, []);
    },
    async exists(path) {
        const [, parent, name] = /^(.*)\/(.*)$/.exec(path)!;
        // Folders are listed with a slash at the end, so the bare name finds only files; folders
        // are found by their path.
        return TREE.has(path) || TREE.get(parent || '/')?.includes(name) === true;
    },
    places: async () => [
        { name: 'Home', path: '/home', icon: 'material:home' },
        { name: 'Documents', path: '/home/Documents', icon: 'material:description' },
        { name: 'Computer', path: '/', icon: 'material:storage' }
    ]
};

setFileSystem(inMemory);

const FILTERS = [
    { name: 'CSV Files', extensions: ['csv'] },
    { name: 'All Files', extensions: ['*'] }
];
const tell = (answer: object) => success(JSON.stringify(answer));

addToGallery({
    title: 'File dialogs',
    states: {
        'File dialogs': () => (
            <div className="gallery-row">
                <Opener text="Open files" onClick={() => showOpenDialog({ filters: FILTERS, multiple: true }).then(tell)} />
                <Opener text="Save file" onClick={() => showSaveDialog({ filters: FILTERS, defaultPath: '/home/sweep.csv' }).then(tell)} />
                <Opener text="Select folder" onClick={() => showOpenDialog({ properties: ['openDirectory'] }).then(tell)} />
            </div>
        )
    }
});
