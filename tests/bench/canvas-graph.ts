/* 1,000 components, half of them widgets, and 1,500 lines: the same graph for every canvas that is measured. */

const COLUMNS = 40;

const upTo = (count: number) => Array.from({ length: count }, (_, index) => index);

/**
 * Lays the nodes out in 25 rows of 40 and alternates the two kinds like a chessboard: 0 is an
 * action, 1 and 40 are widgets, 41 is an action again. The shifts of at most 39 and 29 units are
 * smaller than the gaps, so no two nodes overlap.
 */
export const nodes = upTo(1000).map(index => {
    const [column, row] = [index % COLUMNS, Math.floor(index / COLUMNS)];
    const isAction = index % 2 === row % 2;
    return {
        id: `n${index}`,
        isAction,
        title: `${isAction ? 'Action' : 'Widget'} ${index}`,
        inputs: isAction ? 1 + ((index * 7) % 5) : 1,
        outputs: isAction ? 1 + ((index * 3) % 5) : 1,
        x: column * 240 + ((index * 37) % 40),
        y: row * 180 + ((index * 53) % 30),
        width: 150,
        height: 64
    };
});

const join = (from: number, to: number, index: number) => {
    const [source, target] = [nodes[from]!, nodes[to]!];
    return { id: `e${index}`, source: source.id, target: target.id, output: `o${index % source.outputs}`, input: `i${index % target.inputs}` };
};

/**
 * The first 1,000 lines lead to the next node, but from the end of a row to the second node of the
 * next one: 39 goes to 41, not 40. The other 500 start at the even nodes and go one row down and
 * one column on, as from 2 to 43.
 */
export const lines = [
    ...upTo(1000).map(from => [from, (from + 1) % COLUMNS ? (from + 1) % 1000 : (from + 2) % 1000]),
    ...upTo(500).map(half => [half * 2, (half * 26 + 41) % 10 === 0 ? (half * 2 + 333) % 1000 : (half * 2 + COLUMNS + 1) % 1000])
].map(([from, to], index) => join(from!, to!, index));

/** A dashboard with the graph on its first page, and nothing on the second. */
export function makeCanvasProject(): string {
    // These names must match the `o…` and `i…` that `join` writes into the lines.
    const connectors = (id: string, prefix: string, count: number) =>
        upTo(count).map(index => ({ objID: `${id}-${prefix}${index}`, name: `${prefix}${index}`, type: 'any' }));
    const components = nodes.map(({ id, isAction, title, inputs, outputs, x, y, width, height }) => ({
        objID: id,
        left: x,
        top: y,
        customInputs: connectors(id, 'i', inputs),
        customOutputs: connectors(id, 'o', outputs),
        ...(isAction ? { type: 'LogActionComponent', width: 0, height: 0, value: `"${title}"` } : { type: 'TextDashboardWidget', width, height, data: `"${title}"` })
    }));
    const connectionLines = lines.map(({ id, ...line }) => ({ objID: id, ...line }));
    // `content` is spread last, so that it replaces the empty lists.
    const page = (name: string, content: object) => ({ objID: name, name, left: 0, top: 0, width: 800, height: 480, components: [], connectionLines: [], ...content });
    return JSON.stringify({
        settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} },
        userPages: [page('Large', { components, connectionLines }), page('Empty', {})]
    });
}
