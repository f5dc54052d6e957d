import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { setProject } from '../../common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../common/device-drawing/surface.ts';
import './component-canvas.css';

interface Props {
    /** What is drawn belongs to its project. */
    object: QelObject;
    width: number;
    height: number;
    /** Called again whenever something changes that it has read. */
    draw(surface: Surface): void;
}

/** No device has so many pixels in a row. Each takes memory, and a project can name any number. */
const LARGEST = 4096;

/** Shows what is drawn as on a device, pixel by pixel. */
export const ComponentCanvas = observer(function ComponentCanvas({ object, width, height, draw }: Props) {
    const project = getProject(object);
    const canvas = useRef<HTMLCanvasElement>(null);
    const surface = new Surface(clamp(Math.round(width), 0, LARGEST), clamp(Math.round(height), 0, LARGEST));
    const isVisible = surface.data.length > 0;
    if (isVisible) {
        setProject(project);
        draw(surface);
    }
    useLayoutEffect(() => {
        if (isVisible) canvas.current!.getContext('2d')!.putImageData(new ImageData(surface.data, surface.width), 0, 0);
    });
    return isVisible && <canvas ref={canvas} className="component-canvas" width={surface.width} height={surface.height} />;
});
