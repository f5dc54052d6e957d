/*
 * Defines the two ends of an action's interface: a component whose sequence output also carries a
 * typed value into the flow, and one whose sequence input takes a typed value out of it. In the
 * build each is a single byte, its place in the flow's own list of input or output components, so
 * that byte has a meaning only together with the order of that list. The two class infos mirror
 * each other in label, type migration and checks, so a change to one usually belongs in the other
 * too.
 */
import { COMPONENT_TYPE_INPUT_ACTION, COMPONENT_TYPE_OUTPUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { migrateType } from '../../../flow/common/types/value-type-names.ts';
import { variableTypeProperty } from '../../../flow/common/types/value-type-property.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { NOT_NAMED_LABEL } from '../../../pages/common/flows/flow-connectors.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

/** What callers see of a parameter that has no name. */
const labelOf = ({ name }: { name: string }) => name || NOT_NAMED_LABEL;

/** Gives out what the caller of the action has put in. */
export class InputActionComponent extends ActionComponent {
    declare name: string;
    declare inputType: string;

    override getOutputs(): ComponentOutput[] {
        // The spread makes a copy, so setting the type here doesn't touch the shared
        // sequenceOutput that other components use. One line thus carries both the sequence and
        // the value.
        return [{ ...sequenceOutput, type: this.inputType, isOptionalOutput: false }, ...super.getOutputs()];
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // Places count from 0, so the third input of a flow is written as 2, and one byte has room
        // for places up to 255. The component has to be part of a flow by now, as getFlow is taken
        // to find one.
        writer.writeUint8(getFlow(this)!.inputComponents.indexOf(this));
    }

    static override classInfo: ClassInfo<InputActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:login',
        flowComponentId: COMPONENT_TYPE_INPUT_ACTION,
        isParameter: true,
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'specific' },
            { ...variableTypeProperty, name: 'inputType', displayName: 'Type', propertyGridGroup: 'specific' }
        ],
        label: labelOf,
        componentHeaderColor: '#abc2a6',
        enabledInComponentPalette: isNotForLiteProjects,
        // The type is migrated in the JSON under the name of the property, so the string here has
        // to change along with inputType.
        beforeLoadHook: (_component, json) => migrateType(json, 'inputType'),
        check: (component, messages) => {
            // The two checks don't depend on each other: a component with neither name nor type
            // gets two messages. An empty string counts as not set.
            if (!component.name) messages.push(propertyNotSetMessage(component, 'name'));
            if (!component.inputType) messages.push(propertyNotSetMessage(component, 'inputType'));
        }
    });
}
registerClass('InputActionComponent', InputActionComponent);

/** Gives a result to the caller of the action. */
export class OutputActionComponent extends ActionComponent {
    declare name: string;
    declare outputType: string;

    override getInputs(): ComponentInput[] {
        // As with the output of an input parameter, a copy of the shared connector is changed,
        // here only to make it one that isn't optional. The type is not put on it but stays in
        // outputType.
        return [{ ...sequenceInput, isOptionalInput: false }, ...super.getInputs()];
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // Outputs are numbered apart from inputs, so the first input and the first output of a
        // flow are both written as 0.
        writer.writeUint8(getFlow(this)!.outputComponents.indexOf(this));
    }

    static override classInfo: ClassInfo<OutputActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:logout',
        flowComponentId: COMPONENT_TYPE_OUTPUT_ACTION,
        isParameter: true,
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'specific' },
            { ...variableTypeProperty, name: 'outputType', displayName: 'Type', propertyGridGroup: 'specific' }
        ],
        label: labelOf,
        componentHeaderColor: '#abc2a6',
        enabledInComponentPalette: isNotForLiteProjects,
        // Has to name the same property as the class info above, which here is outputType.
        beforeLoadHook: (_component, json) => migrateType(json, 'outputType'),
        check: (component, messages) => {
            if (!component.name) messages.push(propertyNotSetMessage(component, 'name'));
            if (!component.outputType) messages.push(propertyNotSetMessage(component, 'outputType'));
        }
    });
}
registerClass('OutputActionComponent', OutputActionComponent);
