/*
 * Provides the property editor registered as widget-style: radio buttons for the style properties
 * that the selected widgets share, and below them a grid with the attributes of the chosen style.
 * The choice is kept by property name, both in the component and in the session's uiState, so it
 * outlasts a change of widgets. Choosing a style first creates it for the widgets that lack it,
 * since the grid edits the style objects of all widgets together. A highlighted property goes
 * through the same path as a click.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Style } from '../../../pages/common/styles/style.ts';
import { createObject } from '../../../project/common/file/create-object.ts';
import { getCommonProperties } from '../../../project/common/model/common-properties.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getTypeClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getObjectPropertyDisplayName, isPropertyDisabled } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { findEditorSession } from '../session/editor-session.ts';
import { isHighlightedProperty, isPropertyInError } from '../grid/check-marks.ts';
import { getNumModifications } from '../grid/common-value.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { GridSections } from '../grid/property-grid.tsx';
import './widget-style-editor.css';

/** The styles of widgets, such as those for each state, and the attributes of the chosen one. */
const WidgetStyleEditor = observer(function WidgetStyleEditor({ id, objects, readOnly }: PropertyEditorProps) {
    // A property stays only if it holds a Style and is disabled for none of the objects; a single
    // widget that disables it removes the button for all.
    const properties = getCommonProperties(objects, true).filter(info => getTypeClass(info) === Style && !objects.some(object => isPropertyDisabled(object, info)));
    // Who works on one state of widgets goes on with it at the next widget.
    const uiState = findEditorSession(getProjectStore(objects[0]))?.uiState;
    // Serves when there is no session to remember the choice. The empty string matches no choice
    // yet, so the first property is shown.
    const [shownName, setShownName] = useState('');
    // The name in the session wins over the local one. With || an empty name there also falls
    // through to shownName.
    const shown = properties.find(({ name }) => name === (uiState?.selectedStylePropertyName || shownName));
    // The remembered style is shown only if every object has it: with 3 widgets of which 2 have
    // the style, stylesOf gives 2, and the first property is taken instead. With no properties at
    // all this is undefined, and nothing is rendered.
    const chosen = shown && stylesOf(objects, shown).length === objects.length ? shown : properties[0];
    const choose = (info: PropertyInfo) => {
        // The missing styles have to be there before the name is set, or the length check for the
        // chosen style would fail and the choice would fall back to the first property.
        addMissingStyles(objects, info);
        setShownName(info.name);
        if (uiState) uiState.selectedStylePropertyName = info.name;
    };
    // A message or search hit leads to the style of which it speaks.
    const highlighted = objects.length === 1 ? properties.find(info => isHighlightedProperty(objects[0]!, info)) : undefined;
    // Runs when the highlighted property changes, not at each render, so another style can be
    // picked by hand while the highlight lasts.
    useEffect(() => {
        if (highlighted) choose(highlighted);
    }, [highlighted]);
    if (!chosen) return null;
    return (
        <div className="widget-style">
            <div role="radiogroup" aria-label="Styles" className="widget-style-choice">
                {properties.map(info => {
                    const styles = stylesOf(objects, info);
                    const count = getNumModifications(styles);
                    // A display name of "Pressed style" with 3 modifications becomes "Pressed
                    // (3)", and with none just "Pressed".
                    const label = getObjectPropertyDisplayName(objects[0]!, info).replace(/ style$/, '') + (count ? ` (${count})` : '');
                    const isWrong = objects.length === 1 && styles.some(hasError);
                    return (
                        <label key={info.name} className={classNames(count > 0 && 'widget-style-modified', isWrong && 'widget-style-wrong')}>
                            <input type="radio" name={id} checked={info === chosen} onChange={() => choose(info)} />
                            {label}
                        </label>
                    );
                })}
            </div>
            <GridSections key={chosen.name} objects={stylesOf(objects, chosen)} readOnly={readOnly} nameInside="Style" />
        </div>
    );
});
registerNamedPropertyEditor('widget-style', WidgetStyleEditor, { isSection: true, getInside: () => Style.classInfo.properties });

/** Widgets may lack some, such as the style of the focus. */
const stylesOf = (objects: readonly QelObject[], info: PropertyInfo) => objects.map(object => valueOf(object, info)).filter(value => value instanceof Style);

function addMissingStyles(objects: readonly QelObject[], info: PropertyInfo): void {
    const store = getProjectStore(objects[0]);
    const missing = objects.filter(object => !valueOf(object, info));
    // Returns before a group is opened, so choosing a style that all widgets have changes nothing
    // in the project.
    if (missing.length === 0) return;
    store.undoManager.inGroup(() => {
        // A new Style is made in each round, so no two widgets share one object. The group makes
        // all these additions a single undo step.
        for (const object of missing) store.updateObject(object, { [info.name]: createObject(store, { useStyle: 'default' }, Style) });
    });
}

const hasError = (style: Style) => getClassInfo(style).properties.some(info => isPropertyInError(style, info));
