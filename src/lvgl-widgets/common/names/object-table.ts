import type { Page } from '../../../pages/common/pages/page.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { getLvglIdentifiers, toIdentifier, USER_WIDGET_IDENTIFIER_SEPARATOR } from './lvgl-identifiers.ts';
import { getLvglWidgets } from './page-widgets.ts';

/** The start of the names of user widgets that the user has given none. */
export const GENERATED_NAME_PREFIX = 'obj';
/** The same for objects that stand in the table only so that somebody hears when they are deleted. */
const WATCHED_NAME_PREFIX = 'watched';

/** Objects that flows and generated code reach by number. */
class ObjectList {
    readonly identifiers: string[] = [];
    /** In a user widget, counted from its own first object. */
    readonly indexes = new Map<LVGLWidget, number>();
    private readonly ofPages = new Map<Page, LVGLWidget[]>();

    setIndex(page: Page, widget: LVGLWidget, index: number): void {
        this.indexes.set(widget, index);
        const ofPage = this.ofPages.get(page);
        if (ofPage) ofPage.push(widget);
        else this.ofPages.set(page, [widget]);
    }

    /** What stands on the page itself, with the numbers. */
    getWidgets(page: Page): { widget: LVGLWidget; index: number }[] {
        return (this.ofPages.get(page) ?? []).map(widget => ({ widget, index: this.indexes.get(widget)! }));
    }
}

/**
 * The numbers of LVGL objects: those of screens, then of the widgets on them that have names. What a user widget holds follows it, in the
 * order of its own page, so that one number says where all of that begins.
 */
export class ObjectTable {
    readonly screens = new ObjectList();
    readonly userWidgets = new Map<Page, ObjectList>();
    /** By the ids of widgets. */
    readonly generatedIdentifiers: Record<string, string> = {};
    private generatedCount = 0;
    private watchedCount = 0;

    /** Code that is written out reaches further objects, without names, and watches some more. */
    constructor(
        project: Project,
        private readonly reached: ReadonlySet<LVGLWidget> = new Set(),
        private readonly watched: ReadonlySet<LVGLWidget> = new Set()
    ) {
        const { pages, userPages } = getLvglIdentifiers(project);
        for (const page of userPages) this.screens.identifiers.push(toIdentifier(page.name));
        for (const [index, page] of userPages.entries()) {
            const screen = page.lvglScreenWidget as LVGLWidget | undefined;
            if (screen) this.screens.setIndex(page, screen, index);
        }
        for (const page of userPages) this.add(page, this.screens, '', 0);
        for (const page of pages) {
            if (!page.isUsedAsUserWidget) continue;
            const list = new ObjectList();
            this.userWidgets.set(page, list);
            this.add(page, list, '', 0);
        }
    }

    private add(page: Page, list: ObjectList, prefix: string, start: number): void {
        for (const widget of getLvglWidgets(page)) {
            const inner = widget.innerPage;
            const isScreen = widget === page.lvglScreenWidget;
            const isAsked = this.reached.has(widget) || this.watched.has(widget);
            if (!isAsked && (isScreen || (!widget.identifier && !inner))) continue;
            // Screens have their places already.
            if (isScreen && !page.isUsedAsUserWidget) continue;
            const identifier = prefix + (widget.identifier ? toIdentifier(widget.identifier) : this.generateName(widget));
            // The objects in a user widget that stands here belong to a page that is numbered for itself.
            if (!prefix) list.setIndex(page, widget, list.identifiers.length - start);
            list.identifiers.push(identifier);
            if (inner) this.add(inner, list, identifier + USER_WIDGET_IDENTIFIER_SEPARATOR, list.identifiers.length);
        }
    }

    /** Programs use these names: those that are watched change none of the others. */
    private generateName(widget: LVGLWidget): string {
        const isOnlyWatched = !this.reached.has(widget) && !widget.innerPage;
        const make = () => (isOnlyWatched ? `${WATCHED_NAME_PREFIX}${this.watchedCount++}` : `${GENERATED_NAME_PREFIX}${this.generatedCount++}`);
        return (this.generatedIdentifiers[widget.objID] ??= make());
    }

    private listOf(flow: object | undefined): ObjectList {
        return this.userWidgets.get(flow as Page) ?? this.screens;
    }

    /** -1 for a widget that no code reaches. */
    getIndex(widget: LVGLWidget, flow: object | undefined): number {
        return this.listOf(flow).indexes.get(widget) ?? -1;
    }

    /** The numbers of a screen and of everything on it. */
    getIndexesOf(screen: Page): number[] {
        return this.screens
            .getWidgets(screen)
            .flatMap(({ widget, index }) => this.rangeFrom(widget, index))
            .sort((a, b) => a - b);
    }

    /** A user widget takes the numbers of what it holds, too. */
    private rangeFrom(widget: LVGLWidget, index: number): number[] {
        const prefix = this.screens.identifiers[index]! + USER_WIDGET_IDENTIFIER_SEPARATOR;
        const numbers = [index];
        if (widget.innerPage) while (this.screens.identifiers[index + numbers.length]?.startsWith(prefix)) numbers.push(index + numbers.length);
        return numbers;
    }

    /** The user widgets on a page, with their numbers there. */
    getUserWidgets(page: Page): { widget: LVGLWidget; page: Page; index: number }[] {
        const widgets = this.listOf(page).getWidgets(page);
        return widgets.flatMap(({ widget, index }) => (widget.innerPage ? [{ widget, page: widget.innerPage, index }] : []));
    }

    /** As seen from a flow; -1 when there is none of that name. */
    getIndexByName(identifier: string, flow: object | undefined): number {
        return this.listOf(flow).identifiers.indexOf(toIdentifier(identifier));
    }
}

/** Builds ask for the same table many times. */
const tables = new WeakMap<object, ObjectTable>();

export const setObjectTable = (build: object, table: ObjectTable): void => void tables.set(build, table);

export function getObjectTable(build: object, project: Project): ObjectTable {
    let table = tables.get(build);
    if (!table) tables.set(build, (table = new ObjectTable(project)));
    return table;
}
