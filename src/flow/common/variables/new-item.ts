import { type ImmediateValidator, validators, type Values } from '../../../base/common/validators.ts';
import { type GenericDialogField, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { isValidType } from '../types/project-value-types.ts';
import { getTypeChoices } from '../types/type-choices.ts';
import { VALUE_TYPE_FIELD } from '../types/value-type-property.ts';

declare module '../../../project/common/dialogs/project-dialogs.ts' {
    interface GenericDialogField {
        /** While it answers false the field is neither shown nor checked. */
        visible?: (values: Values) => boolean;
    }
}

interface NewItem<T extends QelObject> {
    title: string;
    /** Beside required and an identifier; absent: unique in the list. */
    nameValidator?: ImmediateValidator;
    /** The name need be no identifier. */
    isFreeText?: boolean;
    /** The fields that follow the name. */
    fields?: GenericDialogField[];
    /** The JSON of the object; absent: what was entered. */
    toJson?(values: Values): Record<string, unknown>;
    objectClass: QelObjectClass<T>;
}

/** Asks for the type of what will stand in a list. */
export const typeField = (list: QelObject[]): GenericDialogField => ({
    name: 'type',
    type: VALUE_TYPE_FIELD,
    validators: [validators.required, ({ type }) => findTypeProblem(getProject(list), String(type ?? ''))]
});

function findTypeProblem(project: Project, type: string): string | null {
    const types = getTypeChoices(project).flatMap(({ types }) => types);
    if (!type || types.includes(type) || isValidType(project, type)) return null;
    const meant = types.find(name => name.toLowerCase().includes(type.trim().toLowerCase()));
    return `There is no type "${type}".${meant ? ` Is "${meant}" meant?` : ''}`;
}

/** Asks for a name and more, and makes an object for the list of it. */
export async function newNamedItem<T extends QelObject>(list: QelObject[], item: NewItem<T>): Promise<T> {
    const { title, nameValidator = validators.unique({}, list), isFreeText = false, fields = [], toJson = values => values, objectClass } = item;
    const store = getProjectStore(list);
    const identifier = isFreeText ? [] : [validators.identifierValidator];
    const { values } = await showGenericDialog(store, {
        dialogDefinition: {
            title,
            fields: [
                { name: 'name', type: 'string', validators: [validators.required, ...identifier, nameValidator] },
                ...fields
            ]
        },
        values: {},
        modal: true,
        backdrop: 'static'
    });
    return newObject(store, objectClass, toJson(values));
}
