/*
 * Finds screens and widgets by the identifiers that actions and keyboards use for them. For each
 * project store, one computed value holds a map for all screens together and a separate map for
 * each user widget. Lookups choose the map by the flow from which they are made and bring the name
 * into identifier form first.
 */
import { computed } from 'mobx';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getName, NamingConvention } from '../../../project/common/project/asset-names.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { LVGLStyle } from '../styles/lvgl-style.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { getLvglWidgets } from './page-widgets.ts';

/** Between the name of a user widget and that of what is inside. */
export const USER_WIDGET_IDENTIFIER_SEPARATOR = '__';

/**
 * For example, `Left dial` becomes `left_dial`. Names that differ only in such spelling are the
 * same identifier.
 */
export const toIdentifier = (name: string): string => getName('', name, NamingConvention.UnderscoreLowerCase);

export interface IdentifierEntry {
    /**
     * In identifier form, with the prefixes of the user widgets around it, as in
     * `left_dial__value`.
     */
    identifier: string;
    /** Several: the identifier can't be used. */
    widgets: LVGLWidget[];
}

/** The screens, styles and named widgets of an LVGL project with its imports, in the order of their numbers. */
export class LVGLIdentifiers {
    // Checks ask for each widget, and nothing observes them.
    private readonly all = computed(() => this.collect(), { keepAlive: true });

    constructor(private readonly store: ProjectStore) {}

    private get projects() {
        return this.store.openProjectsManager.projects;
    }

    /** Screens first, then user widgets. */
    get pages(): readonly Page[] {
        return [...this.projects.flatMap(({ userPages }) => userPages), ...this.projects.flatMap(({ userWidgets }) => userWidgets)];
    }

    get userPages(): readonly Page[] {
        // Goes by the flag of the page, not by the list in which the project keeps it.
        return this.pages.filter(({ isUsedAsUserWidget }) => !isUsedAsUserWidget);
    }

    get styles(): readonly LVGLStyle[] {
        return this.projects.flatMap(({ lvglStyles }) => lvglStyles?.allStyles ?? []);
    }

    /** Screens and actions see all screens; a user widget sees only itself. */
    getIdentifiersVisibleFromFlow(flow: Flow | undefined): readonly IdentifierEntry[] {
        // A flow without a map of its own, also an undefined one, gets the map of the screens. The
        // cast only satisfies the key type.
        const { global, userWidget } = this.all.get();
        return [...((userWidget.get(flow as Page) ?? global).values())];
    }

    /**
     * The name may come as the user typed it. Names with a prefix pass through `toIdentifier` too,
     * so it has to leave the separator intact.
     */
    getIdentifierByName(flow: Flow | undefined, name: string): IdentifierEntry | undefined {
        const { global, userWidget } = this.all.get();
        return (userWidget.get(flow as Page) ?? global).get(toIdentifier(name));
    }

    /** What users choose from where an object names a widget. */
    getWidgetNames(object: QelObject, isOffered: (widget: LVGLWidget) => boolean): string[] {
        // Identifiers that several widgets share aren't offered, because choosing one would name
        // no particular widget.
        return this.getIdentifiersVisibleFromFlow(getFlow(object)!)
            .filter(({ widgets }) => widgets.length === 1 && isOffered(widgets[0]!))
            .map(({ identifier }) => identifier)
            .sort((a, b) => a.localeCompare(b));
    }

    /**
     * Looks from the widget's own page, where its identifier needs no prefix. The entry can hold
     * further widgets with the same identifier.
     */
    getIdentifier(widget: LVGLWidget): IdentifierEntry | undefined {
        return widget.identifier ? this.getIdentifierByName(getFlow(widget)!, widget.identifier) : undefined;
    }

    private collect() {
        const global = new Map<string, IdentifierEntry>();
        const userWidget = new Map<Page, Map<string, IdentifierEntry>>();
        // All screens write into the same map: a `button` on two screens gives one entry with two
        // widgets. Maps keep the order of insertion, so entries come out in the order of the
        // pages.
        for (const page of this.pages) {
            const entries = page.isUsedAsUserWidget ? new Map<string, IdentifierEntry>() : global;
            if (page.isUsedAsUserWidget) userWidget.set(page, entries);
            addNames(page, entries, '');
        }
        return { global, userWidget };
    }
}

function addNames(page: Page, entries: Map<string, IdentifierEntry>, prefix: string): void {
    for (const widget of getLvglWidgets(page)) {
        const isScreen = widget === page.lvglScreenWidget;
        // A user widget without an identifier is passed over together with what it holds, as there
        // would be no prefix for the names inside.
        if (!isScreen && !widget.identifier) continue;
        // A screen goes by the name of its page, whatever identifier it has itself.
        const identifier = isScreen ? toIdentifier(page.name) : prefix + toIdentifier(widget.identifier!);
        if (!identifier) continue;
        const known = entries.get(identifier);
        if (known) known.widgets.push(widget);
        else entries.set(identifier, { identifier, widgets: [widget] });
        const inner = widget.innerPage;
        // With `left_dial` as the identifier, a widget `Value` inside becomes `left_dial__value`.
        // User widgets in user widgets lengthen the prefix further.
        if (inner) addNames(inner, entries, identifier + USER_WIDGET_IDENTIFIER_SEPARATOR);
    }
}

/**
 * Callers with the same store share one instance, and so the maps that it has computed.
 */
const ofStores = new WeakMap<ProjectStore, LVGLIdentifiers>();

export function getLvglIdentifiers(object: QelObject): LVGLIdentifiers {
    const store = getProjectStore(object);
    let identifiers = ofStores.get(store);
    if (!identifiers) ofStores.set(store, (identifiers = new LVGLIdentifiers(store)));
    return identifiers;
}
