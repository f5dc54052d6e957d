/*
 * Edits the style values of one or more definitions, for one part and state at a time. The editor
 * settles the place, narrows the properties to those supported and searched for, and draws a row
 * for each in foldable groups. A row shows the value that is set or else how the running widget
 * looks, and writes its changes to all the definitions. The place is shared through the state of
 * the session, so it survives a change of selection. At least one definition is required, as the
 * first one supplies the store.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useContext, useEffect, useId, useRef, useState } from 'react';
import { humanize } from '../../../base/common/text.ts';
import { LVGL_STYLE_STATES } from '../../../lvgl/common/constants/object-codes.ts';
import { readShownStyle } from '../../../lvgl-widgets/common/pages/page-editor-runtime.ts';
import { getStylePropertyName, isLvglStylePropertySupported, lvglProperties, type StylePropertyInfo } from '../../../lvgl-widgets/common/styles/catalog.ts';
import type { LVGLStylesDefinition, StyleMap } from '../../../lvgl-widgets/common/styles/lvgl-styles-definition.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { getClassInfoLvglParts } from '../../../lvgl-widgets/common/lvgl-class-info.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { getObjectPropertyDisplayName } from '../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { CheckField } from '../../../ui/browser/property/check-controls.tsx';
import { SelectField } from '../../../ui/browser/property/fields.tsx';
import { FoldStates } from '../../../ui/browser/property/fold-states.ts';
import { PropertySection } from '../../../ui/browser/property/property-form.tsx';
import { PropertyEnclosure, PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { findEditorSession } from '../session/editor-session.ts';
import { getHighlightedKey, getPropertyErrors } from '../grid/check-marks.ts';
import { EditStep } from '../grid/edit-step.ts';
import { findPropertyEditor, type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { ChangedPlaces, countSet, partName, type StylePlace, stateName, withCount } from './changed-places.tsx';
import { SearchText } from '../grid/property-grid.tsx';
import { useStyleWidgets } from './use-style-widgets.ts';
import './lvgl-editors.css';

/**
 * One object for all uses of the editor, so a group unfolded at one widget is unfolded at the
 * next.
 */
const folds = new FoldStates('lvgl-style-groups');

interface Place extends StylePlace {
    definitions: readonly LVGLStylesDefinition[];
    /** Shows how the owner of a definition looks. */
    widgetOf(owner: QelObject): LVGLWidget | undefined;
    readOnly: boolean;
}

const ownerOf = (definition: LVGLStylesDefinition) => getParent(definition) as QelObject;
/**
 * Only undefined counts as not set; false, 0 and an empty text are values. A missing map, part or
 * state gives undefined too.
 */
const isSet = ({ part, state }: StylePlace, { name }: StylePropertyInfo) => (definition: LVGLStylesDefinition) =>
    definition.definition?.[part]?.[state]?.[name] !== undefined;

/** What a property of a part and state is called in messages and search hits. */
const keyOf = ({ part, state }: StylePlace, { name }: StylePropertyInfo) => `definition.${part}.${state}.${name}`;

/** What the checks have found wrong with the value of a property; of several widgets or styles it isn't told, as nowhere in the grid. */
const errorsOf = (place: Place, info: StylePropertyInfo): readonly string[] =>
    place.definitions.length === 1 ? getPropertyErrors(place.definitions[0]!, { name: keyOf(place, info) }) : [];

/** The style values of widgets or named styles: first which part of them in which state, then its properties. */
const StylesEditor = observer(function StylesEditor({ objects, readOnly = false }: PropertyEditorProps) {
    const definitions = objects as readonly LVGLStylesDefinition[];
    // Without a session for this store the place is kept in the component alone.
    const uiState = findEditorSession(getProjectStore(definitions[0]!))?.uiState;
    const [own, setOwn] = useState({ part: 'MAIN', state: 'DEFAULT' });
    // Who works on one part or state goes on with it at the next widget.
    const chosen = uiState ? { part: uiState.lvglPart, state: uiState.lvglState } : own;
    const [first = [], ...others] = definitions.map(definition => getClassInfoLvglParts(ownerOf(definition)));
    // Only parts that all owners have can be edited together: MAIN, KNOB and MAIN, INDICATOR leave
    // MAIN.
    const parts = first.filter(part => others.every(other => other.includes(part)));
    // The fallback is for display and isn't written back. A remembered KNOB shows as MAIN at a
    // widget without a knob, and as KNOB again at the next one that has it.
    const part = parts.includes(chosen.part) ? chosen.part : 'MAIN';
    const { state } = chosen;
    // Takes a part, a state or both; what is left out stays as it was.
    const choose = (next: Partial<typeof own>) => {
        setOwn({ ...own, ...next });
        if (uiState && next.part) uiState.lvglPart = next.part;
        if (uiState && next.state) uiState.lvglState = next.state;
    };
    const highlighted = definitions.length === 1 ? getHighlightedKey(definitions[0]!) : undefined;
    useEffect(() => {
        // Undoes keyOf: "definition.MAIN.PRESSED.opa" gives MAIN, PRESSED and opa, and the leading
        // word is dropped. Keys with fewer pieces, or none, have no name and change nothing.
        const [, part, state, name] = highlighted?.split('.') ?? [];
        if (!name) return;
        choose({ part, state });
        const group = lvglProperties.find(({ properties }) => properties.some(info => info.name === name));
        // Groups start folded, so the one with the highlighted property has to be opened for its
        // row to be seen. As the effect depends on the key alone, the user can move to another
        // place afterwards without being brought back.
        if (group) folds.open(group.groupName, true);
    }, [highlighted]);
    const searched = useContext(SearchText);
    const found = searched ? listProperties(definitions[0]!).filter(({ displayName }) => displayName.toLowerCase().includes(searched)) : [];
    // Who looks for nothing, or has found all of them by another name, wants to see all.
    const isShown = ({ name }: StylePropertyInfo) => found.length === 0 || found.some(info => info.name === name);
    const widgetOf = useStyleWidgets(definitions.map(ownerOf));
    const place = { definitions, widgetOf, part, state, readOnly };
    // The names set here by at least one definition; a property set by two counts once in the
    // title of its group.
    const setHere = new Set(definitions.flatMap(({ definition }) => Object.keys(definition?.[part]?.[state] ?? {})));
    const { messages } = getProjectStore(definitions[0]!).outputSectionsStore.getSection(Section.CHECKS);
    // Messages are told for a single definition only. Without a state the question is about the
    // whole part, which marks the part even while another of its states is shown.
    const withMark = (text: string, part: string, state?: string) =>
        definitions.length === 1 && messages.isLVGLStylePropertyInError(definitions[0]!, part, state) ? `${text} ⚠` : text;
    return (
        <div className="lvgl-styles">
            <div className="lvgl-styles-place">
                <SelectField label="Part" value={part} onChange={part => choose({ part })}>
                    {parts.map(name => (
                        <option key={name} value={name}>
                            {withMark(withCount(partName(name), countSet(definitions, name)), name)}
                        </option>
                    ))}
                </SelectField>
                <SelectField label="State" value={state} onChange={state => choose({ state })}>
                    {LVGL_STYLE_STATES.map(name => (
                        <option key={name} value={name}>
                            {withMark(withCount(stateName(name), countSet(definitions, part, name)), part, name)}
                        </option>
                    ))}
                </SelectField>
            </div>
            <ChangedPlaces definitions={definitions} parts={parts} shown={{ part, state }} onChoose={choose} />
            {lvglProperties.map(({ groupName, properties }) => {
                const supported = properties.filter(info => isLvglStylePropertySupported(definitions[0]!, info) && isShown(info));
                // A group with nothing supported or nothing found gets no heading.
                if (!supported.length) return null;
                const count = supported.filter(({ name }) => setHere.has(name)).length;
                // Marks the section itself, so that an error shows while its rows are folded away.
                const isWrong = supported.some(info => errorsOf(place, info).length > 0);
                return (
                    <PropertySection key={groupName} className={isWrong ? 'lvgl-styles-wrong' : undefined} id={groupName} title={withCount(humanize(groupName.toLowerCase()), count)} folds={folds} startsFolded isKeptOpen={searched !== ''}>
                        <PropertyList>
                            {supported.map(info => (
                                <StyleRow key={`${part} ${state} ${info.name}`} {...place} info={info} groupName={groupName} />
                            ))}
                        </PropertyList>
                    </PropertySection>
                );
            })}
        </div>
    );
});
// The search gets its names from the same function by which the editor filters its rows, so both
// find the same properties.
registerNamedPropertyEditor('lvgl-styles-definition', StylesEditor, { isSection: true, getInside: listProperties });

/** "Bg color" is called "Color" among those of the background, and only grids have cells. */
function shortName(name: string, groupName: string): string {
    // Only the first word goes: "Grid cell x" becomes "cell x", then humanized.
    if (name.startsWith('Grid cell ')) return humanize(name.slice('Grid '.length));
    // For a group BACKGROUND the start is "bg ", which turns "Bg color" into "Color". The space at
    // the end keeps longer words that merely begin alike from being cut.
    const start = `${groupName.toLowerCase().replace('background', 'bg').replace('padding', 'pad')} `;
    return name.toLowerCase().startsWith(start) ? humanize(name.slice(start.length)) : name;
}

/** With the names by which somebody may look for them: "Background color" is "Bg color" too. */
function listProperties(object: QelObject): (StylePropertyInfo & { displayName: string })[] {
    return lvglProperties.flatMap(({ groupName, properties }) =>
        properties
            .filter(info => isLvglStylePropertySupported(object, info))
            .map(info => {
                const name = getStylePropertyName(info);
                // Both names stand in one text, as in "Background Color, Bg color", so a search
                // for either finds it.
                return { ...info, displayName: `${humanize(groupName.toLowerCase())} ${shortName(name, groupName)}, ${name}` };
            })
    );
}

/** What a property is when somebody sets it and nothing is known of the look before. */
function firstValue({ type, enumItems }: StylePropertyInfo): unknown {
    if (type === PropertyType.ThemedColor) return '#000000';
    if (type === PropertyType.Boolean) return false;
    // Takes the first item, so a fixed list mustn't be empty. Items that aren't given as an array
    // end in the empty text below.
    if (type === PropertyType.Enum && Array.isArray(enumItems)) return enumItems[0]!.id;
    return type === PropertyType.Number ? 0 : '';
}

const StyleRow = observer(function StyleRow({ info, groupName, ...place }: Place & { info: StylePropertyInfo; groupName: string }) {
    const { definitions, widgetOf, part, state, readOnly } = place;
    const id = useId();
    const store = getProjectStore(definitions[0]!);
    // Kept as long as the row is mounted. The key of a row contains part and state, so another
    // place brings new rows with steps of their own.
    const [step] = useState(() => new EditStep(store));
    // A copy, because the entry belongs to the catalog that all rows share.
    const edited = { ...info, checkboxStyleSwitch: true };
    const Editor = findPropertyEditor(definitions[0]!, edited)?.Editor;
    const row = useRef<HTMLDivElement>(null);
    const isHighlighted = definitions.length === 1 && getHighlightedKey(definitions[0]!) === keyOf(place, info);
    useEffect(() => {
        // With "nearest" a row that is already in view doesn't move.
        if (isHighlighted) row.current?.scrollIntoView({ block: 'nearest' });
    }, [isHighlighted]);
    // Has to stay below the hooks, which React needs in the same order at each render.
    if (!Editor) return null;

    const setters = definitions.filter(isSet({ part, state }, info));
    // Together with setters this gives the three looks of the checkbox: with one of three
    // definitions set it is mixed, with three it is checked, with none it is empty.
    const isEverywhere = setters.length === definitions.length;
    const valueOf = (definition: LVGLStylesDefinition) => {
        const own = definition.getPropertyValue(info, part, state);
        // The widget is asked only if the definition sets nothing, so a set value wins over the
        // look. Without a widget the result stays undefined.
        const widget = own === undefined ? widgetOf(ownerOf(definition)) : undefined;
        return widget ? readShownStyle(widget, part, state, info) : own;
    };
    // In the order of the definitions. The editor gets the first value, and 3, 3, 5 counts as
    // mixed.
    const values = definitions.map(valueOf);
    const write = (change: (definition: LVGLStylesDefinition) => StyleMap | undefined) => {
        // One group for all definitions, so a single undo takes the change back everywhere.
        store.undoManager.inGroup(() => {
            // Each definition gets a map made from its own, which leaves its other properties
            // alone.
            for (const definition of definitions) store.updateObject<LVGLStylesDefinition>(definition, { definition: change(definition) });
        });
    };
    // Writes to every definition, including those that didn't set the property before.
    const onChange = (value: unknown) => write(definition => definition.addPropertyToDefinition(info, part, state, value));
    const toggle = (isOn: boolean) =>
        write(definition => {
            if (!isOn) return definition.removePropertyFromDefinition(info, part, state);
            // Starts from the value shown, each definition from its own, so setting a property
            // keeps the look. Only null or undefined leads to the first value; a shown 0 or false
            // is kept.
            return definition.addPropertyToDefinition(info, part, state, valueOf(definition) ?? firstValue(info));
        });
    /** Who begins to edit what is shown sets it, also when he leaves it as it is. */
    const take = () => readOnly || isEverywhere || toggle(true);
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'Escape') {
            // If a control inside has used the key, or there is nothing to take back, Escape goes
            // on to whatever surrounds the row.
            if (event.defaultPrevented || !step.revert()) return;
            event.preventDefault();
            // Has been used up here, so it mustn't also reach handlers further out, such as one
            // that closes a dialog.
            event.stopPropagation();
        } else if (event.key === 'Enter' || (event.key.length === 1 && !event.ctrlKey && !event.metaKey)) take();
    };
    const name = getObjectPropertyDisplayName(definitions[0]!, info);
    const errors = errorsOf(place, info);
    const className = classNames('property-grid-row', errors.length > 0 && 'lvgl-style-wrong', isHighlighted && 'property-grid-highlighted');
    // React lets focus and blur bubble, so those of any control in the row begin and end its step,
    // which Escape can then revert. A click or a key in the value area also takes over the value
    // shown, unless all definitions set it already.
    return (
        <PropertyEnclosure className={className} title={errors.join('\n') || undefined} onFocus={() => readOnly || step.begin()} onBlur={() => step.end()}>
            <td colSpan={2}>
                <div ref={row} className="lvgl-style-row">
                    <div className="lvgl-style-name" title={name}>
                        <CheckField label={`Set ${name}`} value={setters.length > 0} mixed={setters.length > 0 && !isEverywhere} readOnly={readOnly} onChange={toggle} />
                        <label htmlFor={id}>{shortName(name, groupName)}</label>
                    </div>
                    <div className={isEverywhere ? undefined : 'lvgl-style-unset'} onClick={take} onKeyDown={onKeyDown}>
                        <Editor
                            {...{ id, label: name, propertyInfo: edited, objects: definitions, readOnly, step, onChange }}
                            value={values[0]}
                            mixed={values.some(value => value !== values[0])}
                            invalid={false}
                            updateObject={changed => onChange(changed[info.name])}
                        />
                    </div>
                </div>
            </td>
        </PropertyEnclosure>
    );
});
