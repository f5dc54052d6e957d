/*
 * Two property editors that put a pair of fields side by side: a value with its kind, and a number
 * with its unit. Both find the second property by name on the first selected object, take ordinary
 * editors for the two records from findPropertyEditor, and write a change of the second property
 * through updateObject. They are registered by name as a side effect of importing the module.
 */
import { observer } from 'mobx-react-lite';
import { getValueKind } from '../../../lvgl-widgets/common/properties/lvgl-expression-property.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getPresentInfo } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { getPropertyValue } from '../grid/common-value.ts';
import { findPropertyEditor, type PropertyEditor, type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import './lvgl-editors.css';

/** The record by which the present kind of value is edited. */
function getEditedInfo(object: QelObject, { propertyGridColumnComponent: _component, ...propertyInfo }: PropertyInfo): PropertyInfo {
    const present = getPresentInfo(object, propertyInfo);
    // The comparison is with the stripped copy made in the parameter list, not with the record the
    // caller holds. Getting that same copy back means the property is edited under its own record;
    // otherwise the switch is added to a fresh copy, so the record from getPresentInfo stays
    // unchanged.
    return present === propertyInfo ? propertyInfo : { ...present, checkboxStyleSwitch: true };
}

/** A value or an expression, and beside it which of the two. */
const ValueEditor = observer(function ValueEditor(props: PropertyEditorProps) {
    const { propertyInfo, objects, id, label, readOnly, updateObject } = props;
    const first = objects[0]!;
    const edited = getEditedInfo(first, propertyInfo);
    // The kind of a property `x` is held in `xType`. The class has to declare it, as the lookup
    // below has no fallback.
    const kindName = `${propertyInfo.name}Type`;
    const kindInfo = getClassInfo(first).properties.find(({ name }) => name === kindName)!;
    // A record without an editor leaves the left cell empty, and the kind can still be changed.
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

/** A length and its unit. One that follows from the content is told, not typed. */
const LengthEditor = observer(function LengthEditor(props: PropertyEditorProps) {
    const { propertyInfo, objects, id, label, readOnly, updateObject } = props;
    const { propertyGridColumnComponent: _component, ...number } = propertyInfo;
    const first = objects[0] as LVGLWidget;
    const unitInfo = getClassInfo(first).properties.find(({ name }) => name === `${propertyInfo.name}Unit`)!;
    const unit = getPropertyValue(objects, unitInfo);
    // One widget sized by its content is enough to make the number read-only for the whole
    // selection.
    const followsContent = objects.some(widget => valueOf(widget, unitInfo) === 'content');
    // Only a widget selected alone has one size to tell: with a rect 120 wide, `width` shows 120.
    // Otherwise this is false, and spreading false keeps the value from the props.
    const measured = followsContent && objects.length === 1 && { value: first.rect[propertyInfo.name as 'width' | 'height'] };
    const [Value, Unit] = [number, unitInfo].map(info => findPropertyEditor(first, info)!.Editor) as [PropertyEditor, PropertyEditor];
    return (
        <div className="lvgl-value">
            <div className={followsContent ? 'lvgl-measured' : undefined}>
                <Value {...props} {...measured} propertyInfo={number} readOnly={readOnly || followsContent} />
            </div>
            <div className="lvgl-unit">
                <Unit
                    {...props}
                    id={`${id}-unit`}
                    label={`Unit of ${label}`}
                    propertyInfo={unitInfo}
                    value={unit?.value}
                    mixed={!unit}
                    invalid={false}
                    onChange={value => updateObject({ [unitInfo.name]: value })}
                />
            </div>
        </div>
    );
});

registerNamedPropertyEditor('lvgl-length', LengthEditor);
