/*
 * Previews one style by putting it on a `StylePage` and drawing that with `LvglCanvas`.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StylePage } from '../common/pages/style-page.ts';
import type { LVGLStyle } from '../common/styles/lvgl-style.ts';
import { LvglCanvas } from './lvgl-canvas.tsx';
import { inNextFrame, type PageDrawing } from './page-drawing.ts';
import './style-on-widget.css';

/** A named style on a widget of its type, in one of its states. */
export const StyleOnWidget = observer(function StyleOnWidget({ style, state }: { style: LVGLStyle; state: string }) {
    const { name, forWidgetType } = style;
    // The name and the widget type are not passed on, but a change of either has to make a new
    // page, and with it a new engine.
    const page = useMemo(() => new StylePage([style], state).page, [style, state, name, forWidgetType]);
    return (
        <div className="style-on-widget">
            <LvglCanvas page={page} draw={followProject} />
        </div>
    );
});

/**
 * Stands outside the component so that it stays the same function: `LvglCanvas` begins anew with
 * another one. The build runs again when something that it has read changes, and `wake` then asks
 * for a picture.
 */
function followProject(drawing: PageDrawing): void {
    const build = () => {
        drawing.runtime.build();
        drawing.wake();
    };
    drawing.follow(build, inNextFrame);
}
