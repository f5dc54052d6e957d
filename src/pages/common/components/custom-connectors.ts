/*
 * Defines the inputs and outputs that users add to a component and keeps the connection lines in
 * step with them. Both classes get their record from one shared function, which receives only what
 * differs between the two directions. Lines refer to connectors by name, so hooks in that record
 * reroute the lines on a rename and delete them when the connector goes. The name validators serve
 * both the dialog for new connectors and later renames.
 */
import { type ImmediateValidator, validators } from '../../../base/common/validators.ts';
import { parseIdentifier } from '../../../base/common/identifier.ts';
import { migrateType } from '../../../flow/common/types/value-type-names.ts';
import { variableTypeProperty } from '../../../flow/common/types/value-type-property.ts';
import { typeField } from '../../../flow/common/variables/new-item.ts';
import '../../../flow/common/variables/unique-names.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, type JsonObject, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo, movesWithin } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { type FlowAround, getComponent, getFlowAround } from './component-around.ts';
import type { Component } from './component.ts';
import type { ComponentInput, ComponentOutput } from './connectors.ts';

const NOT_AN_IDENTIFIER =
    'Input name is not a valid identifier. Identifier starts with a letter or an underscore (_), followed by zero or more letters, digits, or underscores. Spaces are not allowed.';

/** The rule for names of the connectors that users add. For a new one pass `{}`. */
const uniqueAmong =
    (listName: 'customInputs' | 'customOutputs') =>
    (object: object, parent: QelObject[] | QelObject, propertyInfo?: PropertyInfo): ImmediateValidator =>
    (values, fieldName) => {
        // The component and its list are looked up at each validation, so connectors added since
        // the validator was made count as well.
        const component = getComponent(parent);
        if (!component) return 'Not component descendant';
        const name: string = values[fieldName];
        // An unchanged name passes before the other tests, as it would otherwise clash with itself
        // in the list. Without propertyInfo, as for a new connector, every name in the list
        // counts.
        if (propertyInfo && (object as JsonObject)[propertyInfo.name] === name) return null;
        if (!parseIdentifier(name)) return NOT_AN_IDENTIFIER;
        return component[listName].some(connector => connector.name === name) ? 'Input name is not unique' : null;
    };

export const componentInputUnique = uniqueAmong('customInputs');
export const componentOutputUnique = uniqueAmong('customOutputs');

/** An input that the user has added to a component; it serves as its own connector record. */
export class CustomInput extends QelObject implements ComponentInput {
    /**
     * Declared for the type only: a real field could be reset to undefined after the base
     * constructor has run.
     */
    declare name: string;
    declare type: string;

    get isSequenceInput(): boolean {
        return false;
    }

    /**
     * An input the user has added needs a line; without one the check reports 'No connection to
     * input "x"'.
     */
    get isOptionalInput(): boolean {
        return false;
    }

    static override classInfo: ClassInfo<CustomInput> = describeConnector({
        title: 'New Component Input',
        unique: componentInputUnique,
        reroute: (flow, component, oldName, newName) => flow.rerouteConnectionLinesInput(component, oldName, newName),
        deleteLines: (flow, component, name) => flow.deleteConnectionLinesToInput(component, name),
        // A function, so the class is looked up only when a new item is made and not while its own
        // static record is being built.
        getClass: () => CustomInput
    });
}
// Runs when the module is loaded, so the class is known by this name only after an import of this
// module.
registerClass('CustomInput', CustomInput);

export class CustomOutput extends QelObject implements ComponentOutput {
    declare name: string;
    declare type: string;

    get isSequenceOutput(): boolean {
        return false;
    }

    get isOptionalOutput(): boolean {
        return false;
    }

    static override classInfo: ClassInfo<CustomOutput> = describeConnector({
        title: 'New Component Output',
        unique: componentOutputUnique,
        reroute: (flow, component, oldName, newName) => flow.rerouteConnectionLinesOutput(component, oldName, newName),
        deleteLines: (flow, component, name) => flow.deleteConnectionLinesFromOutput(component, name),
        // The last custom output can't be removed from a component whose class needs one. With two
        // outputs either may go, and the rule then holds for the one that remains.
        isInseparable: component => component.customOutputs.length === 1 && getClassInfo(component).needsCustomOutput === true,
        getClass: () => CustomOutput
    });
}
registerClass('CustomOutput', CustomOutput);

/**
 * What differs between inputs and outputs. The functions that touch lines can rely on a flow and a
 * component, since the hooks below look both up first.
 */
interface Kind {
    title: string;
    unique: typeof componentInputUnique;
    reroute(flow: FlowAround, component: Component, oldName: string, newName: string): void;
    deleteLines(flow: FlowAround, component: Component, name: string): void;
    isInseparable?(component: Component): boolean;
    getClass(): QelObjectClass<CustomInput | CustomOutput>;
}

/** The record of a class of connectors, whose lines follow them. */
function describeConnector({ title, unique, reroute, deleteLines, isInseparable, getClass }: Kind): ClassInfo<CustomInput | CustomOutput> {
    return makeClassInfo<CustomInput | CustomOutput>({
        properties: [{ name: 'name', type: PropertyType.String, unique: true, uniqueValidator: unique }, variableTypeProperty],
        // Changes the type in the stored JSON before the object is loaded from it.
        beforeLoadHook: (_connector, json) => migrateType(json),
        // A connector that stands in no component, or whose kind has no such rule, can be removed
        // freely.
        isInseparable: connector => {
            const component = getComponent(connector);
            return component !== undefined && (isInseparable?.(component) ?? false);
        },
        newItem: async list => {
            const store = getProjectStore(list);
            // The empty object stands for the connector that doesn't exist yet, so a name already
            // in the list is refused.
            const checks = [validators.required, unique({}, list)];
            const { values } = await showGenericDialog(store, {
                dialogDefinition: { title, fields: [{ name: 'name', type: 'string', validators: checks }, typeField(list)] },
                values: {},
                modal: true,
                backdrop: 'static'
            });
            // The new connector is only returned here; adding it to the list is left to the
            // caller.
            return newObject(store, getClass(), { name: values.name, type: values.type });
        },
        // Must run before the new values are written, since the old name is read from the
        // connector itself. Renaming "x" to "x2" passes both names on. An update without a name,
        // such as a change of type, leaves the lines alone, as does a connector outside a flow.
        updateObjectValueHook: (connector, { name }) => {
            const component = getComponent(connector);
            const flow = component && getFlowAround(component);
            if (flow && name && connector.name && name !== connector.name) reroute(flow, component, connector.name, name);
        },
        // A move within the same component keeps the lines, because the connector is still there
        // under its name. In other cases they are deleted, so that no line points to a missing
        // connector.
        deleteObjectRefHook: (connector, options) => {
            const component = getComponent(connector);
            const flow = component && getFlowAround(component);
            if (flow && !movesWithin(component, options)) deleteLines(flow, component, connector.name);
        }
    });
}
