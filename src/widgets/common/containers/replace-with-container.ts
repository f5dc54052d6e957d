import { getClassFromType } from '../../../pages/common/components/component-class.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { replaceObjects } from '../../../project/common/undo/commands.ts';

/** Puts copies of the widgets that a user widget shows in its place, in one undo step. The flow of the page stays there. */
export function replaceWithContainer(widget: Widget & { readonly userWidgetPage: Page | undefined }): Widget | undefined {
    const { userWidgetPage: page, left, top, width, height } = widget;
    if (!page) return undefined;
    const store = getProjectStore(widget);
    const values = { type: 'Container', left, top, width, height, widgets: page.widgets.map(child => objectToJS(child)) };
    const container = newObject(store, getClassFromType(store, 'Container') as QelObjectClass<Widget>, values);
    return store.undoManager.inGroup(() => {
        // The lines of the instance go with it.
        getClassInfo(widget).deleteObjectRefHook?.(widget);
        return replaceObjects([widget], container);
    });
}
