import { error, info } from '../../ui/browser/toast/toast.tsx';
import { helpFileOf } from '../common/documented-components.ts';
import type { HelpFile } from '../common/help-file.ts';
import { writeBaseHelpFile, writeHelpFile } from '../common/markdown-builder.ts';
import { documentation, type Model } from './model.ts';

/** Writes every help file anew, with its texts and a heading for all that the components have by now. */
export async function generateMarkdownFilesForAllComponents(model: Model): Promise<void> {
    await model.stopMarkdownWatcher();
    for (const component of model.allComponentsNoSearchFilter) await write(helpFileOf(component), component.markdown, () => writeHelpFile(component));
    for (const [key, parent] of model.parentInfoMap) await write(key, parent.markdown, () => writeBaseHelpFile(parent));
    info('Done.');
    model.setupMarkdownWatcher();
}

async function write(name: string, { unread }: HelpFile, getText: () => string): Promise<void> {
    // Its texts would be lost.
    if (unread.length > 0) {
        error(`${name}.md stays as it is: what stands under "${unread[0]}" isn't read`);
        return;
    }
    try {
        await documentation.writeHelpFile(name, getText());
    } catch (reason) {
        console.error(name, reason);
        error('Error writing common markdown file');
    }
}
