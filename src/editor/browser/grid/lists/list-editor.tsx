import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { PropertyInfo } from '../../../../project/common/model/class-info.ts';
import { getListLabel } from '../../../../project/common/model/labels.ts';
import { getClassInfo, getId, getParent, getProjectStore } from '../../../../project/common/model/object-tree.ts';
import { isPropertyHidden, isPropertyReadOnly } from '../../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { canDelete } from '../../../../project/common/store/items.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { DropdownIconAction, DropdownItem } from '../../../../ui/browser/action/dropdown-actions.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { PropertySection } from '../../../../ui/browser/property/property-form.tsx';
import { PropertyList } from '../../../../ui/browser/property/property-list.tsx';
import { isHighlightedProperty } from '../check-marks.ts';
import { propertyFolds } from '../property-folds.ts';
import { findPropertyEditor, type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { PropertyRow } from '../property-row.tsx';
import { writeObjects } from '../write-objects.ts';
import { useElementDrag } from './drag-element.ts';
import { addElement, moveElement } from './edit-list.ts';
import { foldElements, isElementFolded } from './element-folds.ts';
import { useListMotion } from './list-motion.ts';
import './list-editor.css';

/** A list of objects, such as the inputs of a component: each with its own properties. */
const ListEditor = observer(function ListEditor({ objects, propertyInfo, label, readOnly = false }: PropertyEditorProps) {
    const owner = objects[0]!;
    const elements = ((owner as unknown as Record<string, unknown>)[propertyInfo.name] ?? []) as readonly QelObject[];
    const list = useRef<HTMLDivElement>(null);
    useListMotion(list, owner);
    const add = () => {
        // Else nobody would see the new one.
        propertyFolds.open(propertyInfo.name);
        void addElement(owner, propertyInfo);
    };
    const areFolded = elements.length > 0 && elements.every(element => isElementFolded(element, propertyInfo));
    const buttons = (
        <>
            {elements.length > 1 && (
                <IconAction
                    icon={areFolded ? 'material:unfold_more' : 'material:unfold_less'}
                    iconSize={16}
                    title={areFolded ? 'Expand All Items' : 'Collapse All Items'}
                    onClick={() => foldElements(elements, !areFolded)}
                />
            )}
            {!readOnly && <IconAction icon="material:add" iconSize={16} title="Add item" onClick={add} />}
        </>
    );
    const title = (
        <>
            {label} {elements.length > 0 && <span className="property-count">{elements.length}</span>}
        </>
    );
    return (
        <PropertySection title={title} id={propertyInfo.name} folds={propertyFolds} headerEnd={buttons} className="property-grid-list">
            <div ref={list} className="property-elements">
                {elements.map((element, index) => (
                    <ListElement key={getId(element)} element={element} index={index} count={elements.length} propertyInfo={propertyInfo} readOnly={readOnly} />
                ))}
            </div>
        </PropertySection>
    );
});
registerPropertyEditor(PropertyType.Array, ListEditor, 'section');

interface ElementProps {
    element: QelObject;
    index: number;
    count: number;
    propertyInfo: PropertyInfo;
    readOnly: boolean;
}

const ListElement = observer(function ListElement({ element, index, count, propertyInfo, readOnly }: ElementProps) {
    const isFolded = isElementFolded(element, propertyInfo);
    const isMeant = getClassInfo(element).properties.some(info => isHighlightedProperty(element, info));
    useEffect(() => {
        if (isMeant) foldElements([element], false);
    }, [isMeant, element]);
    const text = getListLabel(element, isFolded);
    return (
        <section className="property-element" data-element={getId(element)} aria-label={text}>
            <header>
                <button type="button" aria-expanded={!isFolded} title={text} onClick={() => foldElements([element], !isFolded)}>
                    <Icon icon={isFolded ? 'material:keyboard_arrow_right' : 'material:keyboard_arrow_down'} size={16} />
                    <span>
                        {!propertyInfo.hideElementIndexInPropertyGrid && <small>#{index + 1}</small>} {text}
                    </span>
                </button>
                {!readOnly && <ElementActions element={element} index={index} count={count} propertyInfo={propertyInfo} />}
            </header>
            {!isFolded && (
                <PropertyList>
                    {getClassInfo(element)
                        .properties.filter(info => !isPropertyHidden(element, info) && findPropertyEditor(element, info))
                        .map(info => (
                            <PropertyRow
                                key={info.name}
                                objects={[element]}
                                propertyInfo={info}
                                readOnly={readOnly || isPropertyReadOnly(element, info)}
                                hasMenu={getClassInfo(element).isPropertyMenuSupported ?? false}
                                updateObject={values => writeObjects([element], values)}
                            />
                        ))}
                </PropertyList>
            )}
        </section>
    );
});

function ElementActions({ element, index, count, propertyInfo }: Omit<ElementProps, 'readOnly'>) {
    const handle = useRef<HTMLSpanElement>(null);
    useElementDrag(handle, to => moveElement(element, to), count > 1);
    const add = (place: 'before' | 'after') => void addElement(ownerOf(element), propertyInfo, element, place);
    return (
        <span className="property-element-actions">
            {count > 1 && (
                <span ref={handle} className="property-element-handle" title="Drag to another place">
                    <Icon icon="material:drag_indicator" size={14} />
                </span>
            )}
            <IconAction icon="material:delete" iconSize={14} title="Delete Item" enabled={canDelete(element)} onClick={() => getProjectStore(element).deleteObject(element)} />
            <DropdownIconAction icon="material:more_vert" iconSize={14} title="More">
                <DropdownItem text="Add Item Before" onClick={() => add('before')} />
                <DropdownItem text="Add Item After" onClick={() => add('after')} />
                <DropdownItem text="Move Up" disabled={index === 0} onClick={() => moveElement(element, index - 1)} />
                <DropdownItem text="Move Down" disabled={index === count - 1} onClick={() => moveElement(element, index + 1)} />
            </DropdownIconAction>
        </span>
    );
}

const ownerOf = (element: QelObject): QelObject => getParent(getParent(element)!) as QelObject;
