import { observer } from 'mobx-react-lite';
import { getValueKind } from '../../../lvgl-widgets/common/properties/lvgl-expression-property.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findPropertyEditor, type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './lvgl-editors.css';

/** The record by which the present kind of value is edited. */
function getEditedInfo(object: QelObject, propertyInfo: PropertyInfo): PropertyInfo {
    const { propertyGridColumnComponent: _component, ...expression } = propertyInfo;
    if (getValueKind(object, propertyInfo.name) === 'expression') return expression;
    const { flowProperty: _flow, referencedObjectCollectionPath: _path, ...rest } = expression;
    const literal = typeof propertyInfo.literal === 'function' ? propertyInfo.literal(object) : propertyInfo.literal;
    return { ...rest, checkboxStyleSwitch: true, ...literal };
}

/** A value or an expression, and beside it which of the two. */
const ValueEditor = observer(function ValueEditor(props: PropertyEditorProps) {
    const { propertyInfo, objects, id, label, readOnly, updateObject } = props;
    const first = objects[0]!;
    const edited = getEditedInfo(first, propertyInfo);
    const kindName = `${propertyInfo.name}Type`;
    const kindInfo = getClassInfo(first).properties.find(({ name }) => name === kindName)!;
    const Value = findPropertyEditor(first, edited)?.Editor;
    const Kind = findPropertyEditor(first, kindInfo)!.Editor;
    return (
        <div className="lvgl-value">
            <div>{Value && <Value {...props} propertyInfo={edited} />}</div>
            <Kind
                {...props}
                id={`${id}-kind`}
                label={`Kind of ${label}`}
                propertyInfo={kindInfo}
                value={getValueKind(first, propertyInfo.name)}
                invalid={false}
                readOnly={readOnly}
                onChange={kind => updateObject({ [kindName]: kind })}
            />
        </div>
    );
});

registerNamedPropertyEditor('lvgl-value', ValueEditor);
