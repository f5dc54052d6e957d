import { observer } from 'mobx-react-lite';
import type { Style } from '../../../pages/common/styles/style.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { StylePreview } from './style-preview.tsx';

/** The styles of a project, each below the one that it begins with, and how the chosen one looks. */
const StylesTab = observer(function StylesTab() {
    const { layoutModels, store } = useEditorSession();
    // Those of LVGL are seen on their widgets.
    if (store.projectTypeTraits.isLVGL) return <Styles />;
    return <DockingLayoutContainer model={layoutModels.styles} factory={node => (node.getComponent() === 'styles' ? <Styles /> : <Preview />)} />;
});
registerPanel('styles', StylesTab, {
    name: 'Styles',
    icon: 'material:format_color_fill',
    place: 'right',
    isWanted: ({ styles, lvglStyles }) => styles ?? lvglStyles
});

const Styles = observer(function Styles() {
    const { project, projectTypeTraits } = useEditorSession().store;
    const styles: QelObject[] | undefined = projectTypeTraits.isLVGL ? project!.lvglStyles?.styles : project!.styles;
    return <ListNavigation id="styles" label="Styles" empty="Add a style to give many widgets the same look." navigationObject={styles} selectedObject="selectedStyleObject" isTree />;
});

const Preview = observer(function Preview() {
    const style = useEditorSession().navigationStore.selectedObjects.selectedStyleObject.get() as Style | undefined;
    return style && isObjectExists(style) ? <StylePreview style={style} /> : <EmptyState text="Select a style to see how it looks." />;
});
