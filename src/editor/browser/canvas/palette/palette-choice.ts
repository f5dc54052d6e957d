import { action, makeObservable, observableRef } from 'mobx';
import type { Component } from '../../../../pages/common/components/component.ts';
import type { PaletteEntry } from '../../../../pages/common/palette/component-palette.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { newComponent } from '../../../../pages/common/palette/new-component.ts';

/** What has been taken from a project's palette and waits to be put on a canvas. */
export class PaletteChoice {
    /** The highlighted entry: the next click on a canvas places it. */
    entry: PaletteEntry | undefined = undefined;
    /** Made of the entry, or on its way by drag and drop. */
    component: Component | undefined = undefined;
    isDragged = false;

    constructor(private readonly store: ProjectStore) {
        makeObservable(this, { entry: observableRef, component: observableRef, choose: action, drag: action, clear: action });
    }

    choose(entry: PaletteEntry): void {
        const isSame = this.entry?.id === entry.id;
        this.clear();
        if (isSame) return;
        this.entry = entry;
        this.component = newComponent(this.store, entry);
    }

    drag(entry: PaletteEntry): Component {
        this.clear();
        this.isDragged = true;
        return (this.component = newComponent(this.store, entry));
    }

    clear(): void {
        this.entry = this.component = undefined;
        this.isDragged = false;
    }
}

const choices = new WeakMap<ProjectStore, PaletteChoice>();

export function getPaletteChoice(store: ProjectStore): PaletteChoice {
    let choice = choices.get(store);
    if (!choice) choices.set(store, (choice = new PaletteChoice(store)));
    return choice;
}
