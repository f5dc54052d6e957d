import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';

/** The property "type" of everything that has a value type. The reference search knows type texts by this very record. */
export const variableTypeProperty: PropertyInfo & { name: 'type' } = {
    name: 'type',
    type: PropertyType.String,
    isValueType: true,
    monospaceFont: true,
    propertyGridColumnComponent: 'value-type'
};

/** The type of the dialog field in which a value type is picked. */
export const VALUE_TYPE_FIELD = 'value-type';
