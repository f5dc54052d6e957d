import '../../flow/common/flow-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: pages, user actions and styles then come with the first project. */
addProjectEditorPart(async () => {
    await import('./register-pages.ts');
});
