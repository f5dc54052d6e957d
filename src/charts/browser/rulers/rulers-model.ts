import { makeAutoObservable } from 'mobx';

export interface StoredRulers {
    xAxisRulersEnabled?: boolean;
    x1?: number;
    x2?: number;
    /** One entry for each chart; older records hold a single value. */
    yAxisRulersEnabled?: boolean | boolean[];
    y1?: number | number[];
    y2?: number | number[];
}

const toList = <Value>(stored: Value | Value[] | undefined): Value[] => (Array.isArray(stored) ? stored.slice() : stored === undefined ? [] : [stored]);

/** Where the rulers of a stack of charts stand, in values of the axes and in any order. Their owner stores it. */
export class RulersModel {
    xAxisRulersEnabled: boolean;
    x1: number;
    x2: number;
    yAxisRulersEnabled: boolean[];
    y1: number[];
    y2: number[];
    /** A ruler is being dragged: the owner waits until it stands. */
    pauseDbUpdate = false;

    constructor(stored: StoredRulers = {}) {
        this.xAxisRulersEnabled = stored.xAxisRulersEnabled ?? false;
        this.x1 = stored.x1 ?? 0;
        this.x2 = stored.x2 ?? 0;
        this.yAxisRulersEnabled = toList(stored.yAxisRulersEnabled);
        this.y1 = toList(stored.y1);
        this.y2 = toList(stored.y2);
        makeAutoObservable(this, { toStored: false });
    }

    /** Gives each of so many charts its rulers. */
    initYRulers(count: number): void {
        for (let chart = 0; chart < count; chart++) {
            this.yAxisRulersEnabled[chart] ??= false;
            this.y1[chart] ??= 0;
            this.y2[chart] ??= 0;
        }
    }

    toStored(): StoredRulers {
        const { xAxisRulersEnabled, x1, x2, yAxisRulersEnabled, y1, y2 } = this;
        return { xAxisRulersEnabled, x1, x2, yAxisRulersEnabled: yAxisRulersEnabled.slice(), y1: y1.slice(), y2: y2.slice() };
    }
}
