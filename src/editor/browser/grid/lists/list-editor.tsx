/*
 * Draws a property that holds a list as a section, with a header, actions and property rows for
 * each element. To stay quick with long lists it saves twice: the elements are drawn in growing
 * number, and those further down get their rows and actions only when they come near the view.
 * Room is reserved from estimated heights meanwhile. Changes to the list go through `addElement`,
 * `moveElement` and the store, and folds through the shared fold state, so the components keep no
 * copy of the list.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { PropertyInfo } from '../../../../project/common/model/class-info.ts';
import { getListLabel } from '../../../../project/common/model/labels.ts';
import { getClassInfo, getId, getParent } from '../../../../project/common/model/object-tree.ts';
import { isPropertyHidden, isPropertyReadOnly } from '../../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { canDelete } from '../../../../project/common/store/items.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { DropdownIconAction, DropdownItem } from '../../../../ui/browser/action/dropdown-actions.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { useDrawnCount } from '../../../../ui/browser/list/use-drawn-count.ts';
import { PropertySection } from '../../../../ui/browser/property/property-form.tsx';
import { PropertyList } from '../../../../ui/browser/property/property-list.tsx';
import { getHighlightedElement } from '../check-marks.ts';
import { propertyFolds } from '../property-folds.ts';
import { findPropertyEditor, type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { PropertyRow } from '../property-row.tsx';
import { writeObjects } from '../write-objects.ts';
import { useElementDrag } from './drag-element.ts';
import { addElement, moveElement } from './edit-list.ts';
import { foldElements, isElementFolded } from './element-folds.ts';
import { useListMotion } from './list-motion.ts';
import { useSeen } from './use-seen.ts';
import './list-editor.css';

/** A list of objects, such as the inputs of a component: each with its own properties. */
const ListEditor = observer(function ListEditor({ objects, propertyInfo, label, readOnly = false }: PropertyEditorProps) {
    const owner = objects[0]!;
    // Only the list of the first selected object is shown. One that isn't set yet looks empty here
    // and is created when the first element is added.
    const elements = ((owner as unknown as Record<string, unknown>)[propertyInfo.name] ?? []) as readonly QelObject[];
    const add = () => {
        // Else nobody would see the new one.
        propertyFolds.open(propertyInfo.name);
        void addElement(owner, propertyInfo);
    };
    // `every` is true for an empty list, hence the check of the length. If only some are folded
    // this is false, and the button folds the rest first.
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
    // The key by owner starts the elements anew for another object, so the count of those drawn
    // isn't carried over.
    return (
        <PropertySection title={title} id={propertyInfo.name} folds={propertyFolds} headerEnd={buttons} className="property-grid-list">
            <ListElements key={getId(owner)} elements={elements} propertyInfo={propertyInfo} readOnly={readOnly} />
        </PropertySection>
    );
});
registerPropertyEditor(PropertyType.Array, ListEditor, 'section');

interface ElementsProps {
    elements: readonly QelObject[];
    propertyInfo: PropertyInfo;
    readOnly: boolean;
}

const ListElements = observer(function ListElements({ elements, propertyInfo, readOnly }: ElementsProps) {
    const count = elements.length;
    const drawn = useDrawnCount(count);
    const list = useRef<HTMLDivElement>(null);
    // The motion has to know whether the list is complete, since until then elements appear that
    // nobody has added.
    useListMotion(list, drawn === count);
    const meant = getHighlightedElement(elements);
    // The highlighted element must be there to be shown, however far down it is: with 20 drawn and
    // the highlighted one at index 49, the first 50 are shown.
    const shown = elements.slice(0, Math.max(drawn, meant ? elements.indexOf(meant) + 1 : 0));
    // The missing ones are taken to be like the last one shown. With 80 missing and three rows
    // each, the room is 80 * (4 + 22 + 3 * 26) = 8320 pixels; with none missing it is 0. At least
    // one element must be shown for this whenever the list isn't empty.
    const missing = count - shown.length;
    // The others have their room already: the panel is scrolled to where the user was before all are there.
    const room = missing && missing * (GAP + heightOf(getShownProperties(shown.at(-1)!, propertyInfo)));
    return (
        <div ref={list} className="property-elements" style={{ paddingBottom: room }}>
            {shown.map((element, index) => (
                <ListElement
                    key={getId(element)}
                    element={element}
                    index={index}
                    isOnly={count === 1}
                    isLast={index === count - 1}
                    isMeant={element === meant}
                    propertyInfo={propertyInfo}
                    readOnly={readOnly}
                />
            ))}
        </div>
    );
});

/** The heights that an element probably has, in pixels, until it has been seen, and its distance from the next one. */
const [HEADER, ROW, GAP] = [22, 26, 4];
/**
 * Three rows give 22 + 3 * 26 = 100 pixels, and a folded element only the 22 of its header.
 */
const heightOf = (properties: readonly PropertyInfo[]): number => HEADER + ROW * properties.length;

/**
 * The same list serves for the rows and for the estimated height, so the two agree on what is
 * shown. Properties that are hidden or have no editor take no room.
 */
const getShownProperties = (element: QelObject, list: PropertyInfo): readonly PropertyInfo[] =>
    isElementFolded(element, list) ? [] : getClassInfo(element).properties.filter(info => !isPropertyHidden(element, info) && findPropertyEditor(element, info));

/** Further elements have only their labels until they come near the view: a thousand would take long to come, and to go. */
const COMPLETE_AT_ONCE = 20;

interface ElementProps {
    element: QelObject;
    index: number;
    /**
     * Alone in the list: there is nowhere to drag it, so it gets no handle.
     */
    isOnly: boolean;
    isLast: boolean;
    /** The user has come to something in it. */
    isMeant: boolean;
    /**
     * The property of the owner that holds the list, not one of the element.
     */
    propertyInfo: PropertyInfo;
    readOnly: boolean;
}

const ListElement = observer(function ListElement({ element, index, isOnly, isLast, isMeant, propertyInfo, readOnly }: ElementProps) {
    const isFolded = isElementFolded(element, propertyInfo);
    const section = useRef<HTMLElement>(null);
    // The first 20, with indexes 0 to 19, are complete from the start. A highlighted element is
    // complete at once wherever it stands, as the user wants to see what is in it.
    const isComplete = useSeen(section, index < COMPLETE_AT_ONCE) || isMeant;
    // Unfolding changes observable state, which must not happen while drawing, so it waits for the
    // effect. It runs again only when the highlight or the element changes, and the user can thus
    // fold a highlighted element by hand.
    useEffect(() => {
        if (isMeant) foldElements([element], false);
    }, [isMeant, element]);
    const text = getListLabel(element, isFolded);
    const properties = getShownProperties(element, propertyInfo);
    // An incomplete element gets this as its minimum height, so that the scroll position holds
    // when the rows come. Once it is complete, its content decides, and the value is only the
    // browser's guess for content it skips.
    const height = `${heightOf(properties)}px`;
    // Each row writes to this element alone. It is read-only if either the whole list or the
    // property itself is.
    return (
        <section
            ref={section}
            className="property-element"
            data-element={getId(element)}
            aria-label={text}
            style={{ containIntrinsicHeight: `auto ${height}`, minHeight: isComplete ? undefined : height }}
        >
            <header>
                <button type="button" aria-expanded={!isFolded} title={text} onClick={() => foldElements([element], !isFolded)}>
                    <Icon icon={isFolded ? 'material:keyboard_arrow_right' : 'material:keyboard_arrow_down'} size={16} />
                    <span>
                        {!propertyInfo.hideElementIndexInPropertyGrid && <small>#{index + 1}</small>} {text}
                    </span>
                </button>
                {isComplete && !readOnly && <ElementActions element={element} index={index} isOnly={isOnly} isLast={isLast} propertyInfo={propertyInfo} />}
            </header>
            {isComplete && !isFolded && (
                <PropertyList>
                    {properties.map(info => (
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

function ElementActions({ element, index, isOnly, isLast, propertyInfo }: Omit<ElementProps, 'isMeant' | 'readOnly'>) {
    const handle = useRef<HTMLSpanElement>(null);
    // A hook has to be called on each drawing, so a lone element passes false instead of leaving
    // the call out. When a second element comes, the flag changes and the handle, drawn by then,
    // is attached.
    useElementDrag(handle, to => moveElement(element, to), !isOnly);
    // `addElement` finds the list through its owner and property, so the owner is passed and the
    // element only marks the place.
    const add = (place: 'before' | 'after') => void addElement(ownerOf(element), propertyInfo, element, place);
    // Moving up or down is the same operation as a drag, with the neighbouring index as its aim:
    // the element at index 3 goes to 2 or 4. The items are disabled at the ends, where there is no
    // neighbour.
    return (
        <span className="property-element-actions">
            {!isOnly && (
                <span ref={handle} className="property-element-handle" title="Drag to another place">
                    <Icon icon="material:drag_indicator" size={14} />
                </span>
            )}
            <IconAction icon="material:delete" iconSize={14} title="Delete Item" enabled={canDelete(element)} onClick={() => getProjectStore(element).deleteObject(element)} />
            <DropdownIconAction icon="material:more_vert" iconSize={14} title="More">
                <DropdownItem text="Add Item Before" onClick={() => add('before')} />
                <DropdownItem text="Add Item After" onClick={() => add('after')} />
                <DropdownItem text="Move Up" disabled={index === 0} onClick={() => moveElement(element, index - 1)} />
                <DropdownItem text="Move Down" disabled={isLast} onClick={() => moveElement(element, index + 1)} />
            </DropdownIconAction>
        </span>
    );
}

/**
 * Two steps up: the parent of an element is the list, and the parent of the list is the object
 * that has it.
 */
const ownerOf = (element: QelObject): QelObject => getParent(getParent(element)!) as QelObject;
