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
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getComponent, getFlow } from './component-around.ts';
import type { ComponentInput, ComponentOutput } from './connectors.ts';

const NOT_AN_IDENTIFIER =
    'Input name is not a valid identifier. Identifier starts with a letter or an underscore (_), followed by zero or more letters, digits, or underscores. Spaces are not allowed.';

/** The rule for names of the connectors that users add. For a new one pass `{}`. */
const uniqueAmong =
    (listName: 'customInputs' | 'customOutputs') =>
    (object: object, parent: QelObject[] | QelObject, propertyInfo?: PropertyInfo): ImmediateValidator =>
    (values, fieldName) => {
        const component = getComponent(parent);
        if (!component) return 'Not component descendant';
        const name: string = values[fieldName];
        if (propertyInfo && (object as JsonObject)[propertyInfo.name] === name) return null;
        if (!parseIdentifier(name)) return NOT_AN_IDENTIFIER;
        return component[listName].some(connector => connector.name === name) ? 'Input name is not unique' : null;
    };

export const componentInputUnique = uniqueAmong('customInputs');
export const componentOutputUnique = uniqueAmong('customOutputs');

/** An input that the user has added to a component; it serves as its own connector record. */
export class CustomInput extends QelObject implements ComponentInput {
    declare name: string;
    declare type: string;

    get isSequenceInput(): boolean {
        return false;
    }

    get isOptionalInput(): boolean {
        return false;
    }

    static override classInfo: ClassInfo<CustomInput> = makeClassInfo({
        properties: [{ name: 'name', type: PropertyType.String, unique: true, uniqueValidator: componentInputUnique }, variableTypeProperty],
        beforeLoadHook: (_input, json) => migrateType(json),
        newItem: list => newConnector(list, 'New Component Input', componentInputUnique({}, list), CustomInput),
        updateObjectValueHook: (input, { name }) => {
            const component = getComponent(input);
            if (component && name && input.name && name !== input.name)
                getFlow(component)?.rerouteConnectionLinesInput(component, input.name, name);
        },
        deleteObjectRefHook: (input, options) => {
            const component = getComponent(input);
            if (component && !options?.dropPlace) getFlow(component)?.deleteConnectionLinesToInput(component, input.name);
        }
    });
}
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

    static override classInfo: ClassInfo<CustomOutput> = makeClassInfo({
        properties: [{ name: 'name', type: PropertyType.String, unique: true, uniqueValidator: componentOutputUnique }, variableTypeProperty],
        beforeLoadHook: (_output, json) => migrateType(json),
        newItem: list => newConnector(list, 'New Component Output', componentOutputUnique({}, list), CustomOutput),
        updateObjectValueHook: (output, { name }) => {
            const component = getComponent(output);
            if (component && name && output.name && name !== output.name)
                getFlow(component)?.rerouteConnectionLinesOutput(component, output.name, name);
        },
        deleteObjectRefHook: (output, options) => {
            const component = getComponent(output);
            if (component && !options?.dropPlace) getFlow(component)?.deleteConnectionLinesFromOutput(component, output.name);
        }
    });
}
registerClass('CustomOutput', CustomOutput);

async function newConnector<T extends CustomInput | CustomOutput>(
    list: QelObject[],
    title: string,
    nameValidator: ImmediateValidator,
    connectorClass: QelObjectClass<T>
): Promise<T> {
    const store = getProjectStore(list);
    const { values } = await showGenericDialog(store, {
        dialogDefinition: { title, fields: [{ name: 'name', type: 'string', validators: [validators.required, nameValidator] }, typeField] },
        values: {},
        modal: true,
        backdrop: 'static'
    });
    const { name, type } = values;
    return newObject(store, connectorClass, { name, type } as never);
}
