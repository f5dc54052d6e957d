/*
 * Draws device widgets on a canvas of their own, with their children after it.
 */
import { observer } from 'mobx-react-lite';
import { ComponentCanvas } from '../../../pages/browser/canvas/component-canvas.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { isDrawnWithPage } from '../../../pages/common/drawing/drawn-with-page.ts';
import { DeviceWidget } from '../../common/device/device-widget.ts';

/**
 * A widget that is drawn with the page gets no canvas here, or it would be painted twice; its
 * children are rendered in both cases.
 */
const DeviceWidgetView = observer(({ component: widget, flowContext, width, height, children }: ComponentViewProps<DeviceWidget>) => (
    <>
        {!isDrawnWithPage(widget) && <ComponentCanvas object={widget} width={width} height={height} draw={surface => widget.draw(surface, flowContext)} />}
        {children}
    </>
));

registerView(DeviceWidget, DeviceWidgetView);
