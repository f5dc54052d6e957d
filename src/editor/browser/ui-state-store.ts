/*
 * Holds the view settings of a project as mobx observables, so that whatever observes them follows
 * a change. Most are plain fields to be set directly. Breakpoints go through methods that update
 * the map first and then tell the runtime, if there is one.
 */
import { action, makeObservable, observable } from 'mobx';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { PatternParameters } from '../../project/common/search/pattern-search.ts';
import type { UIState } from '../../project/common/store/ui-state.ts';
import type { Component } from '../../pages/common/components/component.ts';
import type { RuntimeBase } from '../../runtime/common/runtime-base.ts';
import type { LogItemType } from '../../runtime/common/logs/log-items.ts';

/** How the user looks at a project: what outlasts its runs, and isn't part of the document. */
export class UIStateStore implements UIState {
    showComponentDescriptions = true;
    pageEditorFrontFace = false;
    globalFlowZoom = true;
    flowZoom = 1;
    /** In the order in which they were added; whether each is enabled. */
    readonly breakpoints = observable.map<QelObject, boolean>([], { deep: false });
    /**
     * Change the contents rather than assign another array: the array is observable, the field
     * isn't.
     */
    watchExpressions = observable.array<string>();
    logsPanelFilter: 'all' | LogItemType = 'all';
    showFinishedFlowsInDebugger = true;
    searchPattern = '';
    searchMatchCase = false;
    searchMatchWholeWord = false;
    replaceEnabled = false;
    replaceText = '';

    /**
     * Asked again at each breakpoint change, so the store never holds on to a runtime that has
     * been replaced.
     */
    constructor(private readonly getRuntime: () => RuntimeBase | undefined) {
        makeObservable(this, {
            showComponentDescriptions: observable,
            pageEditorFrontFace: observable,
            globalFlowZoom: observable,
            flowZoom: observable,
            logsPanelFilter: observable,
            showFinishedFlowsInDebugger: observable,
            searchPattern: observable,
            searchMatchCase: observable,
            searchMatchWholeWord: observable,
            replaceEnabled: observable,
            replaceText: observable,
            addBreakpoint: action,
            removeBreakpoint: action,
            enableBreakpoint: action,
            disableBreakpoint: action
        });
    }

    /**
     * The replacement text is included even while replaceEnabled is false; the flag itself isn't
     * passed on.
     */
    get searchParameters(): PatternParameters {
        const { searchPattern, searchMatchCase, searchMatchWholeWord, replaceText } = this;
        return { pattern: searchPattern, matchCase: searchMatchCase, matchWholeWord: searchMatchWholeWord, replace: replaceText };
    }

    /**
     * Also true for a breakpoint that is disabled.
     */
    isBreakpointAddedForComponent(component: QelObject): boolean {
        return this.breakpoints.has(component);
    }

    /**
     * False for a disabled breakpoint and also where there is none, since the map then gives
     * undefined.
     */
    isBreakpointEnabledForComponent(component: QelObject): boolean {
        return this.breakpoints.get(component) === true;
    }

    /**
     * A breakpoint that was disabled becomes enabled by this and keeps its place in the order.
     */
    addBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, true);
        this.getRuntime()?.onBreakpointAdded(component as Component);
    }

    removeBreakpoint(component: QelObject): void {
        this.breakpoints.delete(component);
        this.getRuntime()?.onBreakpointRemoved(component as Component);
    }

    enableBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, true);
        this.getRuntime()?.onBreakpointEnabled(component as Component);
    }

    /**
     * The entry stays in the map with the value false, so the breakpoint keeps its place and can
     * be enabled again.
     */
    disableBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, false);
        this.getRuntime()?.onBreakpointDisabled(component as Component);
    }
}
