import '../../pages/common/pages-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: the widgets then come with the first project. */
addProjectEditorPart(async () => {
    await import('./register-widgets.ts');
});
