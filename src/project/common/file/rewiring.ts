import { guid } from '../../../base/common/guid.ts';
import type { IdChanges, JsonObject } from '../model/class-info.ts';
import { getClassInfo, getParentNotObservable, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { visitObjects } from '../model/visit-objects.ts';
import { guidOfText } from './derived-id.ts';

type Ids = Map<string, string>;

/** Collects which ids a load or a copy changes, and then tells the objects that name others by their ids. */
export class Rewiring {
    private readonly changedIds: Ids = new Map();
    /** Those of parameters: other connectors have names, which may be the same words as somebody's id. */
    private readonly changedConnectors: Ids = new Map();
    /** Files of old versions name the ends of connection lines by "wire ids", which count from the start in each flow. */
    private readonly wireIds: Ids = new Map();
    private readonly wireIdsOfFlows = new Map<QelObject | undefined, Ids>([[undefined, new Map()]]);
    private readonly renamedOutputs: { component: QelObject; from: string; to: string }[] = [];
    private flow: QelObject | undefined;
    /** The number of the last copy of each id that several objects of a file have. */
    private readonly repeatedIds = new Map<string, number>();

    /** The objects that were read, by their ids. */
    constructor(readonly objects: Map<string, QelObject> = new Map()) {}

    beginFlow(flow: QelObject): void {
        this.flow = flow;
        this.wireIdsOfFlows.set(flow, new Map());
    }

    /** The id that stands for a wire id; `derive` makes it where the flow has none yet. */
    idOfWire(wireId: string, derive: () => string): string {
        const ids = this.wireIdsOfFlows.get(this.flow)!;
        let id = ids.get(wireId);
        if (id === undefined) {
            id = derive();
            ids.set(wireId, id);
            this.wireIds.set(wireId, id);
        }
        return id;
    }

    /**
     * The id itself for the first object that has it in a file. Others, such as those of a page that was copied in a text editor, get
     * one that is the same at every load; lines in another flow than the first one's follow.
     */
    claimId(object: QelObject, id: string): string {
        const first = this.objects.get(id);
        if (!first) {
            this.objects.set(id, object);
            return id;
        }
        // Thousands may share one id: each goes on where the last one has found a free number.
        let number = this.repeatedIds.get(id) ?? 1;
        let own: string;
        do own = guidOfText(`${id}/${++number}`);
        while (this.objects.has(own));
        this.repeatedIds.set(id, number);
        this.objects.set(own, object);
        if (flowOf(first) !== this.flow) this.wireIdsOfFlows.get(this.flow)!.set(id, own);
        return own;
    }

    /** A copy of JSON in which every `objID` is new, and what names the old ones names the new. */
    withFreshIds(json: JsonObject): JsonObject {
        const ids: Ids = new Map();
        JSON.stringify(json, (key, value: unknown) => {
            if (key === 'objID' && value !== json.objID && typeof value === 'string') ids.set(value, guid());
            return value;
        });
        const text = JSON.stringify(json, (_, value: unknown) => (typeof value === 'string' ? (ids.get(value) ?? value) : value));
        for (const [from, to] of ids) this.idChanged(from, to);
        return JSON.parse(text) as JsonObject;
    }

    idChanged(from: string, to: string): void {
        this.changedIds.set(from, to);
    }

    parameterChanged(from: string, to: string): void {
        this.changedConnectors.set(from, to);
    }

    outputRenamed(component: QelObject, from: string, to: string): void {
        this.renamedOutputs.push({ component, from, to });
    }

    apply(root: QelNode): void {
        if (!this.changedIds.size && !this.changedConnectors.size && !this.wireIds.size && !this.renamedOutputs.length && !this.repeatedIds.size) return;
        for (const object of visitObjects(root)) {
            const { rewire } = getClassInfo(object);
            rewire?.(object, this.changesSeenBy(flowOf(object)));
        }
    }

    private changesSeenBy(flow: QelObject | undefined): IdChanges {
        const flowIds = this.wireIdsOfFlows.get(flow);
        const changed = (id: string) => this.changedIds.get(id) ?? id;
        return {
            // A copy of an old form changes twice: from the wire id, and then to the copy's own.
            component: id => changed(flowIds?.get(id) ?? id),
            // Calls of an action name connectors by ids from another flow; a copied flow has the same ids again.
            connector: name => {
                const id = flowIds?.get(name) ?? this.wireIds.get(name) ?? name;
                return this.changedConnectors.get(id) ?? id;
            },
            object: changed,
            renamedOutput: (componentId, output) =>
                this.renamedOutputs.reduce(
                    (name, { component, from, to }) => (component.objID === componentId && from === name ? to : name),
                    output
                )
        };
    }
}

function flowOf(object: QelObject): QelObject | undefined {
    for (let node: QelNode | undefined = object; node; node = getParentNotObservable(node))
        if (!Array.isArray(node) && getClassInfo(node).isFlow) return node;
    return undefined;
}
