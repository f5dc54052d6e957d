/*
 * Draws the page of a running project inside another view, and hands that project's own store to
 * the components below it by context.
 */
import { observer } from 'mobx-react-lite';
import { ProjectContext } from '../../../project/browser/project-context.ts';
import type { RunningProject } from '../../common/running-project.ts';
import { RunningPage } from '../running-page.tsx';

/** What a project shows that runs inside another view. */
export const RunningDashboard = observer(function RunningDashboard({ running: { store, runModes } }: { running: RunningProject }) {
    const { runtime } = runModes;
    // Without a runtime the provider stays and holds nothing.
    return <ProjectContext.Provider value={store}>{runtime && <RunningPage runtime={runtime} />}</ProjectContext.Provider>;
});
