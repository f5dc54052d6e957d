/*
 * Lets a sequence jump to another place in the same flow without a drawn line. The link is made by
 * text alone: the OUT side names a label, and the IN side with the same label is where the
 * sequence goes on. Both use findLabels, the OUT side to find its target for the check and for the
 * index it writes, the IN side to report duplicates. Renaming one side therefore cuts the link
 * until the other follows.
 */
import { COMPONENT_TYPE_LABEL_IN_ACTION, COMPONENT_TYPE_LABEL_OUT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { noConnectorsOfUsers } from './no-connectors-of-users.ts';

/**
 * Has to stand above the classes, as does labelOf, because their static classInfo reads both while
 * the module loads.
 */
const labelProperty = { name: 'label', type: PropertyType.String, propertyGridGroup: 'specific' } as const;
const labelOf = ({ label }: { label?: string }) => label || '<No Label>';

/** Where a flow comes from that has left it at a "Label OUT" of the same name. */
export class LabelInActionComponent extends ActionComponent {
    declare label: string;

    override getOutputs(): ComponentOutput[] {
        // The parent's outputs are not added, so this is the only one.
        return [{ ...sequenceOutput, isOptionalOutput: false }];
    }

    static override classInfo: ClassInfo<LabelInActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_LABEL_IN_ACTION,
        properties: [labelProperty, ...noConnectorsOfUsers],
        label: labelOf,
        componentPaletteLabel: 'Label IN',
        componentHeaderColor: '#c9e4de',
        icon: 'material:label_outline',
        // The search finds the component itself too, so a unique label gives 1 and a larger number
        // means a duplicate. Two equal labels each get the message.
        check: (component, messages) => {
            const { label } = component;
            if (!label) messages.push(propertyNotSetMessage(component, 'label'));
            else if (findLabels(component, label).length > 1) {
                const text = `Label name "${label}" is not unique, each Label IN component must have unique label.`;
                messages.push(propertyMessage(component, 'label', text));
            }
        }
    });
}
registerClass('LabelInActionComponent', LabelInActionComponent);

/** Lets the flow go on at another place without a line. */
export class LabelOutActionComponent extends ActionComponent {
    declare label: string;

    override getInputs(): ComponentInput[] {
        return [{ ...sequenceInput, isOptionalInput: false }];
    }

    /**
     * Takes the first match in the order of the flow's components, or undefined if there is none.
     */
    get labelInComponent(): LabelInActionComponent | undefined {
        return findLabels(this, this.label)[0];
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { labelInComponent } = this;
        // Signed, so that -1 can say that no target was found; a real index can go up to 32767.
        writer.writeInt16(labelInComponent ? assets.getComponentIndex(labelInComponent) : -1);
    }

    static override classInfo: ClassInfo<LabelOutActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_LABEL_OUT_ACTION,
        properties: [labelProperty, ...noConnectorsOfUsers],
        label: labelOf,
        componentPaletteLabel: 'Label OUT',
        componentHeaderColor: '#c9e4de',
        icon: 'material:label',
        // An unset label gets just the "not set" message; the missing target is reported only for
        // a label that has text.
        check: (component, messages) => {
            const { label, labelInComponent } = component;
            if (!label) messages.push(propertyNotSetMessage(component, 'label'));
            else if (!labelInComponent) messages.push(propertyMessage(component, 'label', `Label IN component with label "${label}" is not found`));
        }
    });
}
registerClass('LabelOutActionComponent', LabelOutActionComponent);

/**
 * Labels must be equal to the letter, case included; a component without a flow gets an empty
 * array. This constant is set after the classes, which works because they use it inside methods
 * and checks, not while the class bodies are evaluated.
 */
const findLabels = (component: ActionComponent, label: string): LabelInActionComponent[] =>
    (getFlow(component)?.components ?? []).filter(other => other instanceof LabelInActionComponent).filter(other => other.label === label);
