import { isRecord } from '../../base/common/is-record.ts';
import { FLOW_FRAGMENT_PAGE_NAME } from '../../pages/common/pages/flow-fragment-page.ts';

/** What an item can hold, in the order in which it is shown, and where that stands in its project. */
const GROUPS: readonly (readonly [groupName: string, path: string, icon: string])[] = [
    ['Flow Fragment', 'userPages', 'material:account_tree'],
    ['Variables', 'variables/globalVariables', 'svg:variable'],
    ['Structures', 'variables/structures', 'material:data_object'],
    ['Enums', 'variables/enums', 'material:format_list_numbered'],
    ['User Actions', 'actions', 'material:code'],
    ['Pages', 'userPages', 'svg:pages'],
    ['User Widgets', 'userWidgets', 'svg:user_widgets'],
    ['Styles', 'styles', 'material:format_color_fill'],
    ['LVGL Styles', 'lvglStyles/styles', 'material:format_color_fill'],
    ['LVGL Groups', 'lvglGroups/groups', 'material:view_compact'],
    ['Bitmaps', 'bitmaps', 'material:image'],
    ['Fonts', 'fonts', 'material:font_download'],
    ['Colors', 'colors', 'svg:palette']
];

export interface ObjectGroup<Content> {
    groupName: string;
    icon: string;
    objects: Content[];
}

/** The objects of an item's project, be it loaded or only parsed. Groups without any are left out. */
export function getAllObjects(project: object): ObjectGroup<object>[] {
    const groups = GROUPS.map(([groupName, path, icon]) => {
        const listed = listOf(path.split('/').reduce<unknown>((node, key) => (isRecord(node) ? node[key] : undefined), project));
        const objects = path !== 'userPages' ? withChildStyles(listed) : listed.filter(page => (groupName === 'Pages' ? !isFragment(page) : isFragment(page) && holdsAny(page)));
        return { groupName, icon, objects };
    });
    return groups.filter(({ objects }) => objects.length > 0);
}

export const nameOf = (object: object): string => String((object as { name?: unknown }).name ?? '');

const listOf = (value: unknown): object[] => (Array.isArray(value) ? value.filter(isRecord) : []);

const isFragment = (page: object) => nameOf(page) === FLOW_FRAGMENT_PAGE_NAME;

/** Each page of an LVGL project has a screen, be it empty. */
export const holdsAny = (page: object): boolean => {
    const components = listOf((page as { components?: unknown }).components) as { type?: unknown; children?: unknown }[];
    return components.some(({ type, children }) => type !== 'LVGLScreenWidget' || listOf(children).length > 0);
};

/** Each style is followed by those inside it. Nothing else has any. */
const withChildStyles = (objects: readonly object[]): object[] =>
    objects.flatMap(object => [object, ...withChildStyles(listOf((object as { childStyles?: unknown }).childStyles))]);
