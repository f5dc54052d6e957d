import type { DisplayInput } from '../../../engine/common/display/display-input.ts';
import type { ReportError } from '../../../engine/common/display/widget-values.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { RunMap } from '../debugger/run-map.ts';

/** The display of a device, drawn by an engine beside the flows: there are no elements of the page for its widgets. */
export interface EngineDisplay {
    /** Shows a page, by the number of its flow, and starts that. */
    showPage(flowIndex: number): void;
    /**
     * Takes what the user has done and lets time go on. Answers the picture if it has changed: red, green, blue and opacity of each
     * pixel, row by row, which stay as they are until the next call. A display whose picture is always in the same place answers that.
     */
    showFrame(input: DisplayInput): Uint8Array | Uint8ClampedArray<ArrayBuffer> | undefined;
    /** Knows itself what a key means that is held: the repetitions of the keyboard would be further presses. */
    readonly repeatsKeys?: boolean;
    /** The colours of the project's current theme are others. */
    onThemeChanged?(): void;
    end?(): void;
}

/** What a display works with. */
export interface DisplayedRun {
    readonly projectStore: ProjectStore;
    readonly engine: Engine;
    readonly runMap: RunMap;
    readonly image: Uint8Array<ArrayBuffer>;
    /** An expression of a widget has no value. */
    readonly reportError: ReportError;
}

export type OpenDisplay = (run: DisplayedRun) => EngineDisplay;

/** Gets ready what the project's display needs; nothing for projects whose widgets the page draws. Only such a run loads its engine. */
export async function prepareDisplay(store: ProjectStore): Promise<OpenDisplay | undefined> {
    const { isLVGL, isDashboard } = store.projectTypeTraits;
    if (isDashboard) return undefined;
    if (!isLVGL) return (await import('./device-display.ts')).openDeviceDisplay;
    const { prepareLvglDisplay } = await import('../lvgl/lvgl-display.ts');
    return prepareLvglDisplay(store);
}
