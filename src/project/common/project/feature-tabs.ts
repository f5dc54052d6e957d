import { type NamedParts, partsOf } from './project-parts.ts';
import type { Project } from './project.ts';

/** A tab of the project editor that comes and goes with what the project has. */
export interface FeatureTab {
    id: string;
    /** The border at whose end the tab is added, or the tab beside which it stands. */
    place: 'left' | 'right' | 'COMPONENTS_PALETTE';
    /** Extension definition projects have a layout of their own; it has the tab too. */
    isInZIDI: boolean;
    isWanted: boolean;
}

type Parts = NamedParts & Record<string, unknown>;

const BORDER_TABS: [id: string, place: 'left' | 'right', isInZIDI: boolean, isWanted: (parts: Parts) => unknown][] = [
    ['styles', 'right', false, ({ styles, lvglStyles }) => styles ?? lvglStyles],
    ['lvgl-groups', 'right', false, ({ lvglGroups }) => lvglGroups],
    ['fonts', 'right', false, ({ fonts }) => fonts],
    ['bitmaps', 'right', false, ({ bitmaps }) => bitmaps],
    ['themes', 'right', false, () => true],
    ['texts', 'left', false, ({ texts }) => texts],
    ['scpi', 'left', true, ({ scpi }) => scpi],
    ['instrument-commands', 'left', true, ({ instrumentCommands }) => instrumentCommands],
    ['zidi', 'left', false, ({ extensionDefinitions }) => extensionDefinitions],
    ['changes', 'left', true, ({ changes }) => changes]
];

/**
 * The tabs that the editor's layouts follow. Observable: whoever applies them in a reaction is right after every change, undo
 * and redo. With a flow-support setting that is about to change, they are those of the project as it will be.
 */
export function getFeatureTabs(project: Project, flowSupport?: boolean): FeatureTab[] {
    const parts = partsOf(project) as Parts;
    const { hasFlowSupport, isZIDI } = project.projectTypeTraits;
    return [
        ...BORDER_TABS.map(([id, place, isInZIDI, isWanted]) => ({ id, place, isInZIDI, isWanted: Boolean(isWanted(parts)) })),
        { id: 'BREAKPOINTS_PALETTE', place: 'COMPONENTS_PALETTE', isInZIDI: false, isWanted: flowSupport ?? (hasFlowSupport && !isZIDI) }
    ];
}
