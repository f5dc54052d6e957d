import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { LVGLBuild, StateVariable } from './lvgl-build.ts';
import { toVariableName } from './lvgl-names.ts';

/*
 * What the code of a page keeps besides its objects. A user widget that keeps something has a place of its own in the page around it.
 */

/** The variables of a page by what they belong to: a screen can have thousands. */
export class StateVariables {
    private readonly byId = new Map<string, StateVariable>();
    private readonly taken = new Set<string>();
    /** The last number given to each name. */
    private readonly numbers = new Map<string, number>();

    get list(): readonly StateVariable[] {
        return [...this.byId.values()];
    }

    /** The variable of this id. A new one gets the name, or one like it that is still free. */
    get(id: string, type: string, wanted: string): StateVariable {
        let variable = this.byId.get(id);
        if (!variable) this.byId.set(id, (variable = { id, type, name: this.takeFree(wanted) }));
        return variable;
    }

    private takeFree(wanted: string): string {
        let name = wanted;
        let number = this.numbers.get(wanted) ?? 0;
        while (this.taken.has(name)) name = `${wanted}${++number}`;
        this.numbers.set(wanted, number);
        this.taken.add(name);
        return name;
    }
}

/** A user widget that keeps something, with its own page and the name of its place in the page around it. */
export interface InnerState {
    widget: LVGLWidget;
    page: Page;
    name: string;
}

/** The user widgets on a page that keep something. Each instance asks for them. */
export function getInnerStates(build: LVGLBuild, page: Page): readonly InnerState[] {
    let states = build.innerStates.get(page);
    if (!states) build.innerStates.set(page, (states = findInnerStates(build, page)));
    return states;
}

function findInnerStates(build: LVGLBuild, page: Page): InnerState[] {
    const taken = new Set(build.stateVariables.get(page)?.list.map(({ name }) => name));
    return getLvglWidgets(page).flatMap(widget => {
        const inner = widget.innerPage;
        if (!inner || !hasState(build, inner)) return [];
        const wanted = widget.identifier ? toVariableName(widget.identifier) : `${build.names.getPageName(inner)}_state`;
        let name = wanted;
        for (let number = 1; taken.has(name); number++) name = `${wanted}${number}`;
        taken.add(name);
        return { widget, page: inner, name };
    });
}

export const hasState = (build: LVGLBuild, page: Page): boolean => build.stateVariables.has(page) || getInnerStates(build, page).length > 0;

/** The pages that keep something, each after those that stand inside it. */
export function orderByState(build: LVGLBuild): Page[] {
    const ordered = new Set<Page>();
    const add = (page: Page) => {
        for (const inner of getInnerStates(build, page)) add(inner.page);
        if (hasState(build, page)) ordered.add(page);
    };
    for (const page of build.pages) add(page);
    return [...ordered];
}

export function getMembers(build: LVGLBuild, page: Page): StateVariable[] {
    const inner = getInnerStates(build, page).map(({ widget, page: of, name }) => ({ id: widget.objID, name, type: build.names.getStateType(of) }));
    return [...(build.stateVariables.get(page)?.list ?? []), ...inner];
}

/** What the functions of a user widget get as their last argument. */
export function getStateArgument(build: LVGLBuild, widget: LVGLWidget): string[] {
    const own = getInnerStates(build, build.currentPage).find(each => each.widget === widget);
    return own ? [`&state->${own.name}`] : [];
}
