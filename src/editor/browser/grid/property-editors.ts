import { observer } from 'mobx-react-lite';
import type { FunctionComponent } from 'react';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import type { FieldProps } from '../../../ui/browser/property/fields.tsx';
import type { EditStep } from './edit-step.ts';

/** What the editor of a property is given, for one object or several. The row around it has the name, the menu and the marks. */
export interface PropertyEditorProps extends Pick<FieldProps<any>, 'id' | 'label' | 'readOnly' | 'mixed' | 'invalid' | 'value' | 'title'> {
    label: string;
    propertyInfo: PropertyInfo;
    objects: readonly QelObject[];
    /** Writes the new value to all objects. */
    onChange(value: unknown): void;
    /** Writes several properties of all objects. */
    updateObject(values: Record<string, unknown>): void;
    /** Holds all that is changed until the focus leaves the row. */
    step: EditStep;
}

export type PropertyEditor = FunctionComponent<PropertyEditorProps>;

/**
 * "cell": beside the name of the property. "row": in the whole row. "section": there too, with properties that have rows, and
 * undo steps, of their own. "rows": the editor draws all of its rows itself.
 */
export type EditorPlace = 'cell' | 'row' | 'section' | 'rows';

/** What the editor shows that the record of its property doesn't tell: a search looks there too. */
type GetInside = (object: QelObject) => readonly PropertyInfo[];

interface FoundEditor {
    Editor: PropertyEditor;
    place: EditorPlace;
    getInside?: GetInside | undefined;
}

const byType = new Map<PropertyType, FoundEditor>();
const byName = new Map<string, { Editor: PropertyEditor; isSection: boolean; getInside: GetInside | undefined }>();
let expressionEditor: PropertyEditor | undefined;

/** Whatever an editor reads of its objects and their project may change while it is shown. */
const observing = (Editor: PropertyEditor): PropertyEditor => (typeof Editor === 'function' ? observer(Editor) : Editor);

/** The editor of all properties of a type. */
export function registerPropertyEditor(type: PropertyType, Editor: PropertyEditor, place: EditorPlace = 'cell'): void {
    byType.set(type, { Editor: observing(Editor), place });
}

/** The editor of the properties whose records name it, by `propertyGridRowComponent` and its like, which say where it stands. */
export function registerNamedPropertyEditor(
    name: string,
    Editor: PropertyEditor,
    { isSection = false, getInside }: { isSection?: boolean; getInside?: GetInside } = {}
): void {
    byName.set(name, { Editor: observing(Editor), isSection, getInside });
}

/** The editor of all texts that are expressions or hold some. */
export function registerExpressionEditor(editor: PropertyEditor): void {
    expressionEditor = observing(editor);
}

/** Nothing for a property that can't be shown, such as one whose editor isn't there. */
export function findPropertyEditor(object: QelObject, propertyInfo: PropertyInfo): FoundEditor | undefined {
    const { propertyGridFullRowComponent, propertyGridRowComponent, propertyGridColumnComponent, type } = propertyInfo;
    const name = propertyGridFullRowComponent ?? propertyGridRowComponent ?? propertyGridColumnComponent;
    if (name) {
        const found = byName.get(name);
        const place = propertyGridFullRowComponent ? 'rows' : propertyGridRowComponent ? 'row' : 'cell';
        return found && { Editor: found.Editor, place: found.isSection ? 'section' : place, getInside: found.getInside };
    }
    if (type === PropertyType.Boolean && !propertyInfo.checkboxStyleSwitch) return { ...byType.get(type)!, place: 'row' };
    if (expressionEditor && holdsExpression(object, propertyInfo)) return { Editor: expressionEditor, place: 'cell' };
    return byType.get(type);
}

/** In projects without flows such a property names a variable, or holds a plain text. */
function holdsExpression(object: QelObject, propertyInfo: PropertyInfo): boolean {
    if (!getFlowPropertyKind(object, propertyInfo)) return false;
    return propertyInfo.type !== PropertyType.ObjectReference || hasFlowSupport(object);
}
