/*
 * Models the record types of a project: a structure is a named list of fields, and each field has
 * a name and a value type. Types in older files are brought up to date while a field is loaded,
 * before the object exists, so the rest of the code meets only current type texts. New fields and
 * structures come from a dialog, and a field's type is validated there and again by the check.
 */
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isValidType } from '../types/project-value-types.ts';
import { migrateType } from '../types/value-type-names.ts';
import { variableTypeProperty } from '../types/value-type-property.ts';
import { newNamedItem, typeField } from './new-item.ts';

export class StructureField extends QelObject {
    declare name: string;
    declare type: string;

    static override classInfo: ClassInfo<StructureField> = makeClassInfo({
        defaultValue: {},
        properties: [{ name: 'name', type: PropertyType.String, uniqueIdentifier: true }, variableTypeProperty],
        label: ({ name }) => name,
        listLabel: ({ name, type }) => `${name}: ${type}`,
        // A record with `type: 'struct'` and `structure: 'Point'` is changed in place to `type:
        // 'struct:Point'`.
        beforeLoadHook: (_field, json) => migrateType(json),
        // Without a `toJson` the entered name and type become the field as they are, so the names
        // of the dialog fields must match the properties.
        newItem: list => newNamedItem(list, { title: 'New Structure Field', fields: [typeField(list)], objectClass: StructureField }),
        check: (field, messages) => {
            if (!field.name) messages.push(propertyNotSetMessage(field, 'name'));
            // A type that was valid when chosen can stop being so, for instance when the structure
            // it names is renamed or removed, hence the test against the project as it is now.
            if (!field.type) messages.push(propertyNotSetMessage(field, 'type'));
            else if (!isValidType(getProject(field), field.type)) messages.push(new Message(MessageType.ERROR, 'Invalid type', field));
        }
    });
}
registerClass('StructureField', StructureField);

/** A record type that the project defines. */
export class Structure extends QelObject {
    declare name: string;
    declare fields: StructureField[];

    get fieldsMap(): ReadonlyMap<string, StructureField> {
        // Of two fields with the same name the later one is found.
        return new Map(this.fields.map(field => [field.name, field]));
    }

    static override classInfo: ClassInfo<Structure> = makeClassInfo({
        defaultValue: {},
        properties: [
            { name: 'name', type: PropertyType.String, uniqueIdentifier: true },
            { name: 'fields', type: PropertyType.Array, typeClass: StructureField }
        ],
        label: ({ name }) => name,
        propertiesPanelLabel: ({ name }) => `Structure: ${name}`,
        // Only the name is asked for; fields are added to the structure afterwards.
        newItem: list => newNamedItem(list, { title: 'New Structure', objectClass: Structure })
    });
}
registerClass('Structure', Structure);
cacheGetters(Structure, ['fieldsMap'], { isKept: true });
