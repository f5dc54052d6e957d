/*
 * Translates between the numbers of a build and the flows, components and lines of the open
 * project. The asset map gives a path for each number, and the objects found there are cached in
 * both directions on first use. getFlow fills the two flow maps and componentsOf the two component
 * maps, so a reverse lookup has to run these first or it would miss what hasn't been asked for
 * yet.
 */
import type { AssetMap, ComponentEntry, FlowEntry } from '../../../build/common/assets/asset-map.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { getLinesFrom } from '../../../pages/common/flows/line-ends.ts';
import { getObjectFromStringPath } from '../../../project/common/model/object-path.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** What the numbers of a running build mean in the open project, both ways. */
export class RunMap {
    private readonly flows = new Map<number, Flow>();
    private readonly flowIndexes = new Map<Flow, number>();
    private readonly components = new Map<Flow, Map<number, Component>>();
    private readonly componentIndexes = new Map<Component, number>();

    constructor(
        private readonly project: Project,
        readonly assetMap: AssetMap
    ) {}

    getFlowEntry(flowIndex: number): FlowEntry | undefined {
        // An empty entry is given back as undefined, so callers have one case to check.
        return this.assetMap.flows[flowIndex] ?? undefined;
    }

    getFlow(flowIndex: number): Flow | undefined {
        let flow = this.flows.get(flowIndex);
        const entry = this.getFlowEntry(flowIndex);
        if (!flow && entry) {
            // A path that leads to nothing isn't cached, so the next call tries it again.
            flow = getObjectFromStringPath(this.project, entry.path) as Flow | undefined;
            if (flow) {
                this.flows.set(flowIndex, flow);
                this.flowIndexes.set(flow, flowIndex);
            }
        }
        return flow;
    }

    getFlowIndex(flow: Flow): number {
        // Resolves flows in order until the one sought turns up: for the flow at index 3, at most
        // 0 to 3 are looked up. A flow that isn't in the build costs a pass over all entries and
        // gives -1.
        for (let index = 0; !this.flowIndexes.has(flow) && index < this.assetMap.flows.length; index++) this.getFlow(index);
        return this.flowIndexes.get(flow) ?? -1;
    }

    getComponent(flowIndex: number, componentIndex: number): Component | undefined {
        const flow = this.getFlow(flowIndex);
        return flow && this.componentsOf(flow, flowIndex).get(componentIndex);
    }

    /** Both -1 for a component that isn't part of the build. */
    findComponentInSourceMap(component: Component): { flowIndex: number; componentIndex: number } {
        const flow = getFlow(component);
        const flowIndex = flow ? this.getFlowIndex(flow) : -1;
        // Called for its side effect: it fills componentIndexes, which the next line reads.
        if (flowIndex >= 0) this.componentsOf(flow!, flowIndex);
        const componentIndex = this.componentIndexes.get(component) ?? -1;
        return componentIndex < 0 ? { flowIndex: -1, componentIndex } : { flowIndex, componentIndex };
    }

    getComponentEntry(component: Component): ComponentEntry | undefined {
        const { flowIndex, componentIndex } = this.findComponentInSourceMap(component);
        // A component outside the build has flow index -1, for which there is no entry, so the
        // result is undefined.
        return this.getFlowEntry(flowIndex)?.components[componentIndex];
    }

    get allComponents(): Component[] {
        return this.assetMap.flows.flatMap((entry, flowIndex) => {
            const flow = entry && this.getFlow(flowIndex);
            return flow ? [...this.componentsOf(flow, flowIndex).values()] : [];
        });
    }

    findLine(source: Component, outputIndex: number, target: Component, inputIndex: number): ConnectionLine | undefined {
        // Lines know their ends by name and the engine by number, so both numbers are turned into
        // names first.
        const output = this.getComponentEntry(source)?.outputs[outputIndex]?.outputName;
        // The entry maps names to numbers, so it is searched backwards: with { a: 4, b: 7 },
        // number 7 gives "b".
        const input = Object.entries(this.getComponentEntry(target)?.inputIndexes ?? {}).find(([, index]) => index === inputIndex)?.[0];
        return getLinesFrom(source).find(line => line.target === target.objID && line.output === output && line.input === input);
    }

    private componentsOf(flow: Flow, flowIndex: number): Map<number, Component> {
        let components = this.components.get(flow);
        if (!components) {
            // The map is cached even if some components aren't found, so unlike a flow, a missing
            // component isn't looked up again.
            this.components.set(flow, (components = new Map()));
            for (const { path, componentIndex } of this.getFlowEntry(flowIndex)?.components ?? []) {
                const component = getObjectFromStringPath(this.project, path) as Component | undefined;
                // A skipped component doesn't shift the others, because each is stored under the
                // number from its own entry.
                if (!component) continue;
                components.set(componentIndex, component);
                this.componentIndexes.set(component, componentIndex);
            }
        }
        return components;
    }
}
