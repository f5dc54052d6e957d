/*
 * Registers the panel with the list of themes and the list of colours. Both lists take their
 * content from one hook, which also decides whether they can be edited, so they can't disagree on
 * that. The chosen colour is read back from the navigation store to serve the edit button, while
 * the value of a colour is changed directly in its row.
 */
import { observer } from 'mobx-react-lite';
import { Color } from '../../../assets/common/colors/theme.ts';
import { getProjectWithThemes } from '../../../assets/common/colors/themed-color.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { ColorItem } from './color-item.tsx';
import { editColor } from './edit-color.ts';

/** The themes of a project, and its colours as the chosen theme has them. Those of another project can only be looked at. */
const ThemesSideView = observer(function ThemesSideView() {
    const { layoutModels } = useEditorSession();
    return <DockingLayoutContainer model={layoutModels.themes} factory={node => (node.getComponent() === 'themes' ? <Themes /> : <Colors />)} />;
});
registerPanel('themesSideView', ThemesSideView, { id: 'themes', name: 'Themes', icon: 'svg:palette', place: 'right' });

/**
 * Gives empty lists that can't be edited while a master project is enabled but not loaded.
 * Otherwise the lists come from whichever project getProjectWithThemes names for this store.
 */
function useThemes() {
    const { store } = useEditorSession();
    // The lists belong to the master project, which isn't here.
    if (store.masterProjectEnabled && !store.masterProject) return { themes: [], colors: [], editable: false };
    const { themes, colors } = getProjectWithThemes(store);
    // Editing needs the themes to belong to the very project that is open, compared by identity,
    // and no runtime. Themes taken from a master project therefore show up as read-only.
    return { themes, colors, editable: getProjectWithThemes(store) === store.project && !store.runtime };
}

const Themes = observer(function Themes() {
    const { themes, editable } = useThemes();
    return <ListNavigation id="themes" label="Themes" empty="Add a theme to switch all colors at once." navigationObject={themes} selectedObject="selectedThemeObject" editable={editable} searchable={false} doNotUsePropertyGrid />;
});

const Colors = observer(function Colors() {
    const { selectedObjects } = useEditorSession().navigationStore;
    const { colors, editable } = useThemes();
    // Both lists keep their choice in the navigation store under different names, so choosing a
    // theme leaves the chosen colour alone.
    const selected = selectedObjects.selectedThemeColorObject.get();
    // When the lists can't be edited, the button is absent. When they can, it is there but enabled
    // only with a Color selected, which is what the cast in the click handler relies on.
    const edit = editable && (
        <IconAction icon="material:edit" iconSize={16} title="Edit Color" enabled={selected instanceof Color} onClick={() => void editColor(selected as Color)} />
    );
    return (
        <ListNavigation
            id="theme-colors"
            label="Colors"
            empty="Add a color to use it by its name in styles."
            navigationObject={colors}
            selectedObject="selectedThemeColorObject"
            editable={editable}
            additionalButtons={edit}
            renderItem={color => <ColorItem color={color as Color} readOnly={!editable} />}
            doNotUsePropertyGrid
        />
    );
});
