/*
 * Edits a property that refers to another object by its name. The value stays plain text: the
 * object is looked up anew while drawing, and only when it is found do the arrow that leads to it
 * and, for a bitmap, the preview appear. The names on offer come from the same collection, unless
 * the property brings its own choices.
 */
import { observer } from 'mobx-react-lite';
import type { PropertyInfo } from '../../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findAsset } from '../../../../project/common/project/assets.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { getEnumItems } from '../common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { BitmapPreview, BitmapThumbnail } from './bitmap-preview.tsx';
import { ChoosableField, type NameToChoose } from './choosable-field.tsx';
import { fieldOf } from './field-props.ts';

/** The name of another object of the project, with a way to it. */
const ReferenceEditor = observer(function ReferenceEditor(props: PropertyEditorProps) {
    const { value, onChange, objects, propertyInfo, mixed } = props;
    const project = getProject(objects[0]!);
    // Objects with different values have no single name to look up, so there is nothing to go to.
    const target = mixed ? undefined : findTarget(objects[0]!, propertyInfo, value);
    const isBitmap = propertyInfo.referencedObjectCollectionPath === 'bitmaps';
    // The target is certain here because the arrow that calls this is drawn only when there is
    // one.
    const goToTarget = () => getProjectStore(objects[0]!).navigation?.showObjects([target!]);
    // An emptied field is passed on as undefined and not as an empty string, so the reference is
    // unset.
    return (
        <>
            <ChoosableField
                {...fieldOf(props)}
                onChange={text => onChange(text || undefined)}
                getNames={() => findNames(objects, propertyInfo)}
                renderName={isBitmap ? name => <BitmapThumbnail project={project} name={name} /> : undefined}
            >
                {target && <IconAction icon="material:arrow_forward" iconSize={14} title={`Go to ${String(value)}`} className="property-go-to" onClick={goToTarget} />}
            </ChoosableField>
            {isBitmap && target && <BitmapPreview bitmap={target} />}
        </>
    );
});
registerPropertyEditor(PropertyType.ObjectReference, ReferenceEditor);

/** The object that the value names, where there is one to go to. */
function findTarget(object: QelObject, { referencedObjectCollectionPath: path }: PropertyInfo, value: unknown): QelObject | undefined {
    const found = path && value ? findAsset(getProject(object), path, String(value)) : undefined;
    // A find that isn't a QelObject counts as none, since it couldn't be shown by the navigation.
    return found instanceof QelObject ? found : undefined;
}

/** What the property can name, in the order of the letters. Choices of a record keep their own. */
function findNames(objects: PropertyEditorProps['objects'], propertyInfo: PropertyInfo): NameToChoose[] {
    const { referencedObjectCollectionPath: path, enumItems } = propertyInfo;
    // Choices given by the property win even when it names a collection too. Their ids may be
    // other than text, so they are turned into strings.
    if (!path || enumItems) return getEnumItems(objects, propertyInfo).map(({ id, label }) => ({ name: String(id), label }));
    const found = getProject(objects[0]!)._assets.maps.name.getAllObjectsOfType(path);
    // `map` makes a new array, so sorting in place leaves the found list as it is. Comparing in
    // lower case puts "alpha" before "Beta".
    return found.map(({ name }) => ({ name })).sort((a, b) => a.name.toLowerCase().localeCompare(b.name.toLowerCase()));
}
