/*
 * Offers at most one menu entry, which lets the user pick a widget or an action in a dialog and
 * then adds it at the given point. Where the point lies and what object is there decide between
 * the two kinds.
 */
import { pointInRect } from '../../../../base/common/geometry.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { hasFlowSupport } from '../../../../project/common/project/project-types.ts';
import type { MenuEntry } from '../../../../ui/common/menu-entry.ts';
import { addComponent } from '../add-component.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { selectComponentDialog } from './select-component-dialog.tsx';

/** "Add Widget..." on a page and on widgets, "Add Action..." around it. */
export function newComponentMenuItem(context: EditorFlowContext, object: QelObject, point: Point): MenuEntry[] {
    const { flow } = context;
    // The point is compared with the page's own rectangle, so it has to be in the same
    // coordinates. A flow that isn't a Page has no such inside.
    const isOnPage = flow instanceof Page && pointInRect(point, flow.rect);
    // A widget that reaches beyond the page still gets widgets, even at a point outside.
    const type = isOnPage || object instanceof Widget ? 'widgets' : 'actions';
    if (type === 'actions' && !hasFlowSupport(flow)) return [];
    const add = async () => {
        const component = await selectComponentDialog(context.projectStore, type);
        // Closing the dialog without a component changes nothing.
        if (component) addComponent(context, component, point, object);
    };
    return [{ text: type === 'widgets' ? 'Add Widget...' : 'Add Action...', onClick: () => void add() }];
}
