/*
 * Gives widgets with a range their min and max properties, and the defaults for these when a
 * widget is loaded.
 */
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** The least and the greatest value, in projects with flows. */
export const rangeProperties = [
    makeDataPropertyInfo('min', { disabled: hasNotFlowSupport }),
    makeDataPropertyInfo('max', { disabled: hasNotFlowSupport })
] as const;

export function setDefaultRange(json: JsonObject, project: Project | undefined): void {
    // Other projects have both properties disabled, so their widgets get no defaults. The defaults
    // are strings because the properties hold expressions.
    if (!project?.projectTypeTraits.hasFlowSupport) return;
    json.min ??= '0';
    json.max ??= '100';
}
