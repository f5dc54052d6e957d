// What the home window gets of the project editor. Its panels and editors add themselves when the first project opens.
import '../../actions/common/actions-part.ts';
import '../../pages/common/pages-part.ts';
import '../../gui-lite/common/gui-lite-part.ts';
import '../../lvgl-widgets/common/lvgl-widgets-part.ts';
import '../../widgets/common/widgets-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';
import './connect-project-files.ts';
import './open-projects.ts';

addProjectEditorPart(async () => {
    await import('./features.ts');
});
