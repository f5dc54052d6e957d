import type { Frame, Page } from 'playwright-core';

/** Evaluates each expression in a page, and answers the names of those that did not fail. */
export async function findSuccessful(page: Page | Frame, attempts: Record<string, string>): Promise<string[]> {
    const successful: string[] = [];
    for (const [name, expression] of Object.entries(attempts)) {
        const isDone = await page.evaluate(`(async () => { await ${expression}; return true; })()`).catch(() => false);
        if (isDone) successful.push(name);
    }
    return successful;
}

/** An expression that fails unless the page gets a connection. */
export const connectTo = (address: string): string =>
    `new Promise((resolve, reject) => Object.assign(new WebSocket('${address}'), { onopen: resolve, onerror: reject }))`;
