/*
 * Runs an async step for one component at a time and mirrors the progress in a single toast,
 * updated in place from start to end. An optional last step gets the same means of reporting. A
 * failing step ends up in the toast and the console, so the returned promise still resolves.
 */
import { messageOf } from '../../base/common/error-message.ts';
import { ERROR, INFO, SUCCESS } from '../../ui/browser/toast/toasts.ts';
import { info, update } from '../../ui/browser/toast/toast.tsx';
import type { ComponentInfo } from '../common/component-info.ts';

/** Makes one file after the other, and tells how far it is. The first failure ends it. */
export async function makeFiles(components: readonly ComponentInfo[], make: (component: ComponentInfo) => Promise<void>, finish?: (tell: (text: string) => void) => Promise<void>): Promise<void> {
    const toast = info('Start...', { autoClose: false });
    const tell = (render: string) => update(toast, { type: INFO, render });
    let name = '';
    try {
        for (const [index, component] of components.entries()) {
            ({ name } = component);
            await make(component);
            tell(`${index + 1} / ${components.length}: ${name}`);
        }
        // Cleared so that an error in `finish` isn't blamed on the last component.
        name = '';
        await finish?.(tell);
        update(toast, { type: SUCCESS, render: 'Done.', autoClose: 3000 });
    } catch (error) {
        console.error(name, error);
        update(toast, { type: ERROR, render: name ? `Failed for ${name}: ${messageOf(error)}` : messageOf(error), autoClose: false });
    }
}
