/*
 * Shows a sample text in a style. Dashboard styles are applied to an HTML element, while the
 * others are drawn on a canvas that is sized to its place. If a device style blinks, a timer
 * switches the whole canvas between the normal and the inverted form; if not, both forms are drawn
 * at once in two parts.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ComponentCanvas } from '../../../pages/browser/canvas/component-canvas.tsx';
import { STYLED, useStyleSheets } from '../../../pages/browser/canvas/style-sheets.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import { drawText } from '../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import './style-preview.css';

/**
 * The largest size of the canvas; a smaller place makes it smaller.
 */
const SIZE = { width: 480, height: 272 };
const TEXT = 'Hello!';
const GAP = 8;
/** In milliseconds. */
const BLINK_TIME = 400;

/** A text in the style. Devices also have an inverted form, for what is chosen or blinks. */
export const StylePreview = observer(function StylePreview({ style }: { style: Style }) {
    // Stands before the branch because hooks have to run in the same order on each render, also
    // for device styles.
    useStyleSheets([style]);
    if (!style.isForDashboard) return <DevicePreview style={style} />;
    return (
        <div className={`style-preview ${STYLED}`} data-theme="light">
            <div className={classNames('qel-widget', ...style.classNames)}>{TEXT}</div>
        </div>
    );
});

const DevicePreview = observer(function DevicePreview({ style }: { style: Style }) {
    const place = useRef<HTMLDivElement>(null);
    const [size, setSize] = useState<{ width: number; height: number }>();
    // A layout effect measures before the browser paints, so the canvas, which waits for a size,
    // is there from the first picture. The observer follows later changes of the place.
    useLayoutEffect(() => {
        const measure = () => {
            const { clientWidth, clientHeight } = place.current!;
            // Each side is limited on its own: a place of 600 by 200 gives 480 by 200.
            setSize({ width: Math.min(clientWidth, SIZE.width), height: Math.min(clientHeight, SIZE.height) });
        };
        const observer = new ResizeObserver(measure);
        observer.observe(place.current!);
        measure();
        return () => observer.disconnect();
    }, []);
    const blinks = Boolean(style.getStyleProperty('blink'));
    const isInverse = useBlinkPhase(blinks);
    const draw = (surface: Surface) => drawStylePreview(surface, style, TEXT, blinks, isInverse);
    return (
        <div className="style-preview">
            <div ref={place} className="device-style-preview">
                {size && <ComponentCanvas object={style} {...size} draw={draw} />}
            </div>
        </div>
    );
});

function useBlinkPhase(blinks: boolean): boolean {
    const [phase, setPhase] = useState(false);
    useEffect(() => {
        if (!blinks) return;
        // The updater form reads the current phase, so the effect needn't depend on it and the
        // timer isn't restarted at each blink.
        const timer = setInterval(() => setPhase(phase => !phase), BLINK_TIME);
        return () => clearInterval(timer);
    }, [blinks]);
    // The phase can still be true when a style stops blinking; without this test the text would
    // stay inverted.
    return blinks && phase;
}

/** A style that doesn't blink is shown in both forms. */
function drawStylePreview(surface: Surface, style: Style, text: string, blinks: boolean, isInverse: boolean): void {
    const { width, height } = surface;
    const drawn = getDrawnStyle(style);
    if (blinks) return drawText(surface, text, 0, 0, width, height, drawn, isInverse);
    const isWide = width > height;
    // Splits the longer side and leaves the gap between the parts: 480 by 272 gives two parts of
    // 236 by 272, and 200 by 272 gives two of 200 by 132. A square is split by height.
    const [partWidth, partHeight] = isWide ? [Math.floor((width - GAP) / 2), height] : [width, Math.floor((height - GAP) / 2)];
    drawText(surface, text, 0, 0, partWidth, partHeight, drawn, false);
    // The second part is set against the far edges: at a width of 480 it starts at 244, and at y
    // 0, since it has the full height. What rounding down leaves over widens the gap.
    drawText(surface, text, width - partWidth, height - partHeight, partWidth, partHeight, drawn, true);
}
