import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { setProject } from '../../common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../common/device-drawing/surface.ts';
import { toImageUrl } from './image-url.ts';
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

/**
 * In bytes. Each canvas is a layer of its own, through which the browser goes for every picture: a page has room for a few large ones.
 * Small ones are images, which are painted with all that is around them.
 */
const SMALL = 2 ** 17;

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
    const isSmall = surface.data.length <= SMALL;
    useLayoutEffect(() => {
        if (isVisible && !isSmall) canvas.current!.getContext('2d')!.putImageData(new ImageData(surface.data, surface.width), 0, 0);
    });
    if (!isVisible) return null;
    const { width: columns, height: rows } = surface;
    if (isSmall) return <img className="component-canvas" src={toImageUrl(surface)} width={columns} height={rows} alt="" decoding="sync" draggable={false} />;
    return <canvas ref={canvas} className="component-canvas" width={columns} height={rows} />;
});
