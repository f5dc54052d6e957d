import { observer } from 'mobx-react-lite';
import { createContext, type ReactNode, useContext, useEffect, useRef } from 'react';
import { humanize } from '../../../base/common/text.ts';
import { getCommonProperties } from '../../../project/common/model/common-properties.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import { getTypeClass } from '../../../project/common/model/class-registry.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { getObjectPropertyDisplayName, isAnyPropertyReadOnly } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isAnyObjectReadOnly } from '../../../project/common/project/project-helpers.ts';
import { PropertyForm, PropertySection } from '../../../ui/browser/property/property-form.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { getSelectedValue, isHighlightedProperty } from './check-marks.ts';
import { readTogether } from './common-value.ts';
import { findPropertyEditor } from './property-editors.ts';
import { groupFolds, propertyFolds } from './property-folds.ts';
import { getPropertyGroups } from './property-groups.ts';
import { PropertyPair, PropertyRow } from './property-row.tsx';
import type { PropertyProps } from './use-property.tsx';
import { writeObjects } from './write-objects.ts';
import './property-grid.css';

export interface PropertyGridProps {
    objects: readonly QelObject[];
    readOnly?: boolean | undefined;
    /** Only properties whose names contain it. */
    searchText?: string;
    /** Pixels of the names. */
    labelWidth?: number;
}

/** The properties of one object, or those that several share. It is made from the records of their classes alone. */
export const PropertyGrid = observer(function PropertyGrid({ objects, readOnly, searchText = '', labelWidth }: PropertyGridProps) {
    const grid = useHighlightInView(objects);
    if (!objects.length) return null;
    return (
        <div ref={grid} className="property-grid">
            <PropertyForm dense labelWidth={labelWidth}>
                <SearchText value={searchText.trim().toLowerCase()}>
                    <GridSections objects={objects} readOnly={readOnly} />
                </SearchText>
            </PropertyForm>
        </div>
    );
});

/** Elements of long lists are laid out when they come near the view: those above the property may push it out again. */
const PICTURES_UNTIL_STEADY = 10;

/** Brings the property into view to which the user has come, as from a message, also where it was folded. */
function useHighlightInView(objects: readonly QelObject[]) {
    const grid = useRef<HTMLDivElement>(null);
    const [first] = objects;
    const highlighted = first && objects.length === 1 ? getClassInfo(first).properties.find(info => isHighlightedProperty(first, info)) : undefined;
    const selected = highlighted && getSelectedValue(first!);
    useEffect(() => {
        if (!highlighted) return;
        if (highlighted.propertyGridGroup) groupFolds.open(highlighted.propertyGridGroup);
        propertyFolds.open(highlighted.name);
        // What is inside opens with the next picture, and comes after the lists that it lies in.
        let picturesLeft = PICTURES_UNTIL_STEADY;
        const show = () => {
            [...(grid.current?.querySelectorAll('.property-grid-highlighted') ?? [])].at(-1)?.scrollIntoView({ block: 'nearest' });
            if (--picturesLeft) frame = requestAnimationFrame(show);
        };
        let frame = requestAnimationFrame(show);
        return () => cancelAnimationFrame(frame);
    }, [selected, highlighted]);
    return grid;
}

/** What is looked for, in lower case; also in the objects inside. */
export const SearchText = createContext('');

/** The property or, where it holds others, one of them. */
function isFound(object: QelObject, info: PropertyInfo, text: string): boolean {
    if (getObjectPropertyDisplayName(object, info).toLowerCase().includes(text)) return true;
    const isCalledSo = ({ name, displayName }: PropertyInfo) => (typeof displayName === 'string' ? displayName : humanize(name)).toLowerCase().includes(text);
    const shownIn = (info: PropertyInfo) => findPropertyEditor(object, info)?.getInside?.(object);
    const inside = shownIn(info) ?? getTypeClass(info)?.classInfo.properties ?? [];
    return inside.some(info => isCalledSo(info) || shownIn(info)?.some(isCalledSo));
}

interface SectionsProps extends Omit<PropertyGridProps, 'searchText'> {
    /** The objects stand inside others, in whose grid they are shown under this name: without groups of their own. */
    nameInside?: string;
}

export const GridSections = observer(function GridSections({ objects, readOnly = false, nameInside }: SectionsProps) {
    const searchText = useContext(SearchText);
    // Who looks for the name of the whole wants all of it.
    const searched = nameInside?.toLowerCase().includes(searchText) ? '' : searchText;
    const first = objects[0]!;
    const selection = objects as QelObject[];
    const common = readTogether(objects, () => getCommonProperties(objects));
    const properties = common.filter(info => findPropertyEditor(first, info) && (!searched || isFound(first, info, searched)));
    const isReadOnly = readOnly || readTogether(objects, () => isAnyObjectReadOnly(selection));
    const hasMenu = !isReadOnly && objects.every(object => getClassInfo(object).isPropertyMenuSupported);
    const updateObject = (values: Record<string, unknown>) => writeObjects(objects, values);
    const propsOf = (propertyInfo: PropertyInfo): PropertyProps => ({
        objects,
        propertyInfo,
        readOnly: isReadOnly || readTogether(objects, () => isAnyPropertyReadOnly(selection, propertyInfo)),
        hasMenu,
        updateObject
    });
    if (nameInside !== undefined) return <PropertyList>{drawRows(properties, propsOf)}</PropertyList>;
    if (searched && !properties.length) return <p className="property-grid-none">Nothing found</p>;
    return getPropertyGroups(first, properties).map(({ group, properties }) => (
        <PropertySection key={group?.id ?? ''} id={group?.id} title={group?.title} folds={groupFolds} isKeptOpen={searched !== ''}>
            <PropertyList>{drawRows(properties, propsOf)}</PropertyList>
        </PropertySection>
    ));
});

/** Properties that share a row, where an object has both. */
const PAIRS: Readonly<Record<string, string>> = { left: 'top', width: 'height' };

function drawRows(properties: readonly PropertyInfo[], propsOf: (info: PropertyInfo) => PropertyProps): ReactNode[] {
    const rows: ReactNode[] = [];
    for (let i = 0; i < properties.length; i++) {
        const [info, next] = [properties[i]!, properties[i + 1]];
        if (next && PAIRS[info.name] === next.name && !info.propertyGridColumnComponent) {
            rows.push(<PropertyPair key={info.name} pair={[propsOf(info), propsOf(next)]} />);
            i++;
        } else rows.push(<PropertyRow key={info.name} {...propsOf(info)} />);
    }
    return rows;
}
