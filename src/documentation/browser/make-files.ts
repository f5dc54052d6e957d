/*
 * Drives a batch: an optional preparation, then `make` for each component in turn, then an
 * optional finish, all told in one toast. Errors of these steps are caught and shown here, so they
 * don't reach the caller.
 */
import { messageOf } from '../../base/common/error-message.ts';
import { ERROR, INFO, SUCCESS } from '../../ui/browser/toast/toasts.ts';
import { info, update } from '../../ui/browser/toast/toast.tsx';
import type { ComponentInfo } from '../common/component-info.ts';

interface Around {
    prepare?: () => Promise<void>;
    finish?: (tell: (text: string) => void) => Promise<void>;
}

/** Makes one file after the other, and tells how far it is. The first failure ends it; what is written stays. */
export async function makeFiles(components: readonly ComponentInfo[], make: (component: ComponentInfo) => Promise<void>, { prepare, finish }: Around = {}): Promise<void> {
    const toast = info('Start...', { autoClose: false });
    const tell = (render: string) => update(toast, { type: INFO, render });
    // The start of the error text, empty during `prepare` and `finish`, whose errors belong to no
    // component.
    let failing = '';
    try {
        await prepare?.();
        for (const [index, component] of components.entries()) {
            failing = `Failed for ${component.name}: `;
            await make(component);
            // Counts finished files: after the first of three it reads "1 / 3".
            tell(`${index + 1} / ${components.length}: ${component.name}`);
        }
        failing = '';
        await finish?.(tell);
        update(toast, { type: SUCCESS, render: 'Done.', autoClose: 3000 });
    } catch (error) {
        console.error(error);
        update(toast, { type: ERROR, render: failing + messageOf(error), autoClose: false });
    }
}
