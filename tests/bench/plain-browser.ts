import { mkdtempSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { findBrowser } from '../../src/platform/node/desktop/find-browser.ts';
import { launchBrowser } from '../../src/platform/node/desktop/launch-browser.ts';

export interface PlainPage {
    /** The value of an expression, once it is there. */
    evaluate: <Value>(expression: string) => Promise<Value>;
}

/**
 * A browser without a window that costs this process nothing but the two messages of each `evaluate`. A library that
 * steers browsers watches every promise of the process, and so slows down all that is measured in it.
 */
export function openBrowser() {
    const profile = mkdtempSync(join(tmpdir(), 'bench-browser-'));
    const { pipe, exited } = launchBrowser(findBrowser()!.path, profile, ['--headless=new', 'about:blank']);
    return {
        async open(url: string): Promise<PlainPage> {
            const { targetId } = await pipe.send('Target.createTarget', { url });
            const { sessionId } = await pipe.send('Target.attachToTarget', { targetId, flatten: true });
            const evaluate = async (expression: string) => {
                const { result, exceptionDetails } = await pipe.send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true }, sessionId);
                if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
                return result.value;
            };
            return { evaluate };
        },
        async close(): Promise<void> {
            await pipe.send('Browser.close').catch(() => {});
            await exited;
            await rm(profile, { recursive: true, force: true, maxRetries: 20 });
        }
    };
}
