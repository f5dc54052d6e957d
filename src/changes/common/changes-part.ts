import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: the part that shows their history then comes with the first project. */
addProjectEditorPart(async () => {
    await import('./changes.ts');
});
