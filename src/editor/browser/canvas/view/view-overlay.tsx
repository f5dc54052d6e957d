import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef } from 'react';
import { Mover } from '../../../../pages/browser/canvas/mover.ts';
import type { Transform } from '../../../../pages/common/drawing/transform.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';

interface Props {
    transform: Transform;
    className?: string;
    style?: CSSProperties;
    /** In pixels of the screen, from the page's origin on. */
    children: (scale: number) => ReactNode;
}

/**
 * What lies over a canvas and moves with it, but is equally wide at every zoom. It is drawn anew when the zoom changes; all other moves
 * are those of one picture, and the great picture below isn't touched.
 */
export const ViewOverlay = observer(function ViewOverlay({ transform, className, style, children }: Props) {
    const element = useRef<HTMLDivElement>(null);
    const { scale } = transform;
    useLayoutEffect(() => {
        const mover = new Mover(element.current!);
        const stop = autorun(() => {
            const origin = transform.pageToOffsetPoint({ x: 0, y: 0 });
            mover.move(`translate3d(${Math.round(origin.x)}px, ${Math.round(origin.y)}px, 0)`);
        });
        mover.settle();
        return () => {
            stop();
            mover.settle();
        };
    }, [transform, scale]);
    return (
        <div ref={element} className={classNames('view-overlay', className)} style={style}>
            {children(scale)}
        </div>
    );
});
