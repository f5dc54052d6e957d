import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { getCommonProperties } from '../../../project/common/model/common-properties.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { getObjectPropertyDisplayName, isAnyPropertyReadOnly } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isAnyObjectReadOnly } from '../../../project/common/project/project-helpers.ts';
import type { UndoGroup } from '../../../project/common/undo/undo-manager.ts';
import { PropertyForm, PropertySection } from '../../../ui/browser/property/property-form.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { getPropertyValue } from './common-value.ts';
import { findPropertyEditor } from './property-editors.ts';
import { getPropertyGroups } from './property-groups.ts';
import './standard-editors.tsx';

interface Props {
    objects: readonly QelObject[];
    readOnly?: boolean;
    /** Only properties whose names contain it. */
    searchText?: string;
    /** Pixels of the names. */
    labelWidth?: number;
}

/** The properties of one object, or those that several share. It is made from the records of their classes alone. */
export const PropertyGrid = observer(function PropertyGrid({ objects, readOnly = false, searchText = '', labelWidth }: Props) {
    const [first] = objects;
    if (!first) return null;
    const wanted = searchText.trim().toLowerCase();
    const properties = getCommonProperties(objects).filter(
        info => findPropertyEditor(info) && getObjectPropertyDisplayName(first, info).toLowerCase().includes(wanted)
    );
    const isReadOnly = readOnly || isAnyObjectReadOnly([...objects]);
    return (
        <PropertyForm dense labelWidth={labelWidth}>
            {getPropertyGroups(first, properties).map(({ group, properties }) => (
                <PropertySection key={group?.id ?? ''} id={group?.id} title={group?.title}>
                    <PropertyList>
                        {properties.map(info => (
                            <PropertyRow key={info.name} objects={objects} propertyInfo={info} readOnly={isReadOnly || isAnyPropertyReadOnly([...objects], info)} />
                        ))}
                    </PropertyList>
                </PropertySection>
            ))}
        </PropertyForm>
    );
});

interface RowProps {
    objects: readonly QelObject[];
    propertyInfo: PropertyInfo;
    readOnly: boolean;
}

/** All that is changed while the row has the focus is one undo step. */
const PropertyRow = observer(function PropertyRow({ objects, propertyInfo, readOnly }: RowProps) {
    const group = useRef<UndoGroup | undefined>(undefined);
    const first = objects[0]!;
    const { undoManager, updateObject } = getProjectStore(first);
    const Editor = findPropertyEditor(propertyInfo)!;
    const common = getPropertyValue(objects, propertyInfo);
    const write = (values: Record<string, unknown>) => undoManager.inGroup(() => objects.forEach(object => updateObject(object, values)));
    const { formText } = propertyInfo;
    return (
        <Editor
            name={getObjectPropertyDisplayName(first, propertyInfo)}
            propertyInfo={propertyInfo}
            objects={objects}
            value={common?.value}
            mixed={!common}
            readOnly={readOnly}
            formText={typeof formText === 'function' ? formText(first, propertyInfo) : formText}
            updateObject={write}
            onChange={value => write({ [propertyInfo.name]: value })}
            onFocus={() => (group.current = readOnly ? undefined : undoManager.openGroup())}
            onBlur={() => {
                group.current?.close();
                group.current = undefined;
            }}
        />
    );
});
