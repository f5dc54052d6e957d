import { addProjectEditorPart } from '../../project/common/project-editor.ts';

/** Whoever opens projects loads this first: the flow language then comes with the first project. */
addProjectEditorPart(async () => {
    await import('./register-flow-language.ts');
});
