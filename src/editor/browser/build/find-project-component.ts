/*
 * Asks for two numbers joined by a dot and shows the component they stand for. The numbers are
 * positions in the asset map, which is built anew from the open project for each search. The path
 * stored there leads back to the object in the store, and a toast that stays open meanwhile tells
 * how it ended.
 */
import { validators } from '../../../base/common/validators.ts';
import { buildAssets } from '../../../build/common/build-assets.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { EditorSession } from '../session/editor-session.ts';

/** Shows the component that an engine names by the numbers of its flow and of itself, such as "2.5". */
export async function findProjectComponent(session: EditorSession): Promise<void> {
    if (session.runModes.mode === 'runtime') return;
    const answer = await showGenericDialog({
        dialogDefinition: { title: 'Find Project Component', fields: [{ name: 'componentPath', type: 'string', formText: 'The numbers of the flow and of the component in it, such as 0.3', validators: [validators.required] }] },
        values: {}
    }).catch(() => undefined);
    // A dialog that rejects has become undefined above, so closing it ends the search without a
    // message.
    if (!answer) return;
    const id = toast.info('Searching...', { autoClose: false });
    const component = findByNumbers(session, String(answer.values.componentPath));
    if (component) session.navigationStore.showObjects([component]);
    toast.update(id, component ? { render: 'Found.', type: 'success', autoClose: 1000 } : { render: 'Not found.', type: 'error' });
}

function findByNumbers({ store }: EditorSession, path: string): QelNode | undefined {
    // "2.5" gives flow 2 and component 5. With "2" alone the second number is NaN, an index under
    // which no array holds anything, so the answer is undefined and the toast says so.
    const [flowIndex = NaN, componentIndex = NaN] = path.split('.').map(Number);
    const { flows } = buildAssets(store.project!).GUI_ASSETS_DATA_MAP_JS;
    const component = flows[flowIndex]?.components[componentIndex];
    return component && store.getObjectFromStringPath(component.path);
}
