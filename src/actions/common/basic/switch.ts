/*
 * Defines a component with an ordered list of cases, each with a condition and, if wanted, an
 * output and a value for it. The outputs of the component are derived from the names in the cases,
 * and connection lines refer to outputs by name. The hooks of a case therefore reroute or delete
 * its lines when its name changes or the case goes, unless another case uses the same output. The
 * build turns the names into places among the component's outputs.
 */
import { COMPONENT_TYPE_SWITCH_ACTION } from '../../../flow/common/component-type-ids.ts';
import { checkExpression } from '../../../flow/common/expression/expression.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { checkPart } from '../../../pages/common/components/check-part.ts';
import { getComponent } from '../../../pages/common/components/component-around.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { componentOutputUnique } from '../../../pages/common/components/custom-connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { movesWithin } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';

/** A case without a name has no output. */
const uniqueOutput: typeof componentOutputUnique = (test, list, propertyInfo) => {
    // The general check for output names comes last: an empty name is accepted before it, and a
    // name that another case has gets its own message.
    const check = componentOutputUnique(test, list, propertyInfo);
    return (values, name) => {
        if (!values[name]) return null;
        // The case itself is left out of the comparison, so keeping its present name is no clash.
        const isTaken = (list as SwitchTest[]).some(other => other !== test && other.outputName === values[name]);
        return isTaken ? 'Output name is not unique' : check(values, name);
    };
};

/** One case: what leaves through which output when. */
export class SwitchTest extends QelObject {
    declare condition: string;
    /**
     * Serves as the name of the component's output, so the lines that leave the case hang on it.
     * May be empty.
     */
    declare outputName: string;
    /**
     * May be empty; the build then writes the expression true in its place.
     */
    declare outputValue: string;

    static override classInfo: ClassInfo<SwitchTest> = makeClassInfo({
        defaultValue: {},
        properties: [
            makeExpressionProperty({ name: 'condition', displayName: 'When' }, 'boolean'),
            { name: 'outputName', displayName: 'Then output', type: PropertyType.String, isOptional: true, unique: true, uniqueValidator: uniqueOutput, isUniqueByOwnRule: true },
            makeExpressionProperty({ name: 'outputValue', displayName: 'With value', isOptional: true }, 'any')
        ],
        // A collapsed case reads like "WHEN a > 1 THEN OUTPUT high WITH VALUE a"; the last part
        // appears only when there is a value.
        listLabel: ({ condition, outputName, outputValue }, isCollapsed) => {
            const value = outputValue ? ` WITH VALUE ${outputValue}` : '';
            return isCollapsed ? `WHEN ${condition ?? ''} THEN OUTPUT ${outputName ?? ''}${value}` : '';
        },
        check: (test, messages) => {
            checkPart(test, 'condition', 'condition expression', checkExpression, messages);
            // An empty value is allowed and so isn't checked, whereas the condition is checked
            // even when empty.
            if (test.outputValue) checkPart(test, 'outputValue', 'output value expression', checkExpression, messages);
        },
        // Relies on running before the new values are applied: test still has the old name and
        // values has the new one. An update that doesn't mention the name, or sets it to what it
        // was, leaves the lines alone.
        updateObjectValueHook: (test, values) => {
            if (!('outputName' in values) || values.outputName === test.outputName) return;
            // Without a name the case has no output any more, so its lines have nowhere to start.
            if (!values.outputName) deleteLines(test);
            else if (hasOwnOutput(test)) getFlow(test)?.rerouteConnectionLinesOutput(getComponent(test)!, test.outputName, values.outputName);
        },
        // Moving a case within its component deletes it from its old place as well, but the output
        // lives on, so the lines have to stay.
        deleteObjectRefHook: (test, options) => {
            const component = getComponent(test);
            if (component && !movesWithin(component, options)) deleteLines(test);
        }
    });
}
registerClass('SwitchTest', SwitchTest);

/** Older files have cases that share an output. */
function hasOwnOutput(test: SwitchTest): boolean {
    // False for a case without a name, and false for each of two cases that are both called high,
    // so changing one of them doesn't take lines from the other. The case must still stand in its
    // component.
    const { tests } = getComponent(test) as SwitchActionComponent;
    return Boolean(test.outputName) && !tests.some(other => other !== test && other.outputName === test.outputName);
}

/**
 * Has to be called while the case still has its old name and its place in the component, since
 * both are needed to find the lines. Does nothing if the output is shared.
 */
function deleteLines(test: SwitchTest): void {
    if (hasOwnOutput(test)) getFlow(test)?.deleteConnectionLinesFromOutput(getComponent(test)!, test.outputName);
}

/** Goes on through the output of the first case that applies. */
export class SwitchActionComponent extends ActionComponent {
    /**
     * The order matters, as the first case that applies decides.
     */
    declare tests: SwitchTest[];

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // Cases without a name are skipped, so the place of an output can't be told from the place
        // of its case: with the first of two cases unnamed, the second one has the first case
        // output.
        const cases = this.tests.filter(({ outputName }) => outputName);
        return [
            sequenceOutput,
            ...cases.map(({ outputName }) => ({ name: outputName, type: 'any', isSequenceOutput: true, isOptionalOutput: false })),
            ...super.getOutputs()
        ];
    }

    override getBody(): string {
        // Shows condition and value, like "#1 a > 1 → a", but not the name of the output.
        return this.tests
            .map(({ condition, outputValue }, index) => `#${index + 1} ${condition ?? ''}${outputValue ? ` → ${outputValue}` : ''}`)
            .join('\n');
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // A case without an output decides all the same, so it leads to one that isn't there.
        const outputs = this.buildOutputs.map(({ name }) => name);
        // A Map keeps the last value given for a key, so the pairs are reversed to let the first
        // place win where cases share a name: high at places 1 and 2 gives 1.
        const places = new Map(outputs.map((name, place) => [name, place] as const).reverse());
        writer.writeArray(this.tests, ({ condition, outputName, outputValue }) => {
            // The number of outputs is one past the last place: with outputs 0 to 2 it is 3. It
            // must be ?? and not ||, or place 0 would be taken for a missing one.
            writer.writeUint32((outputName ? places.get(outputName) : undefined) ?? outputs.length);
            writer.writeObjectOffset(() => assets.writeExpression(writer, this, condition));
            // The value is written even when it is empty, as the expression true, so each element
            // has the same three parts.
            writer.writeObjectOffset(() => assets.writeExpression(writer, this, outputValue || 'true'));
        });
    }

    static override classInfo: ClassInfo<SwitchActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:call_split',
        flowComponentId: COMPONENT_TYPE_SWITCH_ACTION,
        properties: [
            {
                name: 'tests',
                displayName: 'Cases',
                type: PropertyType.Array,
                typeClass: SwitchTest,
                propertyGridGroup: 'specific',
                enumerable: false,
                partOfNavigation: false
            }
        ],
        defaultValue: { tests: [{}] as never },
        label: () => 'SwitchCase',
        componentPaletteLabel: 'SwitchCase',
        componentHeaderColor: '#AAAA66'
    });
}
registerClass('SwitchActionComponent', SwitchActionComponent);
// Each line that leaves it looks for its output among all of them.
cacheGetters(SwitchActionComponent, ['outputs'], { isKept: true });
