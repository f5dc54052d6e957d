import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { PageContent } from '../../../pages/browser/canvas/flow-layers.tsx';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';

interface Props {
    component: Widget & { readonly isCycleDetected: boolean };
    page: Page | undefined;
    flowContext: FlowContext;
    width: number;
    height: number;
}

/** A page inside a widget of another. One that would be inside itself isn't shown. */
export const ShownPage = observer(function ShownPage({ component: widget, page, ...props }: Props) {
    const { flow, enclosingPages } = props.flowContext;
    const isInsideItself = page && (page === flow || enclosingPages.includes(page) || widget.isCycleDetected);
    return page && !isInsideItself && <Instance widget={widget} page={page} {...props} />;
});

interface InstanceProps {
    widget: Widget;
    page: Page;
    flowContext: FlowContext;
    width: number;
    height: number;
}

/** While the project runs, the page belongs to the flow that runs for this instance; without one nothing is shown. */
const Instance = observer(function Instance({ widget, page, flowContext, width, height }: InstanceProps) {
    const inside = flowContext.overrideFlowState(widget);
    const flowState = inside.flowState;
    const context = useMemo(() => inside.enterPage(page), [flowContext, flowState, page]);
    if (flowContext.isRuntimeActive && flowState === flowContext.flowState) return null;
    return (
        <div style={{ position: 'absolute', left: -page.left, top: -page.top }}>
            <PageContent page={page} flowContext={context} width={width} height={height} isRTL={flowContext.isRTL ?? false} />
        </div>
    );
});
