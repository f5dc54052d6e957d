/*
 * Draws a container widget: its ground, then its child widgets, then what the caller passes as
 * children. Content picks one of three ways to place the child widgets: as tabs, one after the
 * other, or through ComponentsContainerEnclosure. Series works out the places at each render from
 * the size and visibility of the widgets that come before.
 */
import { observer } from 'mobx-react-lite';
import { ComponentEnclosure } from '../../../pages/browser/canvas/component-enclosure.tsx';
import { ComponentsContainerEnclosure } from '../../../pages/browser/canvas/components-container.tsx';
import { StyleGround } from '../../../pages/browser/canvas/style-ground.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getBooleanValue } from '../../../pages/common/drawing/property-values.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import { ContainerWidget } from '../../common/containers/container.ts';
import { DockedChildren } from './docked-children.tsx';

const Container = observer(function Container(props: ComponentViewProps<ContainerWidget>) {
    const { component: container, width, height, children } = props;
    return (
        <>
            <StyleGround object={container} style={container.style} width={width} height={height} />
            <Content {...props} />
            {children}
        </>
    );
});
registerView(ContainerWidget, Container);

const Content = observer(function Content({ component: container, flowContext, width, height }: ComponentViewProps<ContainerWidget>) {
    const { layout, widgets } = container;
    if (layout === 'docking-manager') return <DockedChildren container={container} flowContext={flowContext} />;
    const { isRTL = false } = flowContext;
    // In the editor a container with such a layout is drawn like a static one.
    if (flowContext.flowState && layout !== 'static') return <Series container={container} flowContext={flowContext} width={width} isRTL={isRTL} />;
    return <ComponentsContainerEnclosure components={widgets} flowContext={flowContext} parent={container} width={width} height={height} isRTL={isRTL} />;
});

interface SeriesProps {
    container: ContainerWidget;
    flowContext: FlowContext;
    width: number;
    isRTL: boolean;
}

/** One child after the other; a hidden one takes no room. */
const Series = observer(function Series({ container: { widgets, layout }, flowContext, width: ownWidth, isRTL }: SeriesProps) {
    const isHorizontal = layout === 'horizontal';
    // Where the next child starts, carried from one step of the map to the next, so the widgets
    // have to be visited in order.
    let end = 0;
    return widgets.map(widget => {
        const { width, height } = widget;
        const start = end;
        // A hidden child still gets its enclosure, but the next one starts at the same place:
        // widths of 50 and 30 start at 0 and 50, or both at 0 when the first is hidden.
        if (getBooleanValue(flowContext, widget, 'visible', true)) end += isHorizontal ? width : height;
        const left = isHorizontal ? start : 0;
        // From right to left the places are mirrored within the container's width: in 200, widths
        // of 50 and 30 stand at 150 and 120. In a vertical series this lines the children up on
        // the right.
        return (
            <ComponentEnclosure
                key={getId(widget)}
                component={widget}
                flowContext={flowContext}
                left={isRTL ? ownWidth - (left + width) : left}
                top={isHorizontal ? 0 : start}
                width={width}
                height={height}
            />
        );
    });
});
