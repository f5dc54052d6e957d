// First of all, because the palette offers widgets in the order in which they load.
import '../common/register-lvgl-widgets.ts';
import { observer } from 'mobx-react-lite';
import { ComponentsContainerEnclosure } from '../../pages/browser/canvas/components-container.tsx';
import { type ComponentViewProps, registerView } from '../../pages/browser/views/component-views.ts';
import { getObjectIcon } from '../../project/common/model/labels.ts';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { LVGLWidget } from '../common/widgets/lvgl-widget.ts';
import './widget-view.css';

/** LVGL draws the widgets all at once; the elements over its picture are there to be chosen, moved and connected. */
const LVGLWidgetView = observer(({ component, flowContext, width, height, children }: ComponentViewProps<LVGLWidget>) => (
    <>
        {!flowContext.flowState && !(width && height) && <EmptyWidget widget={component} />}
        <ComponentsContainerEnclosure components={flowContext.flowState ? component.children : component.children.filter(child => !child.isHiddenInEditorDeep)} flowContext={flowContext} parent={component} />
        {children}
    </>
));

/** An image without a picture takes no room: nobody would find it again. */
const EmptyWidget = ({ widget }: { widget: LVGLWidget }) => {
    const icon = getObjectIcon(widget);
    return <span className="empty-lvgl-widget">{icon && <Icon icon={icon} size={16} />}</span>;
};

registerView(LVGLWidget, LVGLWidgetView);
