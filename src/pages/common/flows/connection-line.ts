/*
 * Joins two components by the ids and connector names a line stores, and works out the rest from
 * them when asked: the components through the project's objects map, their connectors by name, and
 * the points to draw between from the components' geometry. A lookup that finds nothing gives
 * undefined, so a damaged line can still be labelled, placed and checked. The check reads the same
 * getters as the drawing does, and the hooks in the class info tie the line to copying, deletion
 * and the change of ids.
 */
import { isImplicitConversionPossible } from '../../../flow/common/types/value-type-names.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, type ObjectRect } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Component } from '../components/component.ts';
import {
    type ComponentInput,
    type ComponentOutput,
    getInputDisplayName,
    getOutputDisplayName,
    SEQUENCE_INPUT,
    SEQUENCE_OUTPUT
} from '../components/connectors.ts';
import { sourceProperty, targetProperty } from '../components/used-connectors.ts';
import { getDrawnRect } from '../drawing/drawn-rect.ts';
import type { LineShape } from '../drawing/line-route.ts';
import { getFlow } from './get-flow.ts';
import { getConnectionLineShape } from './line-shape.ts';

interface Point {
    x: number;
    y: number;
}

/** How far an end without a component is drawn from the other one. */
const LOOSE_END = 50;
/**
 * One object shared by the lines that lack a component, so whoever gets it must not change it.
 */
const NOT_DRAWN: ObjectRect = { left: 0, top: 0, width: 1, height: 1 };

/** Leads from an output of a component to an input of another in the same flow. */
export class ConnectionLine extends QelObject {
    declare description?: string;
    /** The `objID` of the component, wherever in the flow it stands. */
    declare source: string;
    /**
     * Has to equal the `name` of one of the source's outputs, not its display name. For a
     * parameter that name is the `objID` of the component that declares it.
     */
    declare output: string;
    declare target: string;
    declare input: string;
    declare disabled?: boolean;

    /**
     * Undefined when the map has no object of that id. The cast checks nothing.
     */
    get sourceComponent(): Component | undefined {
        return getProject(this)._objectsMap.get(this.source) as Component | undefined;
    }

    get targetComponent(): Component | undefined {
        return getProject(this)._objectsMap.get(this.target) as Component | undefined;
    }

    /** The output that the line leaves; nothing when the component has none of that name. */
    get isValidSource(): ComponentOutput | undefined {
        const { sourceComponent, output } = this;
        return sourceComponent?.outputs.find(({ name }) => name === output);
    }

    /**
     * Answers the connector itself, not a boolean; undefined when the component is missing as well
     * as when only the name is.
     */
    get isValidTarget(): ComponentInput | undefined {
        const { targetComponent, input } = this;
        return targetComponent?.inputs.find(({ name }) => name === input);
    }

    /**
     * Both ends are worked out for this one, because a loose end gets its place from the other.
     */
    get sourcePosition(): Point {
        return this.ends.source;
    }

    get targetPosition(): Point {
        return this.ends.target;
    }

    get sourceRect(): ObjectRect {
        return this.sourceComponent ? getDrawnRect(this.sourceComponent) : NOT_DRAWN;
    }

    get targetRect(): ObjectRect {
        return this.targetComponent ? getDrawnRect(this.targetComponent) : NOT_DRAWN;
    }

    /** How the line is drawn while nothing moves. */
    get shape(): LineShape {
        return getConnectionLineShape(this);
    }

    /**
     * One hidden end hides the line. A missing component counts as not hidden, so a line with a
     * loose end still shows.
     */
    get isVisible(): boolean {
        return !this.sourceComponent?.isHiddenInEditorDeep && !this.targetComponent?.isHiddenInEditorDeep;
    }

    /**
     * Sequence connectors are left out: a line from `gone`, an unknown id, to the sequence input
     * of a Probe reads "UNKNOWN ➝ Probe", one between two connectors named `gone` "Probe@gone ➝
     * Probe@gone".
     */
    get label(): string {
        const { sourceComponent, targetComponent } = this;
        // Damaged files may lack the names.
        const [output, input] = [this.output ?? '', this.input ?? ''];
        const source = sourceComponent ? getLabel(sourceComponent) : 'UNKNOWN';
        const target = targetComponent ? getLabel(targetComponent) : 'UNKNOWN';
        const from = output === SEQUENCE_OUTPUT ? '' : `@${getOutputDisplayName(sourceComponent, output)}`;
        const to = input === SEQUENCE_INPUT ? '' : `@${getInputDisplayName(targetComponent, input)}`;
        return `${source}${from} ➝ ${target}${to}`;
    }

    /** Where the line runs, in page coordinates; an end that hangs loose is drawn near the other. */
    private get ends(): { source: Point; target: Point } {
        // An end is loose when its component is missing, has no geometry, or has no connector of
        // that name in it.
        const source = endPoint(this.sourceComponent, this.sourceComponent?.geometry?.outputs[this.output]);
        const target = endPoint(this.targetComponent, this.targetComponent?.geometry?.inputs[this.input]);
        if (!source && !target) return { source: { x: 0, y: 0 }, target: { x: 100, y: 100 } };
        // The line above has dealt with two loose ends, so the other point exists wherever `!`
        // claims it. A source at (15, 25) puts a loose target at (65, 25).
        return {
            source: source ?? { x: target!.x - LOOSE_END, y: target!.y },
            target: target ?? { x: source!.x + LOOSE_END, y: source!.y }
        };
    }

    static override classInfo: ClassInfo<ConnectionLine> = makeClassInfo({
        properties: [
            { name: 'description', type: PropertyType.String },
            sourceProperty,
            { name: 'output', type: PropertyType.String, hideInPropertyGrid: true },
            targetProperty,
            { name: 'input', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'disabled', type: PropertyType.Boolean, checkboxStyleSwitch: true }
        ],
        label: ({ label }) => label,
        isSelectable: () => true,
        check: checkLine,
        // Needs at least one line, and takes the flow of the first for the rest.
        objectsToClipboardData: lines => getFlow(lines[0]!)!.objectsToClipboardData(lines),
        // A component that was deleted before it has taken its lines along.
        deleteObjectFilterHook: line => getProject(line)._objectsMap.holds(line),
        // Connector names are translated too, since they can be ids of components that declare
        // parameters. `renamedOutput` gets the new id of the source and the output already
        // translated, so the order of these calls matters.
        rewire: (line, ids) => {
            const source = ids.component(line.source);
            line.output = ids.renamedOutput(source, ids.connector(line.output));
            line.source = source;
            line.target = ids.component(line.target);
            line.input = ids.connector(line.input);
        }
    });
}
registerClass('ConnectionLine', ConnectionLine);
// The positions, rects and label are in neither list and are worked out at each reading.
cacheGetters(ConnectionLine, ['sourceComponent', 'targetComponent', 'isValidSource', 'isValidTarget', 'isVisible']);
// Whoever looks for the line under the pointer asks all of them.
cacheGetters(ConnectionLine, ['shape'], { isKept: true });

/**
 * Connector positions are relative to their component: one at (5, 5) in a component at (10, 20)
 * gives (15, 25).
 */
function endPoint(component: Component | undefined, connector: { position: Point } | undefined): Point | undefined {
    if (!component || !connector) return undefined;
    const { x, y } = component.absolutePositionPoint;
    return { x: x + connector.position.x, y: y + connector.position.y };
}

/**
 * A missing component ends the check with a single error, as its connectors can't be looked up.
 * With both components there, each missing connector gets an error of its own, and types are
 * compared only when both connectors are found.
 */
function checkLine(line: ConnectionLine, messages: Message[]): void {
    const { sourceComponent, targetComponent, isValidSource: output, isValidTarget: input } = line;
    const error = (problem: string) => messages.push(new Message(MessageType.ERROR, `Connection line ${line.label}: ${problem}`, line));
    if (!sourceComponent && !targetComponent) error('no source and target component');
    else if (!sourceComponent) error('no source component');
    else if (!targetComponent) error('no target component');
    else {
        if (!output) error('no source component output');
        if (!input) error('no target component input');
        if (output && input && !isImplicitConversionPossible(output.type, input.type)) {
            const text = `Connection line incompatible data types: ${output.type} -> ${input.type}`;
            messages.push(new Message(MessageType.WARNING, text, line));
        }
    }
}
