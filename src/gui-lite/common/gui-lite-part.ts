import '../../actions/common/actions-part.ts';
import '../../widgets/common/widgets-part.ts';
import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: what builds and runs lite projects then comes with the first project. */
addProjectEditorPart(async () => {
    await import('./build-lite.ts');
});
