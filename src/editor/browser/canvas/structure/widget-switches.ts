import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { visitObjects } from '../../../../project/common/model/visit-objects.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

/* Locked widgets can't be selected on the canvas, hidden ones aren't drawn there. Each change is one undo step. */

export type WidgetSwitch = 'locked' | 'hiddenInEditor';

export function setSwitch(widgets: readonly Widget[], name: WidgetSwitch, on: boolean): void {
    const changed = widgets.filter(widget => Boolean(widget[name]) !== on);
    if (!changed.length) return;
    const store = getProjectStore(changed[0]!);
    store.undoManager.inGroup(() => {
        for (const widget of changed) store.updateObject<Widget>(widget, { [name]: on });
    });
}

/** What is inside is hidden and shown with the widget. */
export function setHidden(widget: Widget, on: boolean): void {
    setSwitch([...visitObjects(widget)].filter(object => object instanceof Widget), 'hiddenInEditor', on);
}
