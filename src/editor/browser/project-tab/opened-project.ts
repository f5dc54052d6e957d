// All that a project tab needs once it is shown. It is loaded with the first project, so that windows start without it.
export { EditorSession } from '../session/editor-session.ts';
export { reloadLinkedExtensions } from './project-extensions.ts';
export { ProjectEditorView } from '../frame/project-editor-view.tsx';
export { bindProjectCommands } from './project-commands.ts';
export { RunningProject } from '../../../runtime/common/running-project.ts';
export { RunningProjectView } from './running-project.tsx';
export { letRunUnasked, mayRunUnasked } from '../../../runtime/common/settings/runtime-settings.ts';
