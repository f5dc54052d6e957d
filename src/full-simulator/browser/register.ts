import { addProjectEditorPart } from '../../project/common/project-editor.ts';

// The panels come with the first project.
addProjectEditorPart(async () => {
    await import('./features.ts');
});
