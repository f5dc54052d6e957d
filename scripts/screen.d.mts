/**
 * Resolves to an empty record where no screen of its own is opened.
 */
export function openScreen(): Promise<Record<string, string>>;
