/* Most editors write every key press. A few texts count only when they are complete: they wait here. */

const pending = new Set<() => void>();

/** The edit is finished when the document is about to be used, or when its view goes: that calls what this returns. */
export function holdPendingEdit(finish: () => void): () => void {
    pending.add(finish);
    return () => {
        pending.delete(finish);
        finish();
    };
}

/** To be called before a project is saved, checked, built, run or closed. */
export function finishPendingEdits(): void {
    for (const finish of [...pending]) finish();
}
