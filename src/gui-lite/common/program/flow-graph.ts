/*
 * Indexes the lines of a flow by their source and counts the ways into each component, all at
 * construction. The index isn't updated afterwards, so a changed flow needs a new graph. The
 * compiler asks it which lines to follow, where ways meet and which loops wait.
 */
import { DelayActionComponent } from '../../../actions/common/basic/delay.ts';
import { LabelOutActionComponent } from '../../../actions/common/basic/labels.ts';
import type { LoopActionComponent } from '../../../actions/common/basic/loop.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';

export const SEQUENCE = '@seqout';

/** The lines of a flow in their order. */
export class FlowGraph {
    private readonly lines = new Map<Component, ConnectionLine[]>();
    private readonly arrivals = new Map<Component, number>();

    constructor(readonly flow: Flow) {
        for (const line of flow.connectionLines) {
            const { sourceComponent: source, targetComponent: target } = line;
            // Lines with a loose end are left out, which is why targetComponent can be read with a
            // ! later on.
            if (!source || !target) continue;
            const lines = this.lines.get(source);
            if (lines) lines.push(line);
            else this.lines.set(source, [line]);
            // A loop's next round begins where its body ends.
            if (line.input !== 'next') this.arrivals.set(target, (this.arrivals.get(target) ?? 0) + 1);
        }
        // A jump between labels is no line, so it is counted here: one line into a label and one
        // jump to it make 2, a meeting point.
        for (const component of flow.components)
            if (component instanceof LabelOutActionComponent && component.labelInComponent)
                this.arrivals.set(component.labelInComponent, (this.arrivals.get(component.labelInComponent) ?? 0) + 1);
    }

    getLines(component: Component, output = SEQUENCE): readonly ConnectionLine[] {
        return this.getAllLines(component).filter(line => line.output === output);
    }

    getAllLines(component: Component): readonly ConnectionLine[] {
        return this.lines.get(component) ?? [];
    }

    /** Whether several ways lead there. */
    isMeetingPoint(component: Component): boolean {
        return (this.arrivals.get(component) ?? 0) > 1;
    }

    /** Whether a way from the loop's body to its next round passes a delay. */
    waitsInside(loop: LoopActionComponent): boolean {
        const seen = new Set<string>();
        const waiting = this.getLines(loop).map(line => ({ line, hasWaited: false }));
        for (let found = waiting.pop(); found; found = waiting.pop()) {
            const { line, hasWaited } = found;
            const target = line.targetComponent!;
            if (target === loop) {
                if (hasWaited && line.input === 'next') return true;
                continue;
            }
            // The waiting is part of the key: a place first reached without a wait has to be
            // passed again once a Delay lies before it. Nothing is passed more than twice, so
            // circles end.
            const key = `${target.objID} ${hasWaited}`;
            if (seen.has(key)) continue;
            seen.add(key);
            const from = target instanceof LabelOutActionComponent ? target.labelInComponent : target;
            // Lines out of a Delay carry hasWaited on. If the body is a single Delay, the line to
            // it has false, and its own line into 'next' has true, which gives the answer.
            if (from) waiting.push(...this.getAllLines(from).map(next => ({ line: next, hasWaited: hasWaited || from instanceof DelayActionComponent })));
        }
        return false;
    }
}
