/*
 * Turns the default value of a variable into text that can stand as an expression, and passes over
 * objects of other classes. What happens depends on the type; types not named here keep their
 * value.
 */
import { escapeCString } from '../../../base/common/c-strings.ts';
import { isArrayType, isEnumType } from '../../../flow/common/types/value-type-names.ts';
import { Variable } from '../../../flow/common/variables/variable.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** Default values become expressions; the code of a device that stood there is kept in the description. */
export function convertVariableToFlows(object: QelObject): void {
    if (!(object instanceof Variable)) return;
    const { type = '', defaultValue, description } = object;
    const update = (values: Partial<Record<'type' | 'defaultValue' | 'description', string>>) =>
        getProjectStore(object).updateObject<Variable>(object, values);
    // The old default goes below the description: "The mode" and "ON" become two lines, while "5"
    // without a description stands alone. Without a default the description isn't touched.
    const withOldDefault = defaultValue ? { description: [description, defaultValue].filter(Boolean).join('\n') } : {};
    if (type === 'string') {
        if (defaultValue) update({ defaultValue: escapeCString(defaultValue) });
    } else if (type === 'integer' || type === 'float' || isEnumType(type)) update({ ...withOldDefault, defaultValue: '0' });
    else if (type === 'array' || isArrayType(type)) update({ ...withOldDefault, type: 'array:any', defaultValue: 'null' });
}
