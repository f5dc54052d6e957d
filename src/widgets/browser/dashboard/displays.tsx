/*
 * Draws buttons, progress bars, spinners, QR codes and bitmaps from what their properties give in
 * the current flow context. Progress and QR code ask hasFlowSupport whether a property is to be
 * evaluated or can be taken more directly. Registration happens as the module loads, so importing
 * it is what connects these views to their widget classes.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { TextValueView } from '../../../pages/browser/views/text-value.tsx';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import { getAnyValue, getBooleanValue, getShownNumber, getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { useObjectUrl } from '../../../ui/browser/use-object-url.ts';
import { BitmapDashboardWidget } from '../../common/dashboard/bitmap.ts';
import { ButtonDashboardWidget } from '../../common/dashboard/button.ts';
import { ProgressDashboardWidget, SpinnerWidget } from '../../common/dashboard/progress.ts';
import { QRCodeDashboardWidget } from '../../common/dashboard/qr-code.ts';
import { getQrSymbol } from '../../common/qr-symbol.ts';
import { getData } from './widget-values.ts';

/**
 * widget.onClick is called on each render, and what it returns for this context becomes the click
 * handler.
 */
const Button = observer(({ component: widget, flowContext, children }: ComponentViewProps<ButtonDashboardWidget>) => {
    const isEnabled = getBooleanValue(flowContext, widget, 'enabled', true);
    const { style, disabledStyle } = widget;
    // The conditional classes belong to the normal style but apply in both states, so they are
    // added to the disabled classes too.
    const names = isEnabled ? style.getClassNames(flowContext) : [...disabledStyle.classNames, ...style.getConditionalClassNames(flowContext)];
    return (
        <>
            <button type="button" className={classNames('button-widget', ...names)} disabled={!isEnabled} onClick={widget.onClick(flowContext)}>
                <TextValueView value={getTextValue(flowContext, widget, 'data')} />
            </button>
            {children}
        </>
    );
});
registerView(ButtonDashboardWidget, Button);

/** The share that is filled while the project is edited. */
const SAMPLE = 25;

/**
 * Without flow support the data is taken as a percentage already. Otherwise it is placed between
 * min and max: data 30 with min 20 and max 60 gives 100 * 10 / 40, so 25.
 */
function getPercent(widget: ProgressDashboardWidget, flowContext: FlowContext): number {
    if (!hasFlowSupport(widget)) return Number(getData(flowContext, widget, SAMPLE));
    // A number that can't be had becomes NaN and carries through the calculation. Progress draws
    // no bar for a percentage that isn't finite, which also covers equal min and max, where the
    // division is by 0.
    const shown = (name: 'data' | 'min' | 'max', sample: number) => getShownNumber(flowContext, widget, name, sample) ?? NaN;
    const min = shown('min', 0);
    return (100 * (shown('data', SAMPLE) - min)) / (shown('max', 100) - min);
}

/** Only a style that was made for the widget colours it: the default style speaks of texts. */
function getBarColor({ style }: ProgressDashboardWidget, name: 'color' | 'activeColor'): string | undefined {
    // Where the value is inherited from decides, not the colour itself. With undefined no inline
    // background is set.
    const source = style.getInheritedValue(name)?.source;
    return source && source.name !== 'default' ? style.getColor(name) : undefined;
}

const Progress = observer(({ component: widget, flowContext, children }: ComponentViewProps<ProgressDashboardWidget>) => {
    const percent = getPercent(widget, flowContext);
    const length = `${percent}%`;
    // Without a colour of its own the track isn't drawn at all, while the filled part is drawn
    // even then.
    const track = getBarColor(widget, 'color');
    const side = flowContext.isRTL ? 'right' : 'left';
    // A vertical bar grows from the bottom up. A horizontal one grows from the side where reading
    // starts: 30 percent from right to left gives right 0 and width 30%.
    const bar = widget.orientation === 'vertical' ? { left: 0, right: 0, bottom: 0, height: length } : { top: 0, bottom: 0, [side]: 0, width: length };
    return (
        <>
            {track && <div className="progress-bar" style={{ inset: 0, background: track }} />}
            {Number.isFinite(percent) && <div className="progress-bar" style={{ ...bar, background: getBarColor(widget, 'activeColor') }} />}
            {children}
        </>
    );
});
registerView(ProgressDashboardWidget, Progress);

// Sized by the shorter side, so that it fits: 80 by 50 gives 50.
registerView(SpinnerWidget, ({ width, height }) => <Loader size={Math.min(width, height)} />);

const QRCode = observer(({ component: widget, flowContext, children }: ComponentViewProps<QRCodeDashboardWidget>) => {
    // An evaluated value may be of another type, so it is made a string: the number 42 is encoded
    // as the text 42.
    const text = hasFlowSupport(widget) ? String(getAnyValue(flowContext, widget, 'data', '')) : (widget.data ?? '');
    const rows = getQrSymbol(text, widget.errorCorrection);
    // Leaves a border one module wide on each side: a symbol of 21 rows gets a view box of 23, and
    // the modules are shifted by 1 to match.
    const size = rows.length + 2;
    // Each dark module becomes a closed unit square, and all of them are joined into a single
    // path, which spares an element per module. The one at x 3, y 0 gives M4 1h1v1h-1z.
    const dark = rows.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? [`M${x + 1} ${y + 1}h1v1h-1z`] : [])));
    return (
        <>
            <svg viewBox={`0 0 ${size} ${size}`} width="100%" height="100%" shapeRendering="crispEdges" role="img" aria-label={text}>
                <rect width={size} height={size} fill={widget.style.getColor('backgroundColor')} />
                <path d={dark.join('')} fill={widget.style.getColor('color')} />
            </svg>
            {children}
        </>
    );
});
registerView(QRCodeDashboardWidget, QRCode);

const Bitmap = observer(({ component: widget, flowContext, children }: ComponentViewProps<BitmapDashboardWidget>) => {
    const { flowState, dataContext } = flowContext;
    const data = () => (flowState ? getAnyValue(flowContext, widget, 'data', undefined) : dataContext.get(widget.data ?? ''));
    // Only null or undefined gives way to the data here; an empty string stays the value.
    const value = widget.bitmap ?? (widget.data ? data() : undefined);
    const bytes = value instanceof Uint8Array ? value : undefined;
    const address = useObjectUrl(bytes);
    // Numbers need a running flow to be turned into a name; without one the text is undefined and
    // no image is drawn.
    const text = typeof value === 'number' ? flowState?.getBitmapName(value) : value;
    const isAddress = typeof text === 'string' && text.startsWith('data:image/');
    const named = typeof text === 'string' && !isAddress ? findBitmap(getProject(widget), text) : undefined;
    // Bytes come first, then a bitmap found by name. A data address is used as it stands and is
    // never looked up in the project.
    const source = address ?? named?.imageSrc ?? (isAddress ? text : undefined);
    return (
        <>
            {source && <img src={source} alt={named?.name ?? ''} draggable={false} />}
            {children}
        </>
    );
});
registerView(BitmapDashboardWidget, Bitmap);
