import { autorun, runInAction } from 'mobx';
import { Theme } from '../../../assets/common/colors/theme.ts';
import type { EditorSession } from './editor-session.ts';

/** The colours of an edited project are those of the theme that the user has chosen. */
export const followSelectedTheme = ({ store, navigationStore }: EditorSession): (() => void) =>
    autorun(() => {
        const selected = navigationStore.selectedObjects.selectedThemeObject.get();
        runInAction(() => (store.selectedTheme = selected instanceof Theme ? selected : undefined));
    });
