/*
 * Draws a lite project's page on a canvas with the compiled lite module. An effect compiles the
 * module, builds a picture of the page and draws it inside a MobX autorun, so that whatever the
 * drawing reads triggers the next one. Another page, flow context or size tears this down and
 * starts anew.
 */
import { autorun } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { compileLiteModule } from '../common/module/lite-module.ts';
import { PagePicture } from '../common/preview/page-picture.ts';
import './lite-page.css';

/** A page of a lite project as its device shows it, under the elements of its widgets. It follows every change of the project. */
export const QelGuiLitePage = observer(function QelGuiLitePage({ page, flowContext }: { page: Page; flowContext: FlowContext }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const { width, height } = page;

    useEffect(() => {
        // Written as a negation so that NaN is turned away too, not just sizes below 1.
        if (!(width >= 1 && height >= 1)) return undefined;
        let stop = () => {};
        let isGone = false;
        const context = canvas.current!.getContext('2d')!;
        const open = async () => {
            const compiled = await compileLiteModule();
            // The effect may have been cleaned up during the wait; an autorun started now would
            // have nobody left to stop it.
            if (isGone) return;
            const picture = new PagePicture(compiled, page);
            const draw = () => {
                const pixels = picture.draw(flowContext);
                if (pixels) context.putImageData(new ImageData(pixels, picture.width), 0, 0);
                else context.clearRect(0, 0, width, height);
            };
            // Many changes in one moment are one.
            stop = autorun(draw, { scheduler: run => void requestAnimationFrame(run) });
        };
        open().catch(error => console.error(`The page "${page.name}" can't be shown:`, error));
        return () => {
            isGone = true;
            stop();
        };
    }, [page, flowContext, width, height]);

    return <canvas ref={canvas} className="lite-page" width={width} height={height} />;
});
