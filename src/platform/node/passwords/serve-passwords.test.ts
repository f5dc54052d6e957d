/*
 * Drives the password service through the client of a connected page, first with entries backed by
 * a map and then with an `openEntry` that throws, to show where a password is found in each case.
 */
import { expect, test, vi } from 'vitest';
import { passwordsService } from '../../common/passwords/passwords-service.ts';
import { ConnectedPage } from '../database/testing/connected-page.ts';
import { Pages } from '../messages/pages.ts';
import { type OpenEntry, servePasswords } from './serve-passwords.ts';

function openPage(openEntry: OpenEntry) {
    const pages = new Pages();
    servePasswords(pages, openEntry);
    return new ConnectedPage(pages).client(passwordsService);
}

test('passwords outlast the application where the system keeps them, and the session elsewhere', async () => {
    const kept = new Map<string, string>();
    const openEntry = (name: string) => ({
        getPassword: async () => kept.get(name),
        setPassword: async (password: string) => void kept.set(name, password),
        deletePassword: async () => kept.delete(name)
    });
    await openPage(openEntry as never).keep('broker', 'secret');
    // This page gets its own `Pages` and its own `known` map, so the password it finds must come
    // from `kept`.
    const later = openPage(openEntry as never);
    expect(await later.find('broker')).toBe('secret');
    await later.keep('broker', '');
    expect([await later.find('broker'), kept.size]).toEqual([null, 0]);

    const warn = vi.spyOn(console, 'warn').mockReturnValue();
    const page = openPage(() => {
        throw new Error('There is no place for passwords');
    });
    expect(await page.find('broker')).toBe(null);
    await page.keep('broker', 'secret');
    // `openEntry` still throws here; the answer comes from the `known` map, which `keep` fills
    // before it tries the entry.
    expect(await page.find('broker')).toBe('secret');
    expect(warn.mock.lastCall?.join(' ')).not.toContain('secret');
});
