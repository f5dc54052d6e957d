import { autorun, computed, reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, type RefObject, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { getClassInfo, getId } from '../../../project/common/model/object-tree.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { ErrorBoundary } from '../../../ui/browser/error-boundary.tsx';
import { ActionComponent } from '../../common/components/action-component.ts';
import type { Component } from '../../common/components/component.ts';
import type { ElementStyle, FlowContext } from '../../common/components/flow-context.ts';
import { getBooleanValue } from '../../common/drawing/property-values.ts';
import { Widget } from '../../common/widgets/widget.ts';
import { ComponentContent } from '../views/component-content.tsx';
import { drawContentLater, isOutOfView, LATE_CONTENT } from './late-contents.ts';
import { isDeleted } from './draw-in-pieces.ts';
import { drawn } from './measure-geometry.ts';
import { useDynamicStyleSheets, useStyleSheets } from './style-sheets.ts';
import './component-enclosure.css';

export interface ComponentEnclosureProps {
    component: Component;
    flowContext: FlowContext;
    /** Absent: as the component says. */
    left?: number;
    top?: number;
    width?: number;
    height?: number;
    /** False for the pages of a select widget that are not chosen. */
    visible?: boolean;
}

/** The element of a component: its place and size, its names for style sheets, and its id, by which the canvas finds it. */
export const ComponentEnclosure = observer(function ComponentEnclosure(props: ComponentEnclosureProps) {
    const { component, flowContext, visible = true } = props;
    const { flowState } = flowContext;
    const element = useRef<HTMLDivElement>(null);
    const isWidget = component instanceof Widget;
    const styles = isWidget ? component.styles : NO_STYLES;
    useStyleSheets(styles);
    useDynamicStyleSheets(styles, flowContext);

    const isShown = isWidget && (flowState ? visible && getBooleanValue(flowContext, component, 'visible', true) : !component.hiddenInEditor);
    const index = Number(flowContext.dataContext.get('$index') ?? 0);
    // Lines that nobody sees need no ends: a running page changes many times a second.
    const showsLines = !flowState || !flowContext.frontFace;
    const canBeMeasured = showsLines && index === 0 && !flowContext.editorOptions.disableUpdateComponentGeometry && flowContext.enclosingPages.length === 0;
    const [late] = useState<Late>(() => ({ isMissing: canBeMeasured && isOutOfView(component, flowContext) }));
    usePlace(element, props, !isWidget || isShown);
    const size = useSize(component, flowContext);
    useLayoutEffect(() => {
        if (!element.current) return undefined;
        return canBeMeasured ? drawn(component, element.current) : undefined;
    });
    if (isWidget && !isShown) return null;

    const { autoSize } = component;
    const { left, top } = props;
    const width = props.width ?? (autoSize === 'width' || autoSize === 'both' ? undefined : size.width);
    const height = props.height ?? (autoSize === 'height' || autoSize === 'both' ? undefined : size.height);
    // Text in widgets grows with their height.
    const style: ElementStyle = { left, top, width, height, ...(isWidget && { '--h': `${height ?? component.height}px` }), ...(late.isMissing && LATE_CONTENT) };
    component.styleHook(style, flowContext);

    const id = getId(component);
    return (
        <div
            ref={element}
            data-qel-flow-object-id={index > 0 ? `${id}-${index}` : id}
            className={classNames(
                'Brivon_ComponentEnclosure',
                breakpointClass(component, flowContext),
                component.getClassName(flowContext),
                isWidget && flowContext.isRuntimeActive && !flowContext.isDebuggerPaused && 'qel-flow-editor-capture-pointers',
                !visible && 'not-visible-in-select-widget'
            )}
            style={style as CSSProperties}
            onClick={isWidget ? component.onClick(flowContext) : undefined}
        >
            <Content element={element} late={late} isStillOut={() => isOutOfView(component, flowContext)}>
                <ErrorBoundary fallback={(error, retry) => <Failure error={error} retry={retry} flowContext={flowContext} />}>
                    <ComponentContent component={component} flowContext={flowContext} width={width ?? component.width} height={height ?? component.height} />
                </ErrorBoundary>
                {component instanceof ActionComponent && component.description && <Description component={component} flowContext={flowContext} />}
            </Content>
        </div>
    );
});

/** Contents come late only once: what is hidden and shown again is there at once. */
interface Late {
    isMissing: boolean;
}

interface ContentProps {
    element: RefObject<HTMLDivElement | null>;
    late: Late;
    isStillOut(): boolean;
    children: ReactNode;
}

/** A view of its own, so that late contents come without the element being drawn again. */
function Content({ element, late, isStillOut, children }: ContentProps) {
    const [isMissing, setMissing] = useState(late.isMissing);
    useLayoutEffect(() => {
        if (!isMissing) return undefined;
        const forget = drawContentLater({ isStillOut, show: () => setMissing(false) });
        return () => {
            forget();
            late.isMissing = false;
            // Here, since the contents may measure themselves as soon as they are there.
            if (element.current) element.current.style.display = '';
        };
    }, [isMissing]);
    return isMissing ? null : children;
}

/** Where a component says that it stands is written into its element alone: whoever read it here would draw all anew that is moved. */
function usePlace(element: RefObject<HTMLDivElement | null>, { component, flowContext, left, top }: ComponentEnclosureProps, isShown: boolean): void {
    const [isLeftOwn, isTopOwn] = [left === undefined, top === undefined];
    useLayoutEffect(() => {
        if (!element.current || !(isLeftOwn || isTopOwn)) return undefined;
        const { style } = element.current;
        // One that is only measured stands nowhere.
        const isNew = isDeleted(component);
        return autorun(() => {
            if (!isNew && isDeleted(component)) return;
            const rect = rectToDraw(component, flowContext);
            if (isLeftOwn) style.left = `${rect.left}px`;
            if (isTopOwn) style.top = `${rect.top}px`;
        });
    }, [element, component, flowContext, isLeftOwn, isTopOwn, isShown]);
}

/** The same after a move, for those who read it. */
function useSize(component: Component, flowContext: FlowContext): { width: number; height: number } {
    const size = useMemo(
        () => computed(() => rectToDraw(component, flowContext), { equals: (a, b) => a.width === b.width && a.height === b.height }),
        [component, flowContext]
    );
    return size.get();
}

/** The size of one that sizes itself is measured when it has been drawn: who reads it here draws it twice. */
function rectToDraw(component: Component, { flowState }: FlowContext): ObjectRect {
    if (flowState && component instanceof Widget && component.timeline.length) return component.getTimelineRect(flowState.timelinePosition);
    if (component.autoSize === 'none') return component.rect;
    const { width, height } = component;
    return { ...component.relativePosition, width, height };
}

/** Why something can't be drawn. After the next change of the project it is tried again. */
export function Failure({ error, retry, flowContext: { projectStore } }: { error: Error; retry: () => void; flowContext: FlowContext }) {
    const again = useRef(retry);
    useEffect(() => reaction(() => projectStore.lastRevision, () => again.current()), [projectStore]);
    return <div className="component-error">{error.message}</div>;
}

const NO_STYLES: never[] = [];

function breakpointClass(component: Component, { projectStore: { uiStateStore } }: FlowContext): string | undefined {
    if (!uiStateStore?.isBreakpointAddedForComponent(component)) return undefined;
    return uiStateStore.isBreakpointEnabledForComponent(component) ? 'enabled-breakpoint' : 'disabled-breakpoint';
}

const Description = observer(function Description({ component, flowContext }: { component: ActionComponent; flowContext: FlowContext }) {
    const isShown = flowContext.projectStore.uiStateStore?.showComponentDescriptions && !flowContext.frontFace;
    // Comments have it as their title.
    if (!isShown || getClassInfo(component).isFlowExecutableComponent === false) return null;
    return <div className="Brivon_ActionComponentDescription">{component.description}</div>;
});
