/*
 * Draws the shared canvas graph with React Flow, as a counterpart to measure other canvases
 * against. The nodes and lines of the graph are turned into React Flow's own form, with one
 * component that draws both actions and plain boxes. Two global functions open the graph at a
 * given size and close it again, and the flow instance becomes global once it is ready, so that a
 * script outside can steer it.
 */
import { Handle, MarkerType, type NodeProps, Position, ReactFlow, useNodesState } from '@xyflow/react';
import '@xyflow/react/dist/style.css';
import { memo } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { lines, nodes as graph } from './canvas-graph.ts';

type Data = { node: (typeof graph)[number] };

/**
 * With `memo` a node is drawn again only when its props change, not whenever another one moves.
 */
const Component = memo(function Component({ data }: NodeProps) {
    const { title, inputs, outputs, isAction, width, height } = (data as Data).node;
    // As many rows as the longer side needs: 3 inputs and 1 output give 3 rows, of which the last
    // two have no output text.
    const rows = Array.from({ length: Math.max(inputs, outputs) }, (_, index) => index);
    // Handles of an action sit beside their rows: row 0 at 33 pixels, row 2 at 69. Other nodes
    // have theirs at half the height.
    const top = (row: number) => (isAction ? 33 + 18 * row : height / 2);
    return (
        <div className="component" style={isAction ? undefined : { width, height }}>
            <div className="title">{title}</div>
            {isAction &&
                rows.map(row => (
                    <div key={row} className="row">
                        <span>{row < inputs && `i${row}`}</span>
                        <span>{row < outputs && `o${row}`}</span>
                    </div>
                ))}
            {rows.slice(0, inputs).map(row => (
                <Handle key={`i${row}`} id={`i${row}`} type="target" position={Position.Left} style={{ top: top(row) }} />
            ))}
            {rows.slice(0, outputs).map(row => (
                <Handle key={`o${row}`} id={`o${row}`} type="source" position={Position.Right} style={{ top: top(row) }} />
            ))}
        </div>
    );
});

/**
 * Kept outside the component, because React Flow takes a new object for new node types and would
 * mount the nodes again.
 */
const nodeTypes = { component: Component };
/**
 * The names of outputs and inputs have to match the handle ids above, such as `o0` and `i0`, or
 * React Flow can't attach the line.
 */
const edges = lines.map(({ id, source, target, output, input }) => ({
    ...{ id, source, target, sourceHandle: output, targetHandle: input },
    markerEnd: { type: MarkerType.ArrowClosed }
}));

function Graph() {
    // React Flow reports a drag as changes; `onNodesChange` puts them into this state, without
    // which the nodes would stay where they are.
    const [nodes, , onNodesChange] = useNodesState(graph.map(node => ({ id: node.id, type: 'component', position: { x: node.x, y: node.y }, data: { node } })));
    return (
        <ReactFlow
            nodes={nodes}
            edges={edges}
            nodeTypes={nodeTypes}
            onNodesChange={onNodesChange}
            minZoom={0.05}
            maxZoom={16}
            autoPanOnNodeDrag={false}
            onInit={flow => Object.assign(globalThis, { flow: flow })}
        />
    );
}

/**
 * Holds one graph, so `closeGraph` has to come before the next `openGraph`.
 */
let root: Root | undefined;

function openGraph(width: number, height: number): void {
    const place = document.body.appendChild(document.createElement('div'));
    // React Flow fills its parent, which therefore needs a size before rendering.
    Object.assign(place.style, { width: `${width}px`, height: `${height}px` });
    root = createRoot(place);
    root.render(<Graph />);
}

function closeGraph(): void {
    root!.unmount();
    // Takes the last element for the place of the graph, so nothing may be added to the body after
    // it.
    document.body.lastElementChild!.remove();
}

Object.assign(globalThis, { openGraph, closeGraph });
