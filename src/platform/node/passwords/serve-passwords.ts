import { createRequire } from 'node:module';
import type { AsyncEntry } from '@napi-rs/keyring';
import { passwordsService } from '../../common/passwords/passwords-service.ts';
import type { Pages } from '../messages/pages.ts';

const SERVICE = 'Brivon';

export type OpenEntry = (name: string) => Pick<AsyncEntry, 'getPassword' | 'setPassword' | 'deletePassword'>;

/** The library brings native code, which is loaded with the first password. */
const openSystemEntry: OpenEntry = name => {
    const { AsyncEntry } = createRequire(import.meta.url)('@napi-rs/keyring') as typeof import('@napi-rs/keyring');
    return new AsyncEntry(SERVICE, name);
};

/** Where the system keeps no passwords, they last until the application ends: they never stand in a file of ours. */
export function servePasswords(pages: Pages, openEntry = openSystemEntry): void {
    const known = new Map<string, string>();
    pages.serve(passwordsService, {
        keep: async (_, name, password) => {
            known.set(name, password);
            try {
                const entry = openEntry(name);
                await (password ? entry.setPassword(password) : entry.deletePassword());
            } catch (error) {
                if (password) console.warn(`The password for ${name} is forgotten when Brivon ends:`, (error as Error).message);
            }
        },
        find: async (_, name) => {
            const password = known.get(name);
            if (password !== undefined) return password || null;
            try {
                return (await openEntry(name).getPassword()) ?? null;
            } catch {
                return null;
            }
        }
    });
}
