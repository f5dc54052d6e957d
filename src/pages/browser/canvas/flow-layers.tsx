/*
 * Draws a flow in layers: for a page its element with the widgets, then connection lines, group
 * frames and the remaining components. With a front face only the page part is left. Widgets take
 * the path through PageContent and Widgets, components of other kinds the one through Actions, and
 * both end in the same container. PageContent can also be used alone, with a size and a direction
 * that are handed down for placing the widgets.
 */
import { untracked } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useState } from 'react';
import { getId } from '../../../project/common/model/object-tree.ts';
import { ErrorBoundary } from '../../../ui/browser/error-boundary.tsx';
import type { ElementStyle, FlowContext } from '../../common/components/flow-context.ts';
import type { Flow } from '../../common/flows/flow.ts';
import { checkDrawable } from '../../common/pages/check-drawable.ts';
import { Page } from '../../common/pages/page.ts';
import { Widget } from '../../common/widgets/widget.ts';
import { getPageGround } from '../views/page-ground.ts';
import { Failure } from './component-enclosure.tsx';
import { ComponentGroupFrame } from './component-groups.tsx';
import { ComponentsContainerEnclosure } from './components-container.tsx';
import { ConnectionLines } from './connection-lines.tsx';
import { StyleGround } from './style-ground.tsx';
import { useStyleSheets } from './style-sheets.ts';

interface Props {
    flow: Flow;
    flowContext: FlowContext;
}

/** A flow from its ground up: the page with its widgets, the lines, and the steps of the program. */
export const FlowLayers = observer(function FlowLayers({ flow, flowContext }: Props) {
    return (
        <>
            {flow instanceof Page && <PageContent page={flow} flowContext={flowContext} />}
            {!flowContext.frontFace && (
                <>
                    <ConnectionLines lines={flow.connectionLines} flowContext={flowContext} />
                    {flow.componentGroups.map(group => (
                        <ComponentGroupFrame key={getId(group)} group={group} flowContext={flowContext} />
                    ))}
                    <Actions flow={flow} flowContext={flowContext} />
                </>
            )}
        </>
    );
});

const Actions = observer(function Actions({ flow, flowContext }: Props) {
    const actions = flow.components.filter(component => !(component instanceof Widget));
    // Only a page that isn't running gets its data overrides here. With a flow state the context
    // stays as it came.
    const context = flow instanceof Page && !flowContext.flowState ? flowContext.overrideDataContext(flow.dataContextOverridesObject) : flowContext;
    // No size is passed, so the container doesn't read the parent, which may be something else
    // than a page despite the cast.
    return <ComponentsContainerEnclosure components={actions} flowContext={context} parent={flow as Page} />;
});

interface PageContentProps {
    page: Page;
    flowContext: FlowContext;
    /**
     * Absent, the page has its own size. The direction counts only together with a width: at 300,
     * a widget with left 20 and width 100 moves to left 180.
     */
    width?: number;
    height?: number;
    /** The page is written from right to left, so its widgets change sides. */
    isRTL?: boolean;
}

/** The front face of a page, also where a user widget shows it. */
export const PageContent = observer(function PageContent({ page, flowContext, width, height, isRTL = false }: PageContentProps) {
    const { styleObject } = page;
    // Hooks have to run in the same order each time, so a page without a style passes an empty
    // list instead of skipping the call.
    useStyleSheets(styleObject ? [styleObject] : []);
    const style: ElementStyle = { left: page.left, top: page.top, width: width ?? page.width, height: height ?? page.height };
    // The result isn't used: what the hook changes has to be written into the style object, and
    // before that is rendered.
    page.styleHook(style, flowContext);
    return (
        <div data-qel-flow-object-id={getId(page)} className={`Brivon_ComponentEnclosure ${page.getClassName(flowContext)}`} style={style as CSSProperties}>
            {flowContext.flow === page && <StyleGround object={page} style={styleObject} width={width ?? page.width} height={height ?? page.height} />}
            <ErrorBoundary fallback={(error, retry) => <Failure error={error} retry={retry} flowContext={flowContext} />}>
                <Widgets page={page} flowContext={flowContext} isRTL={isRTL} {...(width !== undefined && { width })} {...(height !== undefined && { height })} />
            </ErrorBoundary>
        </div>
    );
});

const Widgets = observer(function Widgets({ page, flowContext, ...rest }: PageContentProps) {
    // A page inside others skips the check. For the outermost it runs as initial state, so not
    // again with each drawing, and untracked, or changes to whatever it reads would draw this view
    // anew.
    const isInside = flowContext.enclosingPages.length > 0;
    // Once for all that is drawn.
    useState(() => isInside || untracked(() => checkDrawable(page)));
    const context = flowContext.flowState ? flowContext : flowContext.overrideDataContext(page.dataContextOverridesObject);
    const Ground = getPageGround();
    return (
        <>
            {Ground && <Ground page={page} flowContext={flowContext} />}
            <ComponentsContainerEnclosure components={page.widgets} flowContext={context} parent={page} {...rest} />
        </>
    );
});
