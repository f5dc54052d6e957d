import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { LVGLBuild, StateVariable } from './lvgl-build.ts';
import { toVariableName } from './lvgl-names.ts';

/*
 * What the code of a page keeps besides its objects. A user widget that keeps something has a place of its own in the page around it.
 */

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
    const taken = new Set(build.stateVariables.get(page)?.map(({ name }) => name));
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
    return [...(build.stateVariables.get(page) ?? []), ...inner];
}

/** What the functions of a user widget get as their last argument. */
export function getStateArgument(build: LVGLBuild, widget: LVGLWidget): string[] {
    const own = getInnerStates(build, build.currentPage).find(each => each.widget === widget);
    return own ? [`&state->${own.name}`] : [];
}
