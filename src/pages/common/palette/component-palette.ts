import { mostReadable } from '../../../base/common/readable-colors.ts';
import { findClass, getClassesDerivedFrom } from '../../../project/common/model/class-registry.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { getComponentName } from '../components/component-names.ts';

/** Something that can be dropped on a flow: a class, or a user widget or user action of the project. */
export interface PaletteEntry {
    readonly id: string;
    /** The `type` of the new component. */
    readonly name: string;
    readonly objectClass: QelObjectClass;
    /** In place of what the class says. */
    readonly displayName?: string;
    readonly componentPaletteGroupName?: string;
    /** Values beyond those of a new component. */
    readonly props?: Readonly<Record<string, unknown>>;
}

/** Offered by the things of the project that they show or call, not as such. */
const OFFERED_BY_NAME = ['UserWidgetWidget', 'LVGLUserWidgetWidget', 'CallActionActionComponent'];

/** What can be put into a flow of the store's project; without a store, every class there is. */
export function getAllComponentClasses(store: ProjectStore | undefined, baseClass: QelObjectClass): PaletteEntry[] {
    // What others are derived from has no name of its own.
    const classes: PaletteEntry[] = getClassesDerivedFrom(store, baseClass).filter(({ name }) => name !== 'NotFoundComponent' && getComponentName(name));
    if (!store) return classes;
    const { isFirmware, isLVGL, hasFlowSupport } = store.projectTypeTraits;
    const isWidgets = baseClass === findClass('Widget');
    const isSupported = ({ classInfo }: QelObjectClass) =>
        !(isFirmware || isLVGL) || !hasFlowSupport || classInfo.flowComponentId !== undefined || (isLVGL && isWidgets);
    return [
        ...classes.filter(({ name, objectClass }) => !OFFERED_BY_NAME.includes(name) && isSupported(objectClass)),
        ...sorted(isWidgets ? userWidgetEntries(store) : userActionEntries(store))
    ];
}

function userWidgetEntries(store: ProjectStore): PaletteEntry[] {
    const name = store.projectTypeTraits.isLVGL ? 'LVGLUserWidgetWidget' : 'UserWidgetWidget';
    const objectClass = findClass(name);
    if (!objectClass) return [];
    return store.project!._assets.pages
        .filter(({ page }) => page.isUsedAsUserWidget)
        .map(({ name: pageName, page: { width, height } }) => ({
            id: `${name}<${pageName}>`,
            name,
            objectClass,
            displayName: pageName,
            componentPaletteGroupName: '!7User Widgets',
            props: { userWidgetPageName: pageName, width, height }
        }));
}

function userActionEntries(store: ProjectStore): PaletteEntry[] {
    const name = 'CallActionActionComponent';
    const objectClass = findClass(name);
    if (!objectClass) return [];
    return store.project!._assets.actions.map(({ name: actionName }) => ({
        id: `${name}<${actionName}>`,
        name,
        objectClass,
        displayName: actionName,
        componentPaletteGroupName: '!8User Actions',
        props: { action: actionName }
    }));
}

const sorted = (entries: PaletteEntry[]) =>
    entries.sort((a, b) => a.displayName!.localeCompare(b.displayName!, undefined, { sensitivity: 'accent' }));

/** The key of the entry's group: "!", a digit that orders the groups, and the name that is shown. */
export function getComponentGroupName({ name, objectClass, componentPaletteGroupName }: PaletteEntry): string {
    const parts = name.split('/');
    if (parts.length === 2) return `!6${parts[0]}`;
    if (parts.length > 2) return '!1Basic';
    const group = componentPaletteGroupName ?? objectClass.classInfo.componentPaletteGroupName;
    if (group) return group.startsWith('!') ? group : `!4${group}`;
    if (name.endsWith('Widget')) return '!1Basic';
    return name.endsWith('ActionComponent') ? '!3Basic' : '!5Other components';
}

export function getComponentGroupDisplayName(key: string): string {
    return key.startsWith('!') ? key.slice(2) : key;
}

/** The entries that the search finds and the project's type allows, by the keys of their groups. */
export function getGroups(entries: readonly PaletteEntry[], store?: ProjectStore, searchText = ''): Map<string, PaletteEntry[]> {
    const searched = searchText.toLowerCase();
    const isEnabled = ({ objectClass }: PaletteEntry) =>
        !store || objectClass.classInfo.enabledInComponentPalette?.(store.project!.settings.general.projectType, store) !== false;
    const isFound = ({ displayName, name, objectClass }: PaletteEntry) =>
        [displayName ?? name, objectClass.classInfo.componentPaletteWords?.()].some(text => text?.toLowerCase().includes(searched));
    const groups = new Map<string, PaletteEntry[]>();
    for (const entry of entries) {
        if (!isFound(entry) || !isEnabled(entry)) continue;
        const key = getComponentGroupName(entry);
        const group = groups.get(key);
        if (group) group.push(entry);
        else groups.set(key, [entry]);
    }
    return groups;
}

export interface ComponentVisualData {
    icon?: string;
    label: string;
    /** Present when the class has a colour of its own. */
    titleStyle?: { backgroundColor: string; color: string };
}

export function getComponentVisualData(entry: PaletteEntry, store?: ProjectStore): ComponentVisualData {
    const { getIcon, icon, componentPaletteLabel, componentHeaderColor } = entry.objectClass.classInfo;
    const color = typeof componentHeaderColor === 'function' ? componentHeaderColor(undefined, entry, store) : componentHeaderColor;
    return {
        icon: getIcon?.(undefined, entry, store) ?? icon,
        label: entry.displayName ?? componentPaletteLabel ?? getComponentName(entry.name),
        ...(color && { titleStyle: { backgroundColor: color, color: mostReadable(color, ['#fff', '#333']) } })
    };
}
