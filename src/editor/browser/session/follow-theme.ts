import { autorun, runInAction } from 'mobx';
import { Theme } from '../../../assets/common/colors/theme.ts';
import type { EditorSession } from './editor-session.ts';

/** While a project is edited, its colours are those of the theme that the user has chosen; a run has its own. */
export const followSelectedTheme = ({ store, navigationStore }: EditorSession): (() => void) =>
    autorun(() => {
        const selected = navigationStore.selectedObjects.selectedThemeObject.get();
        if (!store.runtime) runInAction(() => (store.currentTheme = selected instanceof Theme ? selected : undefined));
    });
