/** A new identifier for a stored or project object, such as "3f8a1c5e-0d7b-4c8e-9a52-6be1f0c4d7aa". */
export function guid(): string {
    return crypto.randomUUID();
}
