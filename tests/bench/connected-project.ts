/*
 * Defines a small project model, in which pages own nodes and lines, and writes projects of that
 * model as JSON text. A line stores the ids of the nodes it joins, not the nodes themselves, and
 * looks them up in the project when asked for its ends. That is why deleting a node has to search
 * the lines of its page, and why a line has to translate its ids when it is rewired. The generator
 * also registers the page class, so the text and the model belong together.
 */
import { type ClassInfo, makeClassInfo } from '../../src/project/common/model/class-info.ts';
import { registerClass } from '../../src/project/common/model/class-registry.ts';
import { getAncestorOfType, getProjectStore } from '../../src/project/common/model/object-tree.ts';
import { PropertyType } from '../../src/project/common/model/property-type.ts';
import { QelObject } from '../../src/project/common/model/qel-object.ts';
import { getProject } from '../../src/project/common/project/project-helpers.ts';

/* A model of pages whose components are joined by lines. */

class NodeStyle extends QelObject {
    /**
     * `declare` gives the property a type but creates no class field, which could otherwise
     * overwrite what the base class has set with undefined.
     */
    declare color: string;

    static override classInfo: ClassInfo<NodeStyle> = makeClassInfo({ properties: [{ name: 'color', type: PropertyType.String }] });
}

export class Node extends QelObject {
    declare identifier: string;
    declare left: number;
    declare style: NodeStyle;
    declare handlers: NodeStyle[];

    static override classInfo: ClassInfo<Node> = makeClassInfo({
        properties: [
            { name: 'identifier', type: PropertyType.String, uniqueInProject: 'inside' },
            { name: 'left', type: PropertyType.Number },
            { name: 'style', type: PropertyType.Object, typeClass: NodeStyle },
            { name: 'handlers', type: PropertyType.Array, typeClass: NodeStyle }
        ],
        // Without this hook, lines would keep the id of a node that is gone. The filter makes a
        // new list first, so deleting does not disturb the list being searched. The node must
        // still be inside its page here, or no ancestor is found.
        deleteObjectRefHook: node => {
            const lines = getAncestorOfType(node, NodePage.classInfo)!.lines.filter(line => line.ends.includes(node));
            getProjectStore(node).deleteObjects(lines);
        }
    });
}

export class Line extends QelObject {
    declare source: string;
    declare target: string;

    /**
     * Looked up anew at each access, so it follows changes to the ids. An id that the project does
     * not know gives undefined, which matches no node.
     */
    get ends(): (QelObject | undefined)[] {
        return [this.source, this.target].map(id => getProject(this)._objectsMap.get(id));
    }

    static override classInfo: ClassInfo<Line> = makeClassInfo({
        properties: [
            { name: 'source', type: PropertyType.String },
            { name: 'target', type: PropertyType.String }
        ],
        // Both ends go through the same translation, so that the line joins the new components and
        // not the old ones.
        rewire: (line, ids) => {
            line.source = ids.component(line.source);
            line.target = ids.component(line.target);
        }
    });
}

export class NodePage extends QelObject {
    declare name: string;
    declare components: Node[];
    declare lines: Line[];

    static override classInfo: ClassInfo<NodePage> = makeClassInfo({
        isFlow: true,
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'components', type: PropertyType.Array, typeClass: Node },
            { name: 'lines', type: PropertyType.Array, typeClass: Line }
        ]
    });
}

/** Pages of 125 components and the 124 lines between them: 500 objects each. */
export function generateConnectedProject(pages: number): string {
    // A side effect besides the returned text: from here on the name 'Page' stands for `NodePage`.
    registerClass('Page', NodePage);
    const userPages = Array.from({ length: pages }, (_, page) => {
        const idOf = (number: number) => `${page}-${number}`;
        return {
            name: `Page ${page}`,
            components: Array.from({ length: 125 }, (_, i) => ({
                objID: idOf(i),
                identifier: `page_${page}_node_${i}`,
                left: i,
                style: { color: 'red' },
                handlers: [{ color: 'green' }]
            })),
            lines: Array.from({ length: 124 }, (_, i) => ({ source: idOf(i), target: idOf(i + 1) }))
        };
    });
    return JSON.stringify({ settings: { general: { projectType: 'dashboard' } }, userPages });
}
