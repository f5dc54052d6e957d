/*
 * Draws the plus and minus buttons of an axis into a drawing that the caller owns, and passes
 * presses on to the axis. SVG groups have no button behaviour of their own, so role, focus and
 * keys are added here.
 */
import { observer } from 'mobx-react-lite';
import type { KeyboardEvent } from 'react';
import type { Point } from '../../../base/common/geometry.ts';
import type { AxisController } from '../axes/axis-controller.ts';

/**
 * Both icons are centred on (16, 16), the middle of the 32 pixel square.
 */
const PLUS = 'M11.5 16H20.5M16 11.5V20.5';
const MINUS = 'M11.5 16H20.5';

/** The buttons of an axis, with their upper left corners here. */
export const ZoomButtons = observer(function ZoomButtons({ axisController: axis, zoomIn, zoomOut }: { axisController: AxisController; zoomIn: Point; zoomOut: Point }) {
    if (!axis.chartsController.areZoomButtonsVisible || axis.isDigital) return null;
    // The zoom functions are passed on detached from the axis, so they must work without `this`.
    return (
        <>
            {axis.zoomInEnabled && <SvgButton title="Zoom In" icon={PLUS} place={zoomIn} onClick={axis.zoomIn} />}
            {axis.zoomOutEnabled && <SvgButton title="Zoom Out" icon={MINUS} place={zoomOut} onClick={axis.zoomOut} />}
        </>
    );
});

/** A button inside a drawing, 32 pixels square. */
function SvgButton({ title, icon, place, onClick }: { title: string; icon: string; place: Point; onClick: () => void }) {
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key !== 'Enter' && event.key !== ' ') return;
        // Otherwise the space bar would also scroll the page.
        event.preventDefault();
        // Handlers further up must not act on the same key press.
        event.stopPropagation();
        onClick();
    };
    return (
        <g
            className="chart-button"
            role="button"
            tabIndex={0}
            aria-label={title}
            transform={`translate(${Math.round(place.x)} ${Math.round(place.y)})`}
            onClick={onClick}
            onKeyDown={onKeyDown}
        >
            <title>{title}</title>
            <rect x={4} y={4} width={24} height={24} rx={4} />
            <path d={icon} />
        </g>
    );
}
