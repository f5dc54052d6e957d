/*
 * Shows one image, whose source may be raw bytes, an image data address, the name of a project
 * bitmap, or a number that the running flow turns into a name. The widget's own bitmap goes before
 * its data. If no source comes out of this, only the children are drawn.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { useObjectUrl } from '../../../ui/browser/use-object-url.ts';
import { BitmapDashboardWidget } from '../../common/dashboard/bitmap.ts';

const Bitmap = observer(({ component: widget, flowContext, children }: ComponentViewProps<BitmapDashboardWidget>) => {
    const { flowState, dataContext } = flowContext;
    const data = () => (flowState ? getAnyValue(flowContext, widget, 'data', undefined) : dataContext.get(widget.data ?? ''));
    // An empty bitmap also gives way to the data, as || passes over an empty string.
    const value = widget.bitmap || (widget.data ? data() : undefined);
    const bytes = value instanceof Uint8Array ? value : undefined;
    const address = useObjectUrl(bytes);
    const text = typeof value === 'number' ? flowState?.getBitmapName(value) : value;
    const isAddress = typeof text === 'string' && text.startsWith('data:image/');
    const named = typeof text === 'string' && !isAddress ? findBitmap(getProject(widget), text) : undefined;
    // Bytes are no text, so they can only be shown through the object URL.
    const source = address ?? named?.imageSrc ?? (isAddress ? text : undefined);
    return (
        <>
            {source && <img src={source} alt={named?.name ?? ''} draggable={false} />}
            {children}
        </>
    );
});
registerView(BitmapDashboardWidget, Bitmap);
