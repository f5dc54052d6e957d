// First of all, because the palette offers widgets in the order in which they load.
import '../common/register-lvgl-widgets.ts';
import { observer } from 'mobx-react-lite';
import { ComponentsContainerEnclosure } from '../../pages/browser/canvas/components-container.tsx';
import { type ComponentViewProps, registerView } from '../../pages/browser/views/component-views.ts';
import { LVGLWidget } from '../common/widgets/lvgl-widget.ts';

/** LVGL draws the widgets all at once; the elements over its picture are there to be chosen, moved and connected. */
const LVGLWidgetView = observer(({ component, flowContext, children }: ComponentViewProps<LVGLWidget>) => (
    <>
        <ComponentsContainerEnclosure components={flowContext.flowState ? component.children : component.children.filter(child => !child.isHiddenInEditorDeep)} flowContext={flowContext} parent={component} />
        {children}
    </>
));

registerView(LVGLWidget, LVGLWidgetView);
