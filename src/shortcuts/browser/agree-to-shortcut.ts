import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { needsAgreement, type IShortcut } from '../common/shortcut.ts';
import { shortcutsStore } from '../common/shortcuts-store.ts';
import { shortcuts } from './shortcuts.ts';

/** The start of a long text is enough to know it by. */
const SHOWN = 300;

/** Asks before a shortcut out of a file runs for the first time. Files come from anybody, and a program can do all that the user can. */
export async function agreeToShortcut(shortcut: IShortcut): Promise<boolean> {
    const { name, action, source } = shortcut;
    if (!source || !needsAgreement(shortcut)) return true;
    const does =
        action.type === 'javascript'
            ? 'It is a program, and can do all that you can: also read, change and send your files.'
            : `It sends this to the instrument: ${action.data.length > SHOWN ? `${action.data.slice(0, SHOWN)} …` : action.data}`;
    const answer = await showMessageBox({
        type: 'warning',
        message: `Run "${name}"? This shortcut came with "${source}".`,
        detail: `${does} Agree only if you know who made that file. You are asked once.`,
        buttons: ['Run', 'Run, and trust the whole file', 'Cancel'],
        // A key that was meant for something else must not be followed by Enter.
        defaultId: 2,
        cancelId: 2
    });
    if (answer === 2) return false;
    const agreed = answer === 0 ? [shortcut] : [...shortcuts.values()].filter(other => other.source === source);
    await Promise.all(agreed.map(({ id }) => shortcutsStore.updateObject({ id, source: null })));
    return true;
}
