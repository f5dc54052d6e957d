/** A component by the short name of its type, with the properties that differ from those of a new one. */
type ComponentText = string | { type: string; [property: string]: unknown };

/**
 * The JSON of a flow from a few words. Lines are written as "loop.done -> log.value"; without names they lead from "@seqout" to
 * "@seqin". Components are called by their keys, which serve as their ids.
 */
export function describeFlow(components: Record<string, ComponentText>, lines: string[] = [], localVariables: object[] = []) {
    return {
        components: Object.entries(components).map(([objID, component], index) => {
            const { type, ...properties } = typeof component === 'string' ? { type: component } : component;
            const name = /(Widget|ActionComponent)$/.test(type) ? type : `${type}ActionComponent`;
            return { objID, type: name, left: 0, top: index * 10, width: 0, height: 0, customInputs: [], customOutputs: [], ...properties };
        }),
        connectionLines: lines.map((line, index) => {
            const [[source, output = '@seqout'], [target, input = '@seqin']] = line.split(' -> ').map(end => end.split('.')) as [string[], string[]];
            return { objID: `line-${index}`, source, output, target, input };
        }),
        localVariables,
        userProperties: [],
        componentGroups: []
    };
}

export const setVariable = (...assignments: string[]) => ({
    type: 'SetVariable',
    entries: assignments.map(assignment => {
        const [variable, value] = assignment.split(' = ');
        return { variable, value };
    })
});
