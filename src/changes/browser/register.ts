import '../common/changes-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

// The panel and the editor come with the first project.
addProjectEditorPart(async () => {
    await import('./features.ts');
});
