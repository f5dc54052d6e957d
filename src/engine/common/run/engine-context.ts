import type { OperationContext } from '../../../flow/common/expression/functions/define-functions.ts';
import type { FlowImage } from '../image/flow-image.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import type { TaskQueue } from './task-queue.ts';

/** What expressions ask of the run they belong to. */
export class EngineContext implements OperationContext {
    /** The places of what the user has selected. */
    selectedLanguage = 0;
    selectedTheme = 0;
    isRTL = false;
    /** Expressions of flows take that of their own page. */
    readonly timelinePosition = 0;
    /** The styles that are drawn in place of others, by their numbers. */
    readonly styleOverrides = new Map<number, number>();

    constructor(
        private readonly image: FlowImage,
        private readonly types: FlowTypes,
        readonly getSystemConstant: (name: string) => unknown,
        private readonly queue: TaskQueue
    ) {}

    /** Of the list and grid items around what happens now, the innermost first. */
    get indexes(): readonly number[] {
        return this.queue.indexes;
    }

    /** Does something as for one item of a list or grid: `$index` and `$indexes` speak of it. */
    withIndexes<T>(indexes: readonly number[], work: () => T): T {
        const before = this.queue.indexes;
        this.queue.indexes = indexes;
        try {
            return work();
        } finally {
            this.queue.indexes = before;
        }
    }

    /** The build names a text by its place. */
    translate(textResource: string): string {
        return this.image.languages[this.selectedLanguage]?.texts[Number(textResource)] ?? '';
    }

    getThemeColor(colorIndex: number): number {
        return (this.image.themes[this.selectedTheme]?.colors[colorIndex] ?? 0) & 0xffffff;
    }

    convertValue(value: unknown, valueType: string): unknown {
        return this.types.values.convert(value, valueType);
    }
}
