/*
 * Checks on real files in a temporary folder which settings are removed.
 */
import { existsSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { removeDamagedSettings } from './damaged-settings.ts';

it('removes settings that the browser would complain about, and no others', () => {
    const folder = mkdtempSync(join(tmpdir(), 'profile-'));
    mkdirSync(join(folder, 'Default'));
    // The text `{"a":` breaks off within an object, so parsing it throws a `SyntaxError` and the
    // file goes, whereas `{}` parses and stays.
    const settings = { 'Local State': '{"a":', 'Default/Preferences': '', 'Default/Secure Preferences': '{}' };
    for (const [name, text] of Object.entries(settings)) writeFileSync(join(folder, name), text);
    removeDamagedSettings(folder);
    expect(Object.keys(settings).filter(name => existsSync(join(folder, name)))).toEqual(['Default/Secure Preferences']);
});
