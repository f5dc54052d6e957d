import type { QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';

/** What an editor keeps of how its project is looked at, as far as the document asks for it. */
export interface UIState {
    /** The one that is built where only one is. */
    readonly selectedBuildConfiguration: string;
    readonly showComponentDescriptions: boolean;
    /** The one in which the editor shows texts; nothing before the user has chosen one. */
    selectedLanguageID: string | undefined;
    /** The state of the project that is compared with an earlier one. */
    selectedRevisionHash: string | undefined;
    /** Pages are shown as their device shows them, without their program. */
    pageEditorFrontFace: boolean;
    /** The same in the debugger. */
    pageRuntimeFrontFace: boolean;
    /** All pages have one zoom: `flowZoom`. */
    globalFlowZoom: boolean;
    flowZoom: number;
    /** What is remembered of one object's view, by the kind of view. */
    getObjectUIState(object: QelNode, kind: string): Readonly<Record<string, unknown>> | undefined;
    updateObjectUIState(object: QelNode, kind: string, changes: Record<string, unknown>): void;
    /** Whether each is enabled. */
    readonly breakpoints: ReadonlyMap<QelObject, boolean>;
    isBreakpointAddedForComponent(component: QelObject): boolean;
    isBreakpointEnabledForComponent(component: QelObject): boolean;
    addBreakpoint(component: QelObject): void;
    removeBreakpoint(component: QelObject): void;
    enableBreakpoint(component: QelObject): void;
    disableBreakpoint(component: QelObject): void;
}
