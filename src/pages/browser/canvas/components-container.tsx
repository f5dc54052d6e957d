import { observer } from 'mobx-react-lite';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { resizeWidget } from '../../common/drawing/resize-widget.ts';
import { Action } from '../../common/pages/action.ts';
import type { Page } from '../../common/pages/page.ts';
import { Widget } from '../../common/widgets/widget.ts';
import { ComponentEnclosure } from './component-enclosure.tsx';
import { useInPieces } from './draw-in-pieces.ts';
import { isInView } from './late-contents.ts';

interface Props {
    components: readonly Component[];
    flowContext: FlowContext;
    parent: Page | Action | Widget;
    /** The size at which the parent is drawn, where that isn't its own: the components follow as each of them says. */
    width?: number;
    height?: number;
    isRTL?: boolean;
    /** The one that is chosen; null: none. Absent: all are shown. */
    visibleComponent?: Component | null | undefined;
}

/** The components that stand in a page, an action or a widget. */
export const ComponentsContainerEnclosure = observer(function ComponentsContainerEnclosure(props: Props) {
    const { components, flowContext, parent, visibleComponent } = props;
    const { flowState } = flowContext;
    const isChosen = (component: Component) => visibleComponent === undefined || component === visibleComponent;
    const chosen = flowState && visibleComponent !== undefined ? components.filter(isChosen) : components;
    const shown = useInPieces(chosen, { isFirst: component => isInView(component, flowContext) });
    const rectOf = (object: Props['parent'] | Component) =>
        flowState && object instanceof Widget && object.timeline.length ? object.getTimelineRect(flowState.timelinePosition) : object.rect;
    // Without a size each stands where it says: who read the places here would draw all of them again whenever one moves.
    const isSized = props.width !== undefined;
    return shown.map(component => (
        <ComponentEnclosure
            key={getId(component)}
            component={component}
            flowContext={flowContext}
            visible={isChosen(component)}
            {...(isSized && component instanceof Widget && !(parent instanceof Action) && place(component, rectOf(component), rectOf(parent), props))}
        />
    ));
});

function place(widget: Widget, rect: ObjectRect, parentRect: ObjectRect, { width, height, isRTL }: Props): Partial<ObjectRect> {
    const isResized = width !== undefined && height !== undefined && (width !== parentRect.width || height !== parentRect.height);
    const resized = isResized ? resizeWidget(rect, parentRect, { left: 0, top: 0, width, height }, widget.resizing) : undefined;
    if (!isRTL || width === undefined) return resized ?? {};
    const { left, width: ownWidth } = resized ?? rect;
    return { ...resized, left: width - (left + ownWidth) };
}
