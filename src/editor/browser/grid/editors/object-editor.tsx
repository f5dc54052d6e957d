/*
 * Shows the object held in a property as a foldable section within the grid. The inner objects of
 * the whole selection are collected and handed on together, so one section edits them all.
 */
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { QelObject } from '../../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../../project/common/model/visit-objects.ts';
import { PropertySection } from '../../../../ui/browser/property/property-form.tsx';
import { getNumModifications } from '../common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { propertyFolds } from '../property-folds.ts';
import { GridSections, SearchText } from '../property-grid.tsx';

/** An object inside another one, with its own properties. */
const ObjectEditor = observer(function ObjectEditor({ objects, propertyInfo, label, readOnly }: PropertyEditorProps) {
    const isSearched = useContext(SearchText) !== '';
    const inside = objects.map(object => valueOf(object, propertyInfo)).filter(value => value instanceof QelObject);
    // One selected object without an inner one is enough to hide the section: three objects with
    // two values give 2 < 3.
    if (inside.length < objects.length) return null;
    // A label "Style" with two modifications becomes "Style (2)"; with none it stays "Style". The
    // fold is kept by the property's name, whichever object is selected.
    const count = getNumModifications(inside);
    return (
        <PropertySection title={count ? `${label} (${count})` : label} id={propertyInfo.name} folds={propertyFolds} isKeptOpen={isSearched}>
            <GridSections objects={inside} readOnly={readOnly} nameInside={label} />
        </PropertySection>
    );
});
registerPropertyEditor(PropertyType.Object, ObjectEditor, 'section');
