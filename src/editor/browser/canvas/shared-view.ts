/*
 * Holds the zoom and the front face switch that the pages of one project share. getSharedView
 * creates the object at the first request and returns the same one later, so observers of it see
 * each other's changes.
 */
import { action, makeObservable, observable } from 'mobx';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/** How all pages of a project are looked at. */
class SharedView {
    pageEditorFrontFace = false;
    /** Pages have one zoom. */
    globalFlowZoom = true;
    flowZoom = 1;

    constructor() {
        makeObservable(this, { pageEditorFrontFace: observable, globalFlowZoom: observable, flowZoom: observable, setFrontFace: action, setZoom: action });
    }

    setFrontFace(on: boolean): void {
        this.pageEditorFrontFace = on;
    }

    setZoom(scale: number): void {
        this.flowZoom = scale;
    }
}

/**
 * Weak, so that an entry doesn't keep its project store in memory.
 */
const views = new WeakMap<ProjectStore, SharedView>();

export function getSharedView(store: ProjectStore): SharedView {
    let view = views.get(store);
    if (!view) views.set(store, (view = new SharedView()));
    return view;
}
