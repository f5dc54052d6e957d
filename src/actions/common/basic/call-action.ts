/*
 * Defines the flow step that calls a user action of the project. The action is found by its name
 * each time it is needed, and its kind decides on connectors, colours and what is built: an action
 * made as a flow adds its parameters and results, a native one has only sequence connectors
 * besides the step's own. The build then writes which flow to call and where its first parameter
 * and result stand among the connectors.
 */
import { COMPONENT_TYPE_CALL_ACTION_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { PaletteEntryLike } from '../../../pages/common/components/component-class-info.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { getParameterInputs, getResultOutputs } from '../../../pages/common/flows/flow-connectors.ts';
import {
    getAdditionalFlowPropertiesForUserProperties,
    type UserPropertyValues,
    userPropertyValuesProperty
} from '../../../pages/common/flows/user-property-values.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** Whether the called action is written in the code around the flows. Without a component, that of an entry of the palette. */
function isNative(component?: CallActionActionComponent, entry?: PaletteEntryLike, store?: ProjectStore): boolean {
    // An entry of the palette has no project of its own, so that of the store is used. Without
    // either, the answer is false.
    const project = component ? getProject(component) : store?.project;
    const name = component?.action ?? (entry?.props?.action as string | undefined);
    return project !== undefined && findAction(project, name)?.implementationType === 'native';
}

/** Runs a user action. Its connectors are the parameters of the action, by the ids of the components that declare them. */
export class CallActionActionComponent extends ActionComponent {
    /**
     * The name of the action, not its id. "declare" emits no field, so this class sets no value of
     * its own here.
     */
    declare action: string;
    /** Expressions for the action's user properties, by the ids of those. */
    declare userPropertyValues: UserPropertyValues;

    /**
     * Undefined when no name is set or no action has it; the methods below all have to handle
     * that.
     */
    get calledAction(): Action | undefined {
        return findAction(getProject(this), this.action);
    }

    /**
     * Without a known action only the step's own inputs are left. The sequence input of a flow
     * action must be connected if that flow has a start component; that of a native one, if the
     * step has no other inputs.
     */
    override getInputs(): ComponentInput[] {
        const { calledAction: action } = this;
        const own = super.getInputs();
        if (!action) return own;
        if (action.implementationType === 'native') return [{ ...sequenceInput, isOptionalInput: own.length > 0 }, ...own];
        return [{ ...sequenceInput, isOptionalInput: !action.startComponent }, ...getParameterInputs(action, this), ...own];
    }

    /**
     * A flow action gets a sequence output only if it has an end component to leave by; a native
     * one has it in any case.
     */
    override getOutputs(): ComponentOutput[] {
        const { calledAction: action } = this;
        if (!action) return super.getOutputs();
        if (action.implementationType === 'native') return [sequenceOutput, ...super.getOutputs()];
        return [...(action.endComponent ? [sequenceOutput] : []), ...getResultOutputs(action, this, true), ...super.getOutputs()];
    }

    /**
     * Lists the user properties, a line each, with the arrow showing the direction: "Limit ← speed
     * + 1" for a value that goes in, "Result → total" for an assignable one. A property without an
     * expression keeps its line, with nothing after the arrow.
     */
    override getBody(): string | undefined {
        const { userProperties = [] } = this.calledAction ?? {};
        if (userProperties.length === 0) return undefined;
        return userProperties
            .map(({ id, name, displayName, assignable }) => {
                return `${displayName || name} ${assignable ? '→' : '←'} ${this.userPropertyValues.values[id] ?? ''}`;
            })
            .join('\n');
    }

    /**
     * Writes three numbers, whose order and widths the reader of the build relies on: the flow's
     * index in 16 bits, then two connector positions in 8 bits each.
     */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { calledAction: action } = this;
        const isFlow = action !== undefined && action.implementationType !== 'native';
        const [input] = isFlow ? action.inputComponents : [];
        const [output] = isFlow ? action.outputComponents : [];
        // -1 stands for an action that isn't found.
        writer.writeInt16(action ? assets.getCalledFlowIndex(action, this) : -1);
        // Parameter inputs are named by the id of their component, so the first parameter is
        // looked up by that. If it stands third among the built inputs, 2 is written. findIndex
        // gives -1 when there is none, which an unsigned byte can't hold, so that becomes 0.
        writer.writeUint8(Math.max(this.buildInputs.findIndex(({ name }) => name === input?.objID), 0));
        // The same for the first result among the built outputs.
        writer.writeUint8(Math.max(this.buildOutputs.findIndex(({ name }) => name === output?.objID), 0));
    }

    static override classInfo: ClassInfo<CallActionActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_CALL_ACTION_ACTION,
        properties: [
            { name: 'action', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'actions', propertyGridGroup: 'specific' },
            userPropertyValuesProperty
        ],
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        getReferencedFlow: component => component.calledAction,
        label: ({ action }) => action || 'CallAction',
        componentPaletteGroupName: 'User Actions',
        // Called with a component, or with an entry of the palette and the store; isNative takes
        // both.
        getIcon: (...call: Parameters<typeof isNative>) => (isNative(...call) ? 'material:code' : 'material:account_tree'),
        componentHeaderColor: (...call) => (isNative(...call) ? '#9CBA93' : '#C7E9C0'),
        open: component => {
            const { calledAction: action } = component;
            // Shows the called action in the editor; without navigation nothing happens.
            if (action) getProjectStore(component).navigation?.showObjects([action]);
        },
        // Reports one problem at most: a name that is empty, or else one that no action has.
        check: (component, messages) => {
            const { action, calledAction } = component;
            if (!action) messages.push(propertyNotSetMessage(component, 'action'));
            else if (!calledAction) messages.push(propertyMessage(component, 'action', `Action "${action}" not found`));
        }
    });
}
// Registered under the type name by which saved projects refer to it.
registerClass('CallActionActionComponent', CallActionActionComponent);
