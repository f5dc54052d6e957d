import type { Action } from '../../../pages/common/pages/action.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Problems } from './problems.ts';
import type { Delay, LiteAction, Routine, WaitingLoop } from './steps.ts';
import type { Variables } from './variables.ts';

/** What all flows of a program share while it is compiled. */
export class ProgramParts {
    readonly routines: Routine[] = [];
    readonly loops: WaitingLoop[] = [];
    /** In the order in which the device looks after them. */
    readonly delays: Delay[] = [];
    private readonly counts = new Map<string, number>();

    constructor(
        readonly variables: Variables,
        readonly problems: Problems,
        private readonly pages: readonly Page[],
        private readonly actions: ReadonlyMap<Action, LiteAction>
    ) {}

    /** "delay_1", then "delay_2". */
    nameOne(kind: string): string {
        const count = (this.counts.get(kind) ?? 0) + 1;
        this.counts.set(kind, count);
        return `${kind}_${count}`;
    }

    findPage(name: string | undefined): Page | undefined {
        return this.pages.find(page => page.name === name);
    }

    findAction(action: Action): LiteAction | undefined {
        return this.actions.get(action);
    }
}
