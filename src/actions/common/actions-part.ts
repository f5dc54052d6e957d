import '../../pages/common/pages-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: the actions then come with the first project. */
addProjectEditorPart(async () => {
    await import('./register-actions.ts');
});
