/*
 * Draws a progress bar from up to two layers, a track and a filled part over it, and shows the
 * spinner widget as a loader. The filled part is sized in percent of the widget, and either layer
 * is left out when its colour or number gives nothing to draw.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getShownNumber } from '../../../pages/common/drawing/property-values.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { ProgressDashboardWidget, SpinnerWidget } from '../../common/dashboard/progress.ts';
import { getData } from './widget-values.ts';

/** The share that is filled while the project is edited. */
const SAMPLE = 25;

function getPercent(widget: ProgressDashboardWidget, flowContext: FlowContext): number {
    // Without flows the data is taken as the percentage itself; min and max play no part.
    if (!hasFlowSupport(widget)) return Number(getData(flowContext, widget, SAMPLE));
    // A missing number becomes NaN, which carries through the calculation and leaves the filled
    // part undrawn.
    const shown = (name: 'data' | 'min' | 'max', sample: number) => getShownNumber(flowContext, widget, name, sample) ?? NaN;
    const min = shown('min', 0);
    // With min 20, max 60 and data 30 this gives 100 * 10 / 40 = 25. Equal limits divide by zero,
    // and the result, not being finite, draws no filled part.
    return (100 * (shown('data', SAMPLE) - min)) / (shown('max', 100) - min);
}

/** Only a style that was made for the widget colours it: the default style speaks of texts. */
function getBarColor({ style }: ProgressDashboardWidget, name: 'color' | 'activeColor'): string | undefined {
    // Undefined means no track at all, and a filled part without an inline background.
    const source = style.getInheritedValue(name)?.source;
    return source && source.name !== 'default' ? style.getColor(name) : undefined;
}

const Progress = observer(({ component: widget, flowContext, children }: ComponentViewProps<ProgressDashboardWidget>) => {
    const percent = getPercent(widget, flowContext);
    const length = `${percent}%`;
    const track = getBarColor(widget, 'color');
    // The side set to auto is the one the bar grows towards: the top, the left in right-to-left
    // pages, otherwise the right.
    const bar = widget.orientation === 'vertical' ? { inset: 'auto 0 0', height: length } : { inset: flowContext.isRTL ? '0 0 0 auto' : '0 auto 0 0', width: length };
    return (
        <>
            {track && <div className="progress-bar" style={{ inset: 0, background: track }} />}
            {Number.isFinite(percent) && <div className="progress-bar" style={{ ...bar, background: getBarColor(widget, 'activeColor') }} />}
            {children}
        </>
    );
});
registerView(ProgressDashboardWidget, Progress);

// The shorter side decides, so in 120 by 40 the loader gets size 40.
registerView(SpinnerWidget, ({ width, height }) => <Loader size={Math.min(width, height)} />);
