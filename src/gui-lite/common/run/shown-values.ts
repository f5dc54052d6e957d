/*
 * Copies variable values into a data context, setting only those that differ from what the same
 * context was last given; floats go through toFloat first.
 */
import type { DataContext } from '../../../flow/common/data-context.ts';
import { toFloat } from '../../../flow/common/types/typed-values.ts';
import type { LiteValue, LiteVariable } from '../values/code.ts';

/** Tells views of the variables that have changed. */
export class ShownValues {
    /**
     * Keyed weakly, so what a context was last shown goes away with the context itself.
     */
    private readonly shown = new WeakMap<DataContext, Map<LiteVariable, LiteValue>>();

    show(values: ReadonlyMap<LiteVariable, LiteValue>, dataContext: DataContext): void {
        let shown = this.shown.get(dataContext);
        if (!shown) this.shown.set(dataContext, (shown = new Map()));
        for (const [variable, value] of values) {
            if (shown.get(variable) === value) continue;
            shown.set(variable, value);
            dataContext.set(variable.name, variable.type === 'float' ? toFloat(value as number) : value);
        }
    }
}
