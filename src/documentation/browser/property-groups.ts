import { getPropertyGroups as getGridGroups, type PropertyGroup } from '../../editor/browser/grid/property-groups.ts';
import type { ComponentInfo } from '../common/component-info.ts';
import type { DocumentedProperty } from '../common/documented-class.ts';

export interface DocumentedGroup {
    /** Absent for properties that the editor shows in none. */
    readonly group?: PropertyGroup;
    readonly properties: DocumentedProperty[];
}

/** What widgets of a type of project have in their records, and yet nowhere in the editor. */
function getUnused({ type, isDashboardComponent, isQelGuiComponent, isLVGLComponent }: ComponentInfo): string[] {
    if (type !== 'widget') return [];
    return [
        ...(isLVGLComponent ? ['resizing', 'visible', 'styleUI'] : []),
        ...(isDashboardComponent ? [] : ['tabTitle']),
        ...(isLVGLComponent || isQelGuiComponent ? ['outputWidgetHandle'] : []),
        ...(isLVGLComponent || (isDashboardComponent && !isQelGuiComponent) ? ['allowOutside'] : [])
    ];
}

/** The properties by the groups of the editor, in its order; those of the component itself come first. */
export function getPropertyGroups(component: ComponentInfo, properties: readonly DocumentedProperty[]): DocumentedGroup[] {
    const unused = getUnused(component);
    const shown = new Map(properties.filter(({ metaInfo }) => !unused.includes(metaInfo.name)).map(property => [property.metaInfo, property]));
    const groups = getGridGroups(component.sample!, [...shown.keys()]).map(({ group, properties }) => ({
        ...(group && { group }),
        properties: properties.map(metaInfo => shown.get(metaInfo)!)
    }));
    const isSpecific = ({ group }: DocumentedGroup) => group?.title === 'Specific';
    return [...groups.filter(isSpecific), ...groups.filter(group => !isSpecific(group))];
}
