import { validators, type Values } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getKey, getProjectStore } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

/** Asks for the name of a page or user widget, and answers the values that it begins with. */
export async function askForPage(list: QelObject[]) {
    const project = getProject(list);
    const isPage = getKey(list) === 'userPages';
    const isFree = ({ name }: Values) =>
        project.pages.some(page => page.name === name) ? 'Page or User Widget with this name already exists' : null;
    const { values } = await showGenericDialog(getProjectStore(list), {
        dialogDefinition: {
            title: isPage ? 'New Page' : 'New User Widget',
            fields: [{ name: 'name', type: 'string', validators: [validators.required, validators.invalidCharacters('.'), isFree] }]
        },
        values: { name: isPage && list.length === 0 ? 'Main' : '' },
        modal: true,
        backdrop: 'static'
    });
    const { displayWidth, displayHeight } = project.settings.general;
    const { isDashboard } = project.projectTypeTraits;
    const width = isDashboard ? 800 : (displayWidth ?? 480);
    const height = isDashboard ? 450 : (displayHeight ?? 272);
    return { name: values.name as string, left: 0, top: 0, width, height, isUsedAsUserWidget: !isPage };
}
