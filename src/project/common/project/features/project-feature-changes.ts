/*
 * Decides which optional parts a project may have and which it may lose, and adds or removes them.
 * A feature counts as present when its key on the project isn't undefined, so adding sets the key
 * to a new part and removing sets it to undefined. Project type, commands protocol and the parts
 * already there determine what is offered, so the answers can change after each edit.
 */
import { confirm } from '../../dialogs/project-dialogs.ts';
import { updateInProject } from '../../undo/edits.ts';
import { partsOf } from '../project-parts.ts';
import type { Project } from '../project.ts';
import type { ProjectFeature } from './project-feature.ts';
import { getProjectFeatures } from './project-features.ts';

/**
 * An empty list still counts as having the feature; only undefined means that it is absent.
 */
const has = (project: Project, key: string): boolean => (partsOf(project) as Record<string, unknown>)[key] !== undefined;

/** For which projects a feature is of use. One that was offered to others before stays where they have it, so that they can remove it. */
const OFFERED: Record<string, (project: Project) => boolean> = {
    // Only devices draw texts with them.
    fonts: project => !project.projectTypeTraits.isZIDI && (!project.projectTypeTraits.isDashboard || has(project, 'fonts')),
    // The smallest devices draw none.
    bitmaps: project => !project.projectTypeTraits.isZIDI && (!project.projectTypeTraits.isQelGuiLite || has(project, 'bitmaps')),
    micropython: ({ settings }) => settings.general.projectType === 'resource',
    extensionDefinitions: ({ settings }) => ['firmware', 'zidi'].includes(settings.general.projectType),
    // Needs both the matching protocol and extension definitions, so at most one of the two
    // command features is offered at a time.
    scpi: project => hasProtocol(project, 'SCPI') && hasExtensionDefinitions(project),
    instrumentCommands: project => hasProtocol(project, 'PROPRIETARY') && hasExtensionDefinitions(project),
    shortcuts: hasExtensionDefinitions,
    texts: project => {
        const { hasFlowSupport, isLVGL, isQelFlowLite } = project.projectTypeTraits;
        return hasFlowSupport && !isLVGL && (!isQelFlowLite || has(project, 'texts'));
    },
    styles: ({ projectTypeTraits }) => !projectTypeTraits.isLVGL && !projectTypeTraits.isZIDI,
    lvglStyles: ({ projectTypeTraits }) => projectTypeTraits.isLVGL,
    lvglGroups: ({ projectTypeTraits }) => projectTypeTraits.isLVGL,
    changes: () => true,
    readme: () => true
};

/** The features that a project has or can have. */
export function getOfferedFeatures(project: Project): ProjectFeature[] {
    // A rule's false stands, since ?? falls through only on undefined: features without a rule are
    // offered to every project that isn't a ZIDI one.
    return getProjectFeatures().filter(({ key }) => OFFERED[key]?.(project) ?? !project.projectTypeTraits.isZIDI);
}

export function isFeatureRemovable(project: Project, { key, mandatory }: ProjectFeature): boolean {
    const { isLVGL, isZIDI } = project.projectTypeTraits;
    if (mandatory || (isLVGL && (key === 'fonts' || key === 'bitmaps'))) return false;
    if (!isZIDI) return true;
    // A ZIDI project keeps its extension definitions and the command part that its protocol uses.
    // With SCPI, scpi stays while instrumentCommands can go.
    const commands = hasProtocol(project, 'SCPI') ? 'scpi' : 'instrumentCommands';
    return key !== 'extensionDefinitions' && key !== commands;
}

export function addFeature(project: Project, { key, create }: ProjectFeature): void {
    updateInProject(project, { [key]: create() });
}

/** Asks first: all that the part holds goes with it. */
export function removeFeature(project: Project, { key }: ProjectFeature): void {
    // These are offered only while extension definitions exist, so they go along with them;
    // otherwise they would stay in the project without being offered.
    const dependent = key === 'extensionDefinitions' ? ['scpi', 'instrumentCommands', 'shortcuts'] : [];
    const removed = Object.fromEntries([key, ...dependent].map(name => [name, undefined]));
    // All keys go in one update, made only from the callback of the confirmation; the function
    // itself may return before that.
    confirm('Are you sure you want to remove this feature?', '', () => updateInProject(project, removed));
}

function hasProtocol({ settings }: Project, protocol: string): boolean {
    return settings.general.commandsProtocol === protocol;
}

function hasExtensionDefinitions(project: Project): boolean {
    return has(project, 'extensionDefinitions');
}
