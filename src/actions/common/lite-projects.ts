import type { ProjectStore } from '../../project/common/store/project-store.ts';

/** For actions that the small runtime of lite projects doesn't know. */
export const isNotForLiteProjects = (projectType: string, store?: ProjectStore): boolean =>
    projectType !== 'qel-gui-lite' && !store?.project?.projectTypeTraits.isQelFlowLite;
