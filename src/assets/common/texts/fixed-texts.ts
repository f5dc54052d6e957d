import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import type { Project } from '../../../project/common/project/project.ts';

/** What an expression without variables shows, if that is a text: of a text resource all translations. Without flows nobody evaluates it. */
export function findFixedTexts(project: Project, expression: string): readonly string[] {
    if (!project.projectTypeTraits.hasFlowSupport) return [];
    const [, id] = /^\s*T"([^"\\]*)"\s*$/.exec(expression) ?? [];
    const resource = id && project.texts?.resources.length ? getProjectScope(project).findTextResource(id) : undefined;
    if (resource) return (resource.translations ?? []).map(({ text }) => text ?? '');
    try {
        const { value } = evalConstantExpression(project, expression);
        return [value].flat().filter(text => typeof text === 'string');
    } catch {
        return [];
    }
}
