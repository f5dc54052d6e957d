import { observable, runInAction } from 'mobx';
import { ClosableTab } from './base-tab.ts';
import type { IHomeSection, TabDefinition, TabKind } from './tab.ts';

const HOME_SECTION_PREFIX = 'homeSection_';

/** The tabs that can be opened by id alone, in the order in which they were registered. */
export const tabDefinitions = observable<TabDefinition>([], { deep: false });

const kinds = new Set<TabKind>();

/** Features add their tabs here when they load; the returned function takes them back. */
export function registerTabDefinition(definition: TabDefinition): () => void {
    runInAction(() => tabDefinitions.push(definition));
    return () => runInAction(() => tabDefinitions.remove(definition));
}

/** False for the page of a feature that isn't there. */
export const isTabKnown = (id: string): boolean => !id.startsWith(HOME_SECTION_PREFIX) || findTabDefinition(id) !== undefined;

export function registerTabKind(kind: TabKind): () => void {
    kinds.add(kind);
    return () => kinds.delete(kind);
}

/** A definition is found by its tab's id, a home section also by its own id. */
export function findTabDefinition(id: string): TabDefinition | undefined {
    return tabDefinitions.find(definition => definition.id === id || definition.id === HOME_SECTION_PREFIX + id);
}

export const registeredTabKinds = (): readonly TabKind[] => [...kinds];

/** A feature's page of its own in the home window. */
export function registerHomeSection(section: IHomeSection): () => void {
    const { title, icon, category } = section;
    const id = HOME_SECTION_PREFIX + section.id;
    const create = () => new HomeSectionTab(id, section);
    return registerTabDefinition({ id, title, icon, category, create, selectItem: itemId => section.selectItem?.(itemId) });
}

class HomeSectionTab extends ClosableTab {
    constructor(
        readonly id: string,
        private readonly section: IHomeSection
    ) {
        super();
    }

    get title() {
        return this.section.title;
    }

    override get icon() {
        return this.section.icon;
    }

    override get category() {
        return this.section.category;
    }

    render() {
        return this.section.renderContent();
    }
}
