/*
 * Shows a project that only runs, without an editor around it. While there is a runtime, its page
 * fills the tab together with the statuses of the variables. Without one, the errors from the
 * output section and a button to run again take their place. As an observer it changes between the
 * two by itself when the runtime comes or goes.
 */
import { observer } from 'mobx-react-lite';
import { ProjectContext } from '../../../project/browser/project-context.ts';
import { eachMessage, MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { RunningPage } from '../../../runtime/browser/running-page.tsx';
import type { RunningProject } from '../../../runtime/common/running-project.ts';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { VariableStatuses } from '../../../runtime/browser/variables/variable-statuses.tsx';

export const RunningProjectView = observer(function RunningProjectView({ running: { store, runModes } }: { running: RunningProject }) {
    const { runtime } = runModes;
    // There is no Output panel here.
    const output = store.outputSectionsStore.getSection(Section.OUTPUT).messages.messages;
    // Messages can be nested, so eachMessage goes through them before the filter keeps the errors;
    // warnings and plain information are not shown here.
    const errors = [...eachMessage(output)].filter(({ type }) => type === MessageType.ERROR);
    return (
        <ProjectContext.Provider value={store}>
            {runtime ? (
                <div className="running-project">
                    <VariableStatuses store={store} runtime={runtime} />
                    <RunningPage runtime={runtime} />
                </div>
            ) : (
                <div className="project-tab-notice">
                    {errors.map(({ id, text }) => (
                        <AlertDanger key={id}>{text}</AlertDanger>
                    ))}
                    <ButtonAction text="Run Again" icon="material:play_arrow" title="Run the project (F5)" enabled={runModes.canRun} onClick={runModes.onSetRuntimeMode} />
                </div>
            )}
        </ProjectContext.Provider>
    );
});
