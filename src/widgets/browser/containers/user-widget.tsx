import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { PageContent } from '../../../pages/browser/canvas/flow-layers.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { UserWidgetWidget } from '../../common/containers/user-widget.ts';

const UserWidget = observer(function UserWidget({ component: widget, flowContext, width, height, children }: ComponentViewProps<UserWidgetWidget>) {
    const page = widget.getUserWidgetPage(flowContext);
    const isInsideItself = page && (page === flowContext.flow || flowContext.enclosingPages.includes(page) || widget.isCycleDetected);
    return (
        <>
            {page && !isInsideItself && <Instance widget={widget} page={page} flowContext={flowContext} width={width} height={height} />}
            {children}
        </>
    );
});
registerView(UserWidgetWidget, UserWidget);

interface InstanceProps {
    widget: UserWidgetWidget;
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
