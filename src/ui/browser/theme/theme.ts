import { observable, runInAction } from 'mobx';

/** Colours for views that draw their own graphics (canvas, SVG). All others use the values of tokens.css. */
export interface ThemeColors {
    backgroundColor: string;
    borderColor: string;
    panelHeaderColor: string;
    selectionBackgroundColor: string;
    connectionLineColor: string;
    selectedConnectionLineColor: string;
    seqConnectionLineColor: string;
    disabledLineColor: string;
}

export const lightTheme: ThemeColors = {
    backgroundColor: 'white',
    borderColor: '#e0e0e0',
    panelHeaderColor: '#f0f0f0',
    selectionBackgroundColor: '#337bb7',
    connectionLineColor: '#999',
    selectedConnectionLineColor: 'red',
    seqConnectionLineColor: '#3FADB5',
    disabledLineColor: '#aaa'
};

export const darkTheme: ThemeColors = {
    backgroundColor: '#222222',
    borderColor: '#444444',
    panelHeaderColor: '#333333',
    selectionBackgroundColor: '#337bb7',
    connectionLineColor: '#999',
    selectedConnectionLineColor: 'red',
    seqConnectionLineColor: '#3FADB5',
    disabledLineColor: '#999'
};

const dark = observable.box(false);

export const isDarkTheme = (): boolean => dark.get();

/** The colours of the present theme. Called while drawing, so that views follow a change. */
export const theme = (): ThemeColors => (dark.get() ? darkTheme : lightTheme);

/** Switches the whole page. Whoever holds the dark-theme setting calls this at start and at every change. */
export function setDarkTheme(on: boolean): void {
    document.documentElement.dataset.theme = on ? 'dark' : 'light';
    runInAction(() => dark.set(on));
}
