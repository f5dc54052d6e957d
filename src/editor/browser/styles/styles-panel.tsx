/*
 * Registers the panel of styles, which is split into a list and a preview. Whether the project is
 * an LVGL one decides the layout model, the list and how its rows are drawn. The two halves don't
 * call one another: the list is told to keep its choice under selectedStyleObject, and the preview
 * reads that same entry from the navigation store. Both are observers, so a new choice redraws the
 * preview without any event between them.
 */
import { observer } from 'mobx-react-lite';
import { StyleOnWidget } from '../../../lvgl-widgets/browser/style-on-widget.tsx';
import { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import { getWidgetTypeName } from '../../../lvgl-widgets/common/styles/styled-types.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { StylePreview } from './style-preview.tsx';
import './styles-panel.css';

/** The styles of a project, each below the one that it begins with, and how the chosen one looks. */
const StylesTab = observer(function StylesTab() {
    const { layoutModels, store } = useEditorSession();
    const model = store.projectTypeTraits.isLVGL ? layoutModels.lvglStyles : layoutModels.styles;
    return <DockingLayoutContainer model={model} factory={node => (node.getComponent() === 'styles' ? <Styles /> : <Preview />)} />;
});
registerPanel('styles', StylesTab, {
    name: 'Styles',
    icon: 'material:format_color_fill',
    place: 'right',
    // An empty array of styles is enough to want the panel, because ?? goes on to lvglStyles only
    // when styles is null or undefined.
    isWanted: ({ styles, lvglStyles }) => styles ?? lvglStyles
});

const Styles = observer(function Styles() {
    const { project, projectTypeTraits } = useEditorSession().store;
    // The project must be loaded by the time this renders. In an LVGL project lvglStyles may still
    // be missing, and the list then gets undefined as its navigation object.
    const styles: QelObject[] | undefined = projectTypeTraits.isLVGL ? project!.lvglStyles?.styles : project!.styles;
    return (
        <ListNavigation
            id={projectTypeTraits.isLVGL ? 'lvgl-styles' : 'styles'}
            label="Styles"
            empty="Add a style to give many widgets the same look."
            navigationObject={styles}
            selectedObject="selectedStyleObject"
            isTree
            renderItem={projectTypeTraits.isLVGL ? style => <LVGLStyleLabel style={style as LVGLStyle} /> : undefined}
        />
    );
});

const Preview = observer(function Preview() {
    const { navigationStore, uiState } = useEditorSession();
    const style = navigationStore.selectedObjects.selectedStyleObject.get();
    // The selection can hold a style that is no longer part of the project, so its existence is
    // checked too before it is drawn.
    if (!style || !isObjectExists(style)) return <EmptyState text="Select a style to see how it looks." />;
    // The class of the style picks the preview here, not the kind of project. Only the LVGL
    // preview takes a state, so it follows uiState.lvglState.
    return style instanceof LVGLStyle ? <StyleOnWidget style={style} state={uiState.lvglState} /> : <StylePreview style={style as Style} />;
});

/** The name after the type of widget; then what else is to be known of the style. */
const LVGLStyleLabel = observer(function LVGLStyleLabel({ style }: { style: LVGLStyle }) {
    // A count of 1 reads "1 redundant modification", 2 reads "2 redundant modifications", and 0
    // leaves the note out.
    const count = style.redundantModifications.length;
    return (
        <span className="project-tree-item" title={`For ${getWidgetTypeName(style.forWidgetType)}`}>
            <Icon icon={findClass(style.forWidgetType)?.classInfo.icon ?? 'material:format_color_fill'} size={16} />
            <span>
                {style.name}
                {count > 0 && <span className="style-note">{`${count} redundant ${count === 1 ? 'modification' : 'modifications'}`}</span>}
                {style.isDefault && <span className="style-note">Default</span>}
            </span>
        </span>
    );
});
