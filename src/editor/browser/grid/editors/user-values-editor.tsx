/*
 * Edits the values that selected components hold for the user properties of the flow they refer
 * to. The flow says which rows there are, while the values lie in a holder object inside each
 * component. One row writes to all the holders.
 */
import { observer } from 'mobx-react-lite';
import { getPropertyInfoForUserProperty, getReferencedFlow } from '../../../../pages/common/flows/user-property-values.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../../project/common/model/visit-objects.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../property-editors.ts';
import { PropertyRow } from '../property-row.tsx';
import { writeObjects } from '../write-objects.ts';

/** What a component gives to the page or action that it shows or calls: a row for each of its user properties. */
const UserValuesEditor = observer(function UserValuesEditor({ objects, propertyInfo, readOnly = false }: PropertyEditorProps) {
    const holders = objects.map(object => valueOf(object, propertyInfo)).filter(value => value instanceof QelObject);
    const flow = getReferencedFlow(objects[0]!);
    // Rows make sense only when each selected object has a holder and refers to the same flow,
    // since the values are kept by the ids of that flow's properties.
    const isShared = holders.length === objects.length && objects.every(object => getReferencedFlow(object) === flow);
    if (!flow || !isShared) return null;
    // The name is set after the spread so that it wins: a property with the id "a1" is read and
    // written at "values.a1" in the holder.
    return flow.userProperties.map(userProperty => (
        <PropertyRow
            key={userProperty.id}
            objects={holders}
            propertyInfo={{ ...getPropertyInfoForUserProperty(userProperty, holders[0]!), name: `values.${userProperty.id}` }}
            readOnly={readOnly}
            updateObject={values => writeObjects(holders, values)}
        />
    ));
});
registerNamedPropertyEditor('user-property-values', UserValuesEditor, {
    // Without a flow there is nothing inside, which gives an empty list.
    getInside: object => getReferencedFlow(object)?.userProperties.map(userProperty => getPropertyInfoForUserProperty(userProperty, object)) ?? []
});
