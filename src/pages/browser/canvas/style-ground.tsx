import { observer } from 'mobx-react-lite';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { isDashboardProject } from '../../../project/common/project/project-types.ts';
import { getDrawnStyle } from '../../common/device-drawing/from-project.ts';
import { drawBackground } from '../../common/device-drawing/qel-gui-draw.ts';
import { isDrawnWithPage } from '../../common/drawing/drawn-with-page.ts';
import type { Style } from '../../common/styles/style.ts';
import { ComponentCanvas } from './component-canvas.tsx';

interface Props {
    /** A page, or a widget that holds others. */
    object: QelObject;
    style: Style | undefined;
    width: number;
    height: number;
}

/** The ground of what stands on the screen of a device. Those of dashboards come from style sheets. */
export const StyleGround = observer(function StyleGround({ object, style, width, height }: Props) {
    if (!style || isDashboardProject(object) || isDrawnWithPage(object)) return null;
    const drawn = getDrawnStyle(style);
    return <ComponentCanvas object={object} width={width} height={height} draw={surface => drawBackground(surface, 0, 0, width, height, drawn, true)} />;
});
