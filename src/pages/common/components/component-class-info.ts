import type { Hook } from '../../../project/common/model/class-info.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { Component } from './component.ts';

/** An entry of the palette, as the records of component classes see it. */
export interface PaletteEntryLike {
    readonly name: string;
    readonly displayName?: string;
    readonly props?: Readonly<Record<string, unknown>>;
}

declare module '../../../project/common/model/class-info.ts' {
    interface PropertyInfo<T> {
        /** On an Array property: the expressions of its elements are checked with the component. */
        hasExpressionProperties?: boolean;
        /** The instrument to which the SCPI commands in the text go. */
        getInstrumentId?: Hook<[object: T], string | undefined>;
    }

    /** What the classes of components say beside all others. */
    interface ClassInfo<T> {
        /** The engine's number for the class (`flow/common/component-type-ids.ts`). Without one the host runs the component. */
        flowComponentId?: number;
        /** "!1Visualiser", or a plain name for a group of actions; absent: the basic ones. */
        componentPaletteGroupName?: string;
        /** The name in the palette, where it isn't made of the class's. */
        componentPaletteLabel?: string;
        /** What else the search of the palette finds it by. */
        componentPaletteWords?(): string;
        enabledInComponentPalette?(projectType: string, store?: ProjectStore): boolean;
        /** What a component from the palette gets beyond the class's default value. */
        componentDefaultValue?(store: ProjectStore): Record<string, unknown>;
        componentHeaderColor?: string | Hook<[object: T | undefined, entry?: PaletteEntryLike, store?: ProjectStore], string | undefined>;
        /** It keeps its last custom output, and a file without any gets it back. */
        needsCustomOutput?: boolean;
        /** False: takes no part in running, such as a comment. */
        isFlowExecutableComponent?: boolean;
        /** An element of a screen, not a step of a program. */
        isWidget?: boolean;
        /** The list of a widget that takes others which are added or pasted onto it, and that is resized with it. */
        childWidgets?: 'widgets' | 'children';
        /** Where another widget goes instead that is added or pasted onto this one; nothing: it belongs beside this one. */
        findWidgetPlace?: Hook<[holder: T, widget: Component], Component[] | undefined>;
    }
}
