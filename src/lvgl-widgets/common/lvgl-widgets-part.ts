import '../../pages/common/pages-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: what LVGL projects consist of then comes with the first project. */
addProjectEditorPart(async () => {
    await import('./register-lvgl-widgets.ts');
});
