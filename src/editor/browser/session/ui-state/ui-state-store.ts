/*
 * Holds the observable state of how a project is looked at, and turns it into a plain record and
 * back. The plain fields come from a table, while breakpoints and the states of single objects are
 * maps with the objects themselves as keys. Saving replaces these objects by lasting keys and
 * loading finds them again, so the project must be in the store before `load` is called. Changes
 * of breakpoints made through the methods also go to the runtime, if there is one.
 */
import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { isRecord } from '../../../../base/common/is-record.ts';
import type { Component } from '../../../../pages/common/components/component.ts';
import type { Language } from '../../../../assets/common/texts/texts.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import type { QelNode } from '../../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { findByLastingKey, getLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import type { PatternParameters } from '../../../../project/common/search/pattern-search.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import type { UIState } from '../../../../project/common/store/ui-state.ts';
import type { RuntimeBase } from '../../../../runtime/common/runtime-base.ts';
import { UI_STATE_FIELDS, uiStateFieldNames, type UIStateFields } from './ui-state-fields.ts';

type Records = Record<string, unknown>;

/**
 * Merges with the class of the same name and gives it the types of the fields without declaring
 * them again. The constructor puts in the values.
 */
export interface UIStateStore extends UIStateFields {}

/** How the user looks at a project: what outlasts its runs, and isn't part of the document. */
export class UIStateStore implements UIState {
    /** In the order in which they were added; whether each is enabled. */
    readonly breakpoints = observable.map<QelObject, boolean>([], { deep: false });
    watchExpressions = observable.array<string>();
    /** How far the user is with single objects: by object and kind, such as "flow-state". */
    private readonly objectUIStates = observable.map<QelNode, Records>([], { deep: false });
    /**
     * The records inside aren't observed, so a change has to set a new record; writing into an old
     * one would go unnoticed.
     */
    private readonly features = observable.map<string, Records>([], { deep: false });

    constructor(
        private readonly store: ProjectStore,
        private readonly getRuntime: () => RuntimeBase | undefined
    ) {
        // The values have to be in place first, because makeObservable expects a property for each
        // field it is told about.
        for (const name of uiStateFieldNames) Object.assign(this, { [name]: UI_STATE_FIELDS[name][0] });
        makeObservable(this, {
            ...(Object.fromEntries(uiStateFieldNames.map(name => [name, observableRef])) as Record<keyof UIStateFields, typeof observableRef>),
            addBreakpoint: action,
            removeBreakpoint: action,
            enableBreakpoint: action,
            disableBreakpoint: action
        });
    }

    // The file

    /** Takes over what was stored. What can't be used, or stands for objects that are gone, is left out. */
    load(saved: Records): void {
        const project = this.store.project!;
        // A part that is absent or isn't a record counts as empty, so its loop below has nothing
        // to do.
        const recordOf = (key: string): Records => (isRecord(saved[key]) ? saved[key] : {});
        runInAction(() => {
            for (const name of uiStateFieldNames) {
                const [initial, check] = UI_STATE_FIELDS[name];
                // A value that fails its check sets the field to its first value instead of
                // leaving what it had: a stored flowZoom of 0 gives 1.
                Object.assign(this, { [name]: (check as (value: unknown) => boolean)(saved[name]) ? saved[name] : initial });
            }
            for (const [name, values] of Object.entries(recordOf('features'))) if (isRecord(values)) this.features.set(name, values);
            for (const [key, state] of Object.entries(recordOf('objects'))) {
                // The first group is greedy, so the key is split at its last '[':
                // 'userPages/1[flow-state]' gives the path 'userPages/1' and the kind
                // 'flow-state'. A kind must therefore not contain '['. A key that doesn't match
                // leaves `path` undefined and is skipped.
                const [, path, kind] = /^(.*)\[(.*)\]$/.exec(key) ?? [];
                const object = path === undefined ? undefined : findByLastingKey(project, path);
                if (object && isRecord(state)) this.updateObjectUIState(object, kind!, state);
            }
            for (const [key, isEnabled] of Object.entries(recordOf('breakpoints'))) {
                const component = findByLastingKey(project, key);
                // A key can also lead to a list, which can't have a breakpoint. A stored value
                // other than true gives a disabled breakpoint.
                if (component && !Array.isArray(component)) this.breakpoints.set(component, isEnabled === true);
            }
            const { watchExpressions } = saved;
            // Unusable items are dropped one by one: ['a', 1] gives ['a'].
            this.watchExpressions.replace(Array.isArray(watchExpressions) ? watchExpressions.filter(text => typeof text === 'string') : []);
        });
    }

    /**
     * Reads the observable maps and fields directly, so a reaction that calls this runs again when
     * they change. Entries of objects that no longer exist are left out of the record but stay in
     * the maps.
     */
    save(): Records {
        const objects: Records = {};
        for (const [object, states] of this.objectUIStates)
            if (isObjectExists(object)) for (const [kind, state] of Object.entries(states)) objects[`${getLastingKey(object)}[${kind}]`] = state;
        const breakpoints = [...this.breakpoints].filter(([component]) => isObjectExists(component));
        return {
            features: Object.fromEntries(this.features),
            objects,
            ...Object.fromEntries(uiStateFieldNames.map(name => [name, this[name]])),
            breakpoints: Object.fromEntries(breakpoints.map(([component, isEnabled]) => [getLastingKey(component), isEnabled])),
            watchExpressions: [...this.watchExpressions]
        };
    }

    // Views of single objects

    getObjectUIState(object: QelNode, kind: string): Records | undefined {
        return this.objectUIStates.get(object)?.[kind] as Records | undefined;
    }

    /** Changes these fields of the record and leaves the others. */
    updateObjectUIState(object: QelNode, kind: string, changes: Records): void {
        const states = this.objectUIStates.get(object);
        // Makes new records on both levels, since setting a new value is what tells the observers.
        // With { scale: 3 } stored, the change { selection: 'x' } gives { scale: 3, selection: 'x'
        // }, and the object's other kinds stay.
        runInAction(() => this.objectUIStates.set(object, { ...states, [kind]: { ...(states?.[kind] as Records | undefined), ...changes } }));
    }

    /** A view's own value. The default counts from now on where there is none. @contract */
    getFeatureParam<Value>(feature: string, name: string, defaultValue: Value): Value {
        const values = this.features.get(feature);
        // Even a read can write here, hence the action. The first caller's default is stored, so a
        // later call with another default gets the stored one. A stored null stays in the map, but
        // the answer is then the default.
        if (values?.[name] === undefined) runInAction(() => this.features.set(feature, { ...values, [name]: defaultValue }));
        return (this.features.get(feature)![name] ?? defaultValue) as Value;
    }

    // What follows from the fields

    get searchParameters(): PatternParameters {
        const { searchPattern, searchMatchCase, searchMatchWholeWord, replaceText } = this;
        return { pattern: searchPattern, matchCase: searchMatchCase, matchWholeWord: searchMatchWholeWord, replace: replaceText };
    }

    /** The language in which views show texts. */
    get selectedLanguage(): Language | undefined {
        const languages = this.store.project?.texts?.languages;
        // An ID that is undefined or no longer among the languages falls back to the first
        // language. The answer is undefined only when there is no language at all.
        return languages?.find(({ languageID }) => languageID === this.selectedLanguageID) ?? languages?.[0];
    }

    /**
     * Another name for showInactiveFlowsInDebugger. It has no value of its own and isn't saved
     * under this name.
     */
    get showFinishedFlowsInDebugger(): boolean {
        return this.showInactiveFlowsInDebugger;
    }

    set showFinishedFlowsInDebugger(show: boolean) {
        this.showInactiveFlowsInDebugger = show;
    }

    // Breakpoints

    isBreakpointAddedForComponent(component: QelObject): boolean {
        // Asks for the key and not the value, because a disabled breakpoint is present with the
        // value false.
        return this.breakpoints.has(component);
    }

    isBreakpointEnabledForComponent(component: QelObject): boolean {
        return this.breakpoints.get(component) === true;
    }

    /**
     * The map changes before the runtime is told, as in the three methods below, so the runtime
     * finds the new state if it looks here.
     */
    addBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, true);
        this.getRuntime()?.onBreakpointAdded(component as Component);
    }

    removeBreakpoint(component: QelObject): void {
        this.breakpoints.delete(component);
        this.getRuntime()?.onBreakpointRemoved(component as Component);
    }

    /**
     * The map is set without a look at what it holds, so enabling or disabling also adds a
     * breakpoint where there was none.
     */
    enableBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, true);
        this.getRuntime()?.onBreakpointEnabled(component as Component);
    }

    disableBreakpoint(component: QelObject): void {
        this.breakpoints.set(component, false);
        this.getRuntime()?.onBreakpointDisabled(component as Component);
    }
}
