/*
 * Shows a page on a canvas, drawn by an LVGL engine that is made for its size, version and theme.
 * An effect loads the engines, makes a `PageDrawing` and hands it to `draw`, which registers what
 * the drawing follows. Errors from opening and from the drawing both end in `fail`, which shows
 * the message and waits for the next revision of the project to run the effect again.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { messageOf } from '../../base/common/error-message.ts';
import { loadLvglEngines } from '../../lvgl/common/module/lvgl-engines.ts';
import { getLvglVersion } from '../../lvgl/common/versions/lvgl-versions.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { LVGLPageEditorRuntime } from '../common/pages/page-editor-runtime.ts';
import { PageDrawing } from './page-drawing.ts';
import './lvgl-canvas.css';

interface Props {
    page: Page;
    /** Says what the drawing follows. Another function begins anew. */
    draw(drawing: PageDrawing): void;
    className?: string;
    style?: CSSProperties | undefined;
}

/** A page as LVGL draws it, in an engine of its own. While it can't be drawn, the reason stands there, and each change of the project is a new attempt. */
export const LvglCanvas = observer(function LvglCanvas({ page, draw, className, style }: Props) {
    const canvas = useRef<HTMLCanvasElement>(null);
    const [problem, setProblem] = useState<string>();
    // Its value is not shown: counting up only makes the effect run again after a failure.
    const [attempt, setAttempt] = useState(0);
    const { width, height } = page;
    const version = getLvglVersion(page);
    const isDark = Boolean(getProject(page).settings.general.darkTheme);

    useEffect(() => {
        if (!(width > 0 && height > 0)) return undefined;
        // Holds whatever has to be ended at the moment: nothing while the engines load, then the
        // drawing, or after a failure the reaction that waits for a change.
        let stop = () => {};
        let isGone = false;
        const context = canvas.current!.getContext('2d')!;
        const fail = (error: unknown) => {
            // The effect has been cleaned up, so nobody would stop a reaction that is made now.
            if (isGone) return;
            console.error(`The page "${page.name}" can not be shown:`, error);
            context.clearRect(0, 0, width, height);
            setProblem(messageOf(error));
            // A reaction does not run for the value it starts with, so a page that keeps failing
            // is tried once for each revision and not in a loop. A drawing that failed has closed
            // itself, so its `stop` can be replaced.
            stop = reaction(() => getProjectStore(page).lastRevision, () => setAttempt(count => count + 1));
        };
        const open = async () => {
            const makeEngine = await loadLvglEngines();
            // The component may have gone, or its page changed, while the engines were loading.
            if (isGone) return;
            const module = makeEngine(version);
            module._init!(0, 0, 0, 0, width, height, Number(isDark), 0, 0);
            const drawing = new PageDrawing(new LVGLPageEditorRuntime(page, module), context, () => setProblem(undefined), fail);
            // Set before `draw`, because `follow` can run its work at once, and a failure there
            // puts the reaction in this place.
            stop = () => drawing.close();
            draw(drawing);
        };
        open().catch(fail);
        return () => {
            isGone = true;
            stop();
        };
    }, [page, draw, width, height, version, isDark, attempt]);

    return (
        <>
            <canvas ref={canvas} className={className} width={width} height={height} style={style} />
            {problem !== undefined && (
                <div className="lvgl-canvas-problem" role="status">
                    LVGL can't draw this: {problem}
                </div>
            )}
        </>
    );
});
