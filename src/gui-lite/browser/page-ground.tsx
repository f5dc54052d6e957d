/*
 * Chooses what is drawn beneath a page's widgets. Pages of lite projects get the lazily loaded
 * lite picture; other projects, and the page a run with a display has selected, keep the ground
 * that was provided before.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { getPageGround, type PageGround, providePageGround } from '../../pages/browser/views/page-ground.ts';
import { isQelGuiLiteProject } from '../../project/common/project/project-types.ts';
import { RunningFlowContext } from '../../runtime/common/running-flow-context.ts';
import { makeLazyComponent } from '../../ui/browser/lazy/make-lazy-component.tsx';

const QelGuiLitePage = makeLazyComponent(
    (_props: ComponentProps<PageGround>) => import('./lite-page.tsx'),
    (module, props) => <module.QelGuiLitePage {...props} />
);

/** Of other projects, and of the page that a run shows. */
const OtherGround = getPageGround()!;

const Ground: PageGround = observer(({ page, flowContext }) => {
    const runtime = flowContext instanceof RunningFlowContext ? flowContext.runtime : undefined;
    const isShownByRun = runtime?.display !== undefined && runtime.selectedPage === page;
    if (!isQelGuiLiteProject(page) || isShownByRun) return <OtherGround page={page} flowContext={flowContext} />;
    return <QelGuiLitePage page={page} flowContext={flowContext} />;
});

// Has to follow the reading of the earlier ground, or the fallback would be this component itself.
providePageGround(Ground);
