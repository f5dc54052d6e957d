import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';

/** Does what takes time, while the component counts as busy. What goes wrong is the component's error. */
export function runLater(context: ComponentExecution, work: (later: ComponentExecution) => Promise<void>): void {
    const later = context.startAsyncExecution();
    work(later)
        .catch((error: Error) => later.throwError(error.message))
        .finally(() => later.endAsyncExecution());
}
