import type { JsonObject } from '../model/class-info.ts';

/**
 * For load hooks that bring old files up to date: answers what stands under an old key, and removes the key. One that stays would be
 * saved again, and win over the user's later changes at the next start.
 */
export function takeKey(json: JsonObject, key: string): any {
    const value: unknown = json[key];
    delete json[key];
    return value;
}
