/*
 * Gathers the starting values of a new page: the name from a dialog, position and size from the
 * project, and the kind from the list that it is meant for. The usual rectangle also fills the
 * gaps when the JSON of an old page is brought up to date.
 */
import { validators, type Values } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getKey } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** Asks for the name of a page or user widget, and answers the values that it begins with. */
export async function askForPage(list: QelObject[]) {
    const project = getProject(list);
    const isPage = getKey(list) === 'userPages';
    // Pages and user widgets share one list in the project, so a name taken by either kind is
    // refused; null means that the name will do.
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
    return { name: values.name as string, ...getUsualRect(project), isUsedAsUserWidget: !isPage };
}

/** Where a page is, and how large, unless somebody says something else. */
export function getUsualRect({ settings, projectTypeTraits }: Project): ObjectRect {
    const { displayWidth, displayHeight } = settings.general;
    // A dashboard ignores the display settings. Elsewhere each side falls back alone: a display
    // width of 800 without a height gives 800 by 272.
    const size = projectTypeTraits.isDashboard ? { width: 800, height: 450 } : { width: displayWidth ?? 480, height: displayHeight ?? 272 };
    return { left: 0, top: 0, ...size };
}
