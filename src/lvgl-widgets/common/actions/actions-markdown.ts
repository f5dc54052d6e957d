import { humanize } from '../../../base/common/text.ts';
import './catalog.ts';
import { actionDefinitions, getActionDisplayName } from './lvgl-action-type.ts';

/** What the help says about the actions that flows can do with LVGL's objects. */
export function generateLVGLActionsMarkdown(): string {
    const lines = ['List of actions to be executed. The following actions are available:', ''];
    for (const definition of actionDefinitions) {
        lines.push(`- **${getActionDisplayName(definition)}**: ${definition.helpText}`);
        for (const { name, isAssignable, helpText } of definition.properties) lines.push(`  - *${isAssignable ? `Store ${name} into` : humanize(name)}*: ${helpText}`);
        lines.push('');
    }
    return `${lines.join('\n')}\n`;
}
