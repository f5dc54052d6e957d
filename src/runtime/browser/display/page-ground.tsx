/*
 * Provides the ground of a page: the live display if a run shows this very page, a preview for
 * other pages of LVGL projects, and nothing for the rest.
 */
import { observer } from 'mobx-react-lite';
import { PagePreview } from '../../../lvgl-widgets/browser/page-preview.tsx';
import { type PageGround, providePageGround } from '../../../pages/browser/views/page-ground.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { RunningFlowContext } from '../../common/running-flow-context.ts';
import { DisplayCanvas } from './display-canvas.tsx';

/** While a project is debugged, the page that its display shows is that display. */
const Ground: PageGround = observer(({ page, flowContext }) => {
    // Any other kind of flow context has no run behind it, which leaves the preview.
    const runtime = flowContext instanceof RunningFlowContext ? flowContext.runtime : undefined;
    if (runtime?.display && runtime.selectedPage === page) return <DisplayCanvas display={runtime.display} page={page} isInEditor />;
    return isLVGLProject(page) && <PagePreview page={page} flowContext={flowContext} />;
});

// Takes effect by importing the module.
providePageGround(Ground);
