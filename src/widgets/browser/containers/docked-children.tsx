/*
 * Draws the children of a container as tabs of a flexlayout model. DockedChildren makes the model
 * from the container's layout and, in a run, from what was stored, and writes changes back;
 * DockedChildrenLayout turns its nodes into widgets and titles. Nodes lead to a child by its
 * index, so the model has to be made again when the list of children changes.
 */
import { Actions, type IJsonModel, type Model, TabNode } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { ComponentEnclosure } from '../../../pages/browser/canvas/component-enclosure.tsx';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getPlaceInRun } from '../../../pages/common/drawing/place-in-run.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { layoutFromJson, layoutToJson } from '../../../ui/browser/docking/layout-json.ts';
import { findSelectedChild } from '../../common/containers/child-widgets.ts';
import type { ContainerWidget } from '../../common/containers/container.ts';
import { getChildIndex, getTabId } from '../../common/containers/docking-layout.ts';
import './docked-children.css';

interface Props {
    container: ContainerWidget;
    flowContext: FlowContext;
}

/** The children as tabs. How the user of a running project arranges them is kept for the next time. */
export const DockedChildren = observer(function DockedChildren({ container, flowContext }: Props) {
    const { widgets, dockingLayout } = container;
    const { flowState, projectStore } = flowContext;
    const isRunning = flowState !== undefined;
    // Text compares by value, so the model is made again when children are added, removed or
    // moved, but not when a render gives an equal list.
    const ids = widgets.map(({ objID }) => objID).join();
    const model = useMemo(() => {
        // Read here and written in keep under the same place in the run, so a stored layout finds
        // its container again.
        const stored = isRunning ? projectStore.runtimeSettings?.readDockingManagerContainerLayout(getPlaceInRun(container, flowContext)) : undefined;
        return layoutFromJson(container.getDockingLayout(flowContext, stored) as unknown as IJsonModel);
        // Titles that change are drawn by the tabs themselves.
    }, [container, ids, dockingLayout, isRunning, projectStore]);
    // In the editor the canvas has the pointer: the tab follows what is selected.
    const selected = isRunning ? -1 : findSelectedChild(widgets, flowContext);
    useEffect(() => {
        const tab = model.getNodeById(getTabId(selected));
        // instanceof also covers the case that no tab is found. A tab that is selected already
        // needs no action, and so causes no change of the model.
        if (tab instanceof TabNode && !tab.isSelected()) model.doAction(Actions.selectTab(tab.getId()));
    }, [model, selected]);
    const keep = (changed: Model) => {
        // keep is passed on in the editor too, where it stores nothing.
        if (isRunning) projectStore.runtimeSettings?.writeDockingManagerContainerLayout(getPlaceInRun(container, flowContext), layoutToJson(changed));
    };
    return <DockedChildrenLayout container={container} flowContext={flowContext} model={model} onChange={keep} />;
});

interface LayoutProps extends Props {
    model: Model;
    onChange?: (model: Model) => void;
}

export const DockedChildrenLayout = observer(function DockedChildrenLayout({ container, flowContext, model, onChange }: LayoutProps) {
    // The layout draws its titles later, and follows nothing.
    const children = [...container.widgets];
    // Gives undefined when the layout names a child that isn't there; its tab then has no content,
    // and its title is left as the layout made it.
    const childOf = (node: TabNode) => children[getChildIndex(node.getComponent())];
    return (
        <div className="docked-children">
            <DockingLayoutContainer
                model={model}
                factory={node => {
                    const child = childOf(node);
                    return child && <DockedChild widget={child} flowContext={flowContext} />;
                }}
                onRenderTab={(node, values) => {
                    const child = childOf(node);
                    // Title is an observer of its own, so a text that changes is drawn again
                    // though the layout isn't.
                    if (child) values.content = <Title container={container} widget={child} flowContext={flowContext} />;
                }}
                onModelChange={onChange}
            />
        </div>
    );
});

interface ChildProps {
    widget: Widget;
    flowContext: FlowContext;
}

const Title = observer(function Title({ container, widget, flowContext }: ChildProps & { container: ContainerWidget }) {
    return container.getTabTitle(flowContext, widget, container.widgets.indexOf(widget));
});

/** Fills its tab. Behind another tab it keeps its size, and all that the user has done in it. */
function DockedChild({ widget, flowContext }: ChildProps) {
    const element = useRef<HTMLDivElement>(null);
    const [size, setSize] = useState<{ width: number; height: number }>();
    useLayoutEffect(() => {
        const observer = new ResizeObserver(([entry]) => {
            const { width, height } = entry!.contentRect;
            // A tab that is hidden measures 0 by 0. Taking that size would squeeze the widget to
            // nothing, so the last one stays.
            if (width > 0 && height > 0) setSize({ width, height });
        });
        // A ResizeObserver also reports once when it starts to observe, which gives the first
        // size.
        observer.observe(element.current!);
        return () => observer.disconnect();
    }, []);
    // Until a first size is known the widget isn't mounted; after that it stays mounted, as
    // nothing sets the size back to undefined.
    return (
        <div ref={element} className="docked-child">
            {size && <ComponentEnclosure component={widget} flowContext={flowContext} left={0} top={0} {...size} />}
        </div>
    );
}
