import { resizeWidget } from '../../../pages/common/drawing/resize-widget.ts';
import type { ShownWidget } from './shown-widget.ts';

/** Shows widgets where they were put. If their parent has another size than it was designed at, they follow as each of them says. */
export function placeAsDesigned(
    { width, height, screen }: Pick<ShownWidget, 'width' | 'height' | 'screen'>,
    widgets: readonly ShownWidget[],
    designed: { width: number; height: number },
    elapsed: number
): void {
    const isResized = width !== designed.width || height !== designed.height;
    const { isRTL } = screen.engine.context;
    for (const widget of widgets) {
        const own = widget.ownRect;
        const rect = isResized ? resizeWidget(own, { left: 0, top: 0, ...designed }, { left: 0, top: 0, width, height }, widget.data) : own;
        widget.show(isRTL ? { ...rect, left: width - rect.left - rect.width } : rect, elapsed);
    }
}
