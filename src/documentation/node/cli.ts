/*
 * Offers a command that reports what is missing or wrong in the help texts of components. It loads
 * the component model, fills in the help file of a component if one is named, reads the help files
 * again and prints the faults by file. The order matters, as the check is to judge what has just
 * been written.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { ProjectCommand } from '../../project/node/cli.ts';
import type { ComponentInfo } from '../common/component-info.ts';
import type { Documented } from '../common/documented-class.ts';
import { DocumentedComponents, helpFileOf } from '../common/documented-components.ts';
import { findHelpFaults, findUnseen } from '../common/find-faults.ts';
import type { HelpEntry } from '../common/help-file.ts';
import { writeHelpFile } from '../common/markdown-builder.ts';
import { HELP_FOLDER, shippedSources } from './help-folder.ts';

export const helpTextCommands: ProjectCommand[] = [
    {
        name: 'help-texts',
        parameters: '[COMPONENT]',
        description: 'Lists what the help texts lack. Given the name of a component, puts all headings into its file first',
        run: checkHelpTexts
    }
];

async function checkHelpTexts(name?: string): Promise<number> {
    const components = new DocumentedComponents(shippedSources);
    await components.loadModel();
    // A component can be given by its shown name or by the name of its help file.
    const chosen = components.allComponentsNoSearchFilter.filter(component => [component.name, helpFileOf(component)].includes(name ?? ''));
    // Thrown before anything is written.
    if (name !== undefined && chosen.length === 0) throw new Error(`No palette offers "${name}"`);
    for (const component of chosen) await prepareHelpFile(component);
    await components.reloadMarkdown();
    const files = chosen.map(helpFileOf);
    // With a name, faults in the files of other components are neither printed nor counted in the
    // result.
    const faults = [...findHelpFaults(components)].filter(([file]) => name === undefined || files.includes(file));
    for (const [file, found] of faults) console.log([`${file}.md`, ...found].join('\n    '));
    // 1 tells the caller that faults were printed, 0 that there were none.
    return faults.length > 0 ? 1 : 0;
}

/** Marks at once what needs no text: what the editor never shows, and lists without entries. */
async function prepareHelpFile(component: ComponentInfo): Promise<void> {
    const { markdown, properties, inputs, outputs } = component;
    // Whoever has misspelt a heading keeps its text.
    if (findUnseen(markdown, component).length > 0) return;
    // These come first in the new map below, so an entry that the file already has under the same
    // name replaces the empty one.
    const hidden = properties.filter(({ metaInfo }) => metaInfo.hideInPropertyGrid === true).map(({ name }) => [name, EMPTY] as const);
    const isEmpty = (items: readonly Documented<unknown>[]) => items.length === 0;
    component.markdown = {
        ...markdown,
        properties: new Map([...hidden, ...markdown.properties]),
        // A file that was copied from another component may say otherwise.
        inputsEmpty: isEmpty(inputs),
        outputsEmpty: isEmpty(outputs)
    };
    // Must follow the assignment above, because the text is made from the component itself.
    await writeFile(join(HELP_FOLDER, `${helpFileOf(component)}.md`), writeHelpFile(component));
}

const EMPTY: HelpEntry = { draft: false, empty: true, raw: '' };
