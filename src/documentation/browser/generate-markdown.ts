/*
 * Rewrites the help files of the components and then those of their base classes, one at a time.
 * The watcher is stopped meanwhile, so these writes don't make the model reload its texts. A file
 * that is skipped or can't be written doesn't keep the others from being written.
 */
import { error, info } from '../../ui/browser/toast/toast.tsx';
import { helpFileOf } from '../common/documented-components.ts';
import { findUnseen } from '../common/find-faults.ts';
import { writeBaseHelpFile, writeHelpFile } from '../common/markdown-builder.ts';
import { documentation, type Model } from './model.ts';

/** Writes every help file anew, with its texts and a heading for all that the components have by now. */
export async function generateMarkdownFilesForAllComponents(model: Model): Promise<void> {
    await model.stopMarkdownWatcher();
    for (const component of model.allComponentsNoSearchFilter) await write(helpFileOf(component), findUnseen(component.markdown, component), () => writeHelpFile(component));
    for (const [key, parent] of model.parentInfoMap) await write(key, findUnseen(parent.markdown, { properties: parent.properties, inputs: [], outputs: [] }), () => writeBaseHelpFile(parent));
    info('Done.');
    model.setupMarkdownWatcher();
}

/**
 * Only the first unseen text is looked at; with an empty list `unseen` is undefined and the file
 * is written.
 */
async function write(name: string, [unseen]: string[], getText: () => string): Promise<void> {
    if (unseen) {
        error(`${name}.md stays as it is, or a text would be lost: ${unseen}`);
        return;
    }
    try {
        // The text is built inside the `try` too, so an error in building it is caught as well.
        await documentation.writeHelpFile(name, getText());
    } catch (reason) {
        console.error(name, reason);
        error('Error writing common markdown file');
    }
}
