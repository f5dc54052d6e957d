/*
 * Draws the rectangle of a page, if the flow is one, and two lines that cross at the origin of the
 * flow and reach across the given bounds. As an observer it renders again when observable values
 * it has read change, such as the size of the page.
 */
import { observer } from 'mobx-react-lite';
import { useSettledScale } from '../../../../pages/browser/canvas/use-settled-scale.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import type { FlowContext } from '../../../../pages/common/components/flow-context.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { isDashboardProject } from '../../../../project/common/project/project-types.ts';

/** Where the page is, and the lines through the origin: one pixel wide at every zoom. */
export const CanvasGround = observer(function CanvasGround({ flowContext, bounds }: { flowContext: FlowContext; bounds: ObjectRect }) {
    const { flow, viewState } = flowContext;
    // The inverse of the scale cancels the zoom: at scale 2 the lines are 0.5 wide, at scale 0.5
    // they are 2.
    const pixel = 1 / useSettledScale(viewState.transform);
    return (
        <>
            {flow instanceof Page && <div className={classNames('page-ground', isDashboardProject(flow) && 'of-dashboard')} style={{ ...flow.rect, outlineWidth: pixel, borderRadius: flow.displayRadius }} />}
            <div className="center-cross" style={{ left: bounds.left, top: 0, width: bounds.width, height: pixel }} />
            <div className="center-cross" style={{ left: 0, top: bounds.top, width: pixel, height: bounds.height }} />
        </>
    );
});
