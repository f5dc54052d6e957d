/*
 * Describes an SCPI command with its parameters and its response as project objects, whose class
 * information tells the editor how to show, check, load and create them. A command owns a list of
 * parameters and one response, and both hold lists of value types that are edited through one
 * shared property definition. Whether a command is a query follows from its name alone, and this
 * decides which properties are shown and whether the response needs a type. The checks look at the
 * parent of an object, so they need objects that are already in the project tree.
 */
import { newNamedItem } from '../../../flow/common/variables/new-item.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, type JsonObject, makeClassInfo, type PropertyInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { checkOwnName } from './check-own-name.ts';
import { chooseValueTypes } from './choose-value-types.ts';
import { ScpiParameterType, ScpiResponseType } from './value-types.ts';

/** The types are chosen together, in a dialog. */
const typeList = (of: 'parameter' | 'response'): PropertyInfo<ScpiParameter | ScpiResponse> & { name: 'type' } => ({
    name: 'type',
    type: PropertyType.Array,
    typeClass: of === 'parameter' ? ScpiParameterType : ScpiResponseType,
    propertyGridColumnComponent: 'chosen-list',
    // The dialog starts from the present list, and its answer holds a whole new list. The caller
    // can thus apply it as one update, which one undo takes back.
    onSelect: async object => ({ type: await chooseValueTypes(getProjectStore(object), object.type, of) })
});

/**
 * A parameter loaded without types gets an empty list, so `type` is read without a null check. The
 * name can be missing in spite of its declaration, hence the fallbacks below.
 */
export class ScpiParameter extends QelObject {
    declare name: string;
    declare type: ScpiParameterType[];
    declare isOptional?: boolean;
    declare description?: string;

    static override classInfo: ClassInfo<ScpiParameter> = makeClassInfo({
        defaultValue: { type: [] },
        properties: [
            { name: 'name', type: PropertyType.String },
            typeList('parameter'),
            { name: 'isOptional', type: PropertyType.Boolean, displayName: 'Is optional?', checkboxStyleSwitch: true },
            { name: 'description', type: PropertyType.MultilineText }
        ],
        // A collapsed entry has to tell everything in one line; for an open one the name is
        // enough.
        listLabel: (parameter, isCollapsed) => (isCollapsed ? describe(parameter) : (parameter.name ?? '')),
        check: checkParameter
    });
}
registerClass('ScpiParameter', ScpiParameter);

/**
 * An optional parameter "a" of the types nr1 and nr3 gives "a: Nr1, Nr3 (Optional)". An empty
 * description is left out, and so is a missing name, which leaves the text to begin with the
 * colon.
 */
function describe({ name, type, isOptional, description }: ScpiParameter): string {
    const details = [isOptional ? 'Optional' : 'Mandatory', ...(description ? [`Description=${description}`] : [])];
    return `${name ?? ''}: ${type.map(getLabel).join(', ')} (${details.join(', ')})`;
}

function checkParameter(parameter: ScpiParameter, messages: Message[]): void {
    if (!parameter.name) messages.push(propertyNotSetMessage(parameter, 'name'));
    checkOwnName(parameter, 'Parameter', messages);
    // The parent of a parameter is the array that holds it, not the command, so its index tells
    // what comes before it.
    const parameters = getParent(parameter) as ScpiParameter[];
    // Values are told apart by their position, so after one that may be left out no mandatory one
    // can follow. With the flags optional, mandatory, mandatory, both the second and the third get
    // the message, since each looks at everything before it.
    const followsOptional = parameters.slice(0, parameters.indexOf(parameter)).some(({ isOptional }) => isOptional);
    if (followsOptional && !parameter.isOptional) messages.push(propertyMessage(parameter, 'isOptional', 'Parameter must be optional'));
    if (parameter.type.length === 0) messages.push(propertyNotSetMessage(parameter, 'type'));
}

export class ScpiResponse extends QelObject {
    declare type: ScpiResponseType[];
    declare description?: string;

    static override classInfo: ClassInfo<ScpiResponse> = makeClassInfo({
        defaultValue: { type: [] },
        properties: [typeList('response'), { name: 'description', type: PropertyType.MultilineText, isOptional: true }],
        // The hook changes the JSON in place, before the properties are read from it, so the rest
        // of the loading sees only lists.
        beforeLoadHook: (_, json) => takeSingleType(json),
        check: (response, messages) => {
            // The response is held by a property and not by a list, so here the parent is the
            // command itself. A command that is no query sends no answer, and its empty type list
            // is fine.
            const isAnswer = (getParent(response) as ScpiCommand).isQuery;
            if (isAnswer && response.type.length === 0) messages.push(propertyNotSetMessage(response, 'type'));
        }
    });
}
registerClass('ScpiResponse', ScpiResponse);

/** A response once had one type. */
function takeSingleType(json: JsonObject): void {
    const { type, enumeration } = json;
    // A list is the present form and stays untouched, so converting the same JSON again changes
    // nothing.
    if (Array.isArray(type)) return;
    // The enumeration moves from the response into the entry of the list; the description stays
    // where it is.
    delete json.enumeration;
    // The type "discrete" with the enumeration "Range" becomes one entry with both. A missing or
    // empty type becomes an empty list, and the key `enumeration` is set only if there was one.
    json.type = type ? [enumeration === undefined ? { type } : { type, enumeration }] : [];
}

export class ScpiCommand extends QelObject {
    /** As documented, such as "MEASure[:SCALar]:VOLTage?". */
    declare name: string;
    declare description?: string;
    declare helpLink?: string;
    /** The build configurations whose instrument extensions have the command; absent: all. */
    declare usedIn?: string[];
    declare parameters: ScpiParameter[];
    /**
     * Present for commands that are no queries too, as the default value supplies one without
     * types.
     */
    declare response: ScpiResponse;
    declare sendsBackDataBlock?: boolean;

    /**
     * Blanks at the end do not count, so "A? " is a query. A command without a name is none.
     */
    get isQuery(): boolean {
        return this.name?.trim().endsWith('?') ?? false;
    }

    static override classInfo: ClassInfo<ScpiCommand> = makeClassInfo({
        defaultValue: { parameters: [], response: { type: [] } },
        properties: [
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            { name: 'helpLink', type: PropertyType.String },
            { name: 'usedIn', type: PropertyType.ConfigurationReference, referencedObjectCollectionPath: 'settings/build/configurations' },
            { name: 'parameters', type: PropertyType.Array, typeClass: ScpiParameter },
            { name: 'response', type: PropertyType.Object, typeClass: ScpiResponse, hideInPropertyGrid: command => !command.isQuery },
            {
                name: 'sendsBackDataBlock',
                type: PropertyType.Boolean,
                displayName: 'This command sends back data block',
                defaultValue: false,
                // The counterpart of the response above: a query shows its response, any other
                // command shows this switch, so the grid never has both.
                hideInPropertyGrid: command => command.isQuery
            }
        ],
        newItem: list => newNamedItem(list, { title: 'New Command', objectClass: ScpiCommand, isFreeText: true })
    });
}
registerClass('ScpiCommand', ScpiCommand);
