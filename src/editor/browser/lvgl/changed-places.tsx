/*
 * Counts the style properties that are set in the parts and states of widgets, and offers the
 * places with such properties as a list. The counting serves other labels too, for one state or
 * for a whole part. The list holds no selection of its own: it marks the place it is given and
 * reports a chosen one.
 */
import { observer } from 'mobx-react-lite';
import { humanize } from '../../../base/common/text.ts';
import { LVGL_STYLE_STATES } from '../../../lvgl/common/constants/object-codes.ts';
import { entriesOf, type LVGLStylesDefinition } from '../../../lvgl-widgets/common/styles/lvgl-styles-definition.ts';
import { List } from '../../../ui/browser/list/list.tsx';

/** A part of a widget in one of its states. */
export interface StylePlace {
    part: string;
    state: string;
}

export const partName = (part: string): string => `${humanize(part.toLowerCase())} part`;
/**
 * A joined state such as "CHECKED|PRESSED" becomes "checked and pressed" before it is humanized.
 */
export const stateName = (state: string): string => humanize(state.toLowerCase().replace('|', ' and '));
/**
 * A count of 0 leaves the text bare, so labels show a number only where something is set.
 */
export const withCount = (text: string, count: number): string => (count ? `${text} (${count})` : text);

/** How many properties one of the definitions sets in a part, and in a state of it. */
export function countSet(definitions: readonly LVGLStylesDefinition[], part: string, state?: string): number {
    const isThere = (entry: StylePlace) => entry.part === part && (state === undefined || entry.state === state);
    // The state belongs to the name, so a property set in two states counts as 2. Through the Set,
    // the same property in the same state of two definitions counts as 1.
    const names = definitions.flatMap(({ definition }) => [...entriesOf(definition)].filter(isThere).map(({ state, propertyName }) => `${state} ${propertyName}`));
    return new Set(names).size;
}

interface Props {
    definitions: readonly LVGLStylesDefinition[];
    parts: readonly string[];
    shown: StylePlace;
    onChoose(place: StylePlace): void;
}

/** Leads to the parts and states for which something is set, unless all of it can be seen. */
export const ChangedPlaces = observer(function ChangedPlaces({ definitions, parts, shown, onChoose }: Props) {
    const places = parts
        .flatMap(part => LVGL_STYLE_STATES.map(state => ({ part, state, count: countSet(definitions, part, state) })))
        .filter(({ count }) => count > 0)
        .map(place => ({ ...place, selected: place.part === shown.part && place.state === shown.state }));
    // True for an empty list as well, so nothing is drawn when nothing is set, or when the only
    // place with values is the one shown.
    if (places.every(({ selected }) => selected)) return null;
    const total = places.reduce((sum, { count }) => sum + count, 0);
    return (
        <div className="lvgl-styles-changed">
            {withCount('Changed', total)}
            <List
                label="Changed parts and states"
                nodes={places.map(place => ({ ...place, id: `${place.part} ${place.state}`, label: withCount(`${partName(place.part)}, ${stateName(place.state)}`, place.count) }))}
                selectNode={({ part, state }) => onChoose({ part, state })}
            />
        </div>
    );
});
