import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Removes settings of the browser that it can't read, as after a power cut. It begins with new ones, instead of telling
 * the user about them in front of the window.
 */
export function removeDamagedSettings(profileFolder: string): void {
    for (const name of ['Local State', 'Default/Preferences', 'Default/Secure Preferences']) {
        const path = join(profileFolder, name);
        try {
            JSON.parse(readFileSync(path, 'utf8'));
        } catch (error) {
            if (error instanceof SyntaxError) rmSync(path, { force: true });
        }
    }
}
