/*
 * Draws a widget's text as a QR symbol in SVG: a ground rectangle with all dark modules in a
 * single path over it. The view box counts in modules, so the symbol scales with the widget.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { QRCodeDashboardWidget } from '../../common/dashboard/qr-code.ts';
import { getQrSymbol } from '../../common/qr-symbol.ts';

const QRCode = observer(({ component: widget, flowContext, children }: ComponentViewProps<QRCodeDashboardWidget>) => {
    const text = hasFlowSupport(widget) ? String(getAnyValue(flowContext, widget, 'data', '')) : (widget.data ?? '');
    const rows = getQrSymbol(text, widget.errorCorrection);
    // One module of ground is left on each side: 21 rows give a size of 23.
    const size = rows.length + 2;
    const { modules, ground } = widget.colors;
    // The shift by one skips that border, so the dark module in row 0, column 0 becomes M1
    // 1h1v1h-1z.
    const dark = rows.flatMap((row, y) => row.flatMap((isDark, x) => (isDark ? [`M${x + 1} ${y + 1}h1v1h-1z`] : [])));
    return (
        <>
            <svg viewBox={`0 0 ${size} ${size}`} width="100%" height="100%" shapeRendering="crispEdges" role="img" aria-label={text}>
                <rect width={size} height={size} fill={ground} />
                <path d={dark.join('')} fill={modules} />
            </svg>
            {children}
        </>
    );
});
registerView(QRCodeDashboardWidget, QRCode);
