import type { Project } from '../../../project/common/project/project.ts';

/** Whether a build brings the flow engine along. Otherwise the program has one. */
export const needsFlowEngine = ({ projectTypeTraits: { isLVGL, hasFlowSupport }, settings }: Project): boolean =>
    isLVGL && hasFlowSupport && settings.build.generateSourceCodeForQelFramework;
