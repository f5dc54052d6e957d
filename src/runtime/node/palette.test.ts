/*
 * Takes what the palette offers for the project types in `RUNNING_TYPES` and tries it as it is
 * made, without filling in anything. The widgets of a type stand together in one project, which
 * runs in the simulator while their properties are evaluated. Actions get an empty project each,
 * so that the reports of one can't be taken for those of another. What they say is gathered in a
 * list and compared at the end, so one failing action doesn't hide the next.
 */
import { when } from 'mobx';
import { getOutput } from '../../flow/common/testing/open-project.ts';
import { expect, onTestFinished, test } from 'vitest';
import { buildAssets } from '../../build/common/build-assets.ts';
import { getComponentProperties } from '../../flow/common/flow-properties.ts';
import { ActionComponent } from '../../pages/common/components/action-component.ts';
import type { Component } from '../../pages/common/components/component.ts';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import { ConnectionLine } from '../../pages/common/flows/connection-line.ts';
import { newComponent } from '../../pages/common/palette/new-component.ts';
import { newObject } from '../../project/common/file/create-object.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import type { Project } from '../../project/common/project/project.ts';
import { WasmRuntime } from '../common/simulator/wasm-runtime.ts';
import { getPalette, openEmptyProject, openPaletteProject, RUNNING_TYPES } from './testing/palette-project.ts';
import './testing/provide-lvgl.ts';
import { openOutsidePage, runProject } from './testing/run-outside.ts';

/* Whatever a palette offers works as it is made. A new widget or action is tried here without a further line. */

const reportsOf = (project: Project) => getOutput(project).map(({ text }) => text);

test.each(RUNNING_TYPES)('each new widget of a %s project can be built and runs', async projectType => {
    openOutsidePage();
    const project = openPaletteProject(projectType);
    const runtime = new WasmRuntime(getProjectStore(project));
    onTestFinished(() => runtime.stopRuntime(false));
    void runtime.startRuntime(false);
    // A start that fails ends in `isStopped`, and waiting for `isRunning` alone would then hang
    // until the test times out.
    await when(() => runtime.isRunning || runtime.isStopped);
    expect([reportsOf(project), runtime.error]).toEqual([[], undefined]);
    const page = runtime.selectedPage!;
    const flowState = runtime.getFlowState(page)!;
    // Just the flow, its state and its data context are filled in, hence the cast. A property that
    // needs more of the context would fail here.
    const context = { flow: page, flowState, dataContext: flowState.dataContext } as unknown as FlowContext;
    // As views do.
    for (const widget of page.components) for (const { name } of getComponentProperties(widget)) runtime.evalProperty(context, widget, name);
    expect(runtime.logs.logs.map(({ label }) => label)).toEqual([]);
});

/** What a build says of something that isn't filled in yet, and what only a mistake of ours can say. */
const MISSING = /not set|no variable to assign to|Expected a value/;
/**
 * These are the words of JavaScript's own TypeErrors and ReferenceErrors. An action may fail in
 * other words, for instance because a value is missing.
 */
const MISTAKE = /Cannot read|is not a function|is not iterable|is not a constructor|is not defined/;

test.each(RUNNING_TYPES)('each new action of a %s project runs, or says what it needs', async projectType => {
    openOutsidePage();
    // This store just lists the palette. Inside the loop a `store` of the same name hides it, and
    // that one owns the page to which components are added.
    const { store } = openEmptyProject(projectType);
    const said: string[] = [];
    for (const entry of getPalette(store, 'ActionComponent')) {
        const { project, store, page } = openEmptyProject(projectType);
        const add = (component: Component) => store.addObject(page.components, component);
        const action = add(newComponent(store, entry));
        const start = add(newComponent(store, getPalette(store, 'ActionComponent').find(({ name }) => name === 'StartActionComponent')!));
        if (action.inputs.some(({ name }) => name === '@seqin'))
            store.addObject(page.connectionLines, newObject(store, ConnectionLine, { source: start.objID, output: '@seqout', target: action.objID, input: '@seqin' }));
        // An action without a body gives an empty text, and a component that is no
        // `ActionComponent` gives "false". Neither matches, so just a body that prints a missing
        // value is noted.
        if (/undefined|null/.test(String(action instanceof ActionComponent && (action.getBody({} as FlowContext) ?? '')))) said.push(`${entry.name} shows what isn't there`);
        buildAssets(project);
        const reports = reportsOf(store.project!);
        said.push(...reports.filter(text => !MISSING.test(text)).map(text => `${entry.name}: ${text}`));
        // Any report ends the trial of this action, including one that `MISSING` excuses: what
        // isn't filled in yet is built but not run.
        if (reports.length > 0) continue;
        const { error, engine } = runProject(project);
        engine.run(Infinity);
        if (error && MISTAKE.test(error.message)) said.push(`${entry.name}: ${error.message}`);
        engine.stop();
    }
    expect(said).toEqual([]);
});
