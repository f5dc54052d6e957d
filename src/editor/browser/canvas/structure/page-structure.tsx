/*
 * Shows the tree of widgets or actions for the flow in the active editor, with buttons that lock
 * and hide widgets. PageStructure picks the trees that fit the flow and hands the tab's state down
 * to them. Since they read the same state as the canvas and are observers, they follow changes
 * made elsewhere. New components go through a dialog and are then pasted into the tab.
 */
import { observer } from 'mobx-react-lite';
import { FlowFragment } from '../../../../pages/common/flows/flow-fragment.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { QelNode } from '../../../../project/common/model/object-tree.ts';
import { hasFlowSupport } from '../../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { EmptyState } from '../../../../ui/browser/empty-state/empty-state.tsx';
import { SelectField } from '../../../../ui/browser/property/fields.tsx';
import type { MenuEntry } from '../../../../ui/common/menu-entry.ts';
import { useEditorSession } from '../../session/editor-session.ts';
import { Panel } from '../../panels/panel.tsx';
import { registerPanel } from '../../session/layout/panel-registry.ts';
import { SubNavigation } from '../../panels/sub-navigation.tsx';
import { ItemLabel, ProjectTree } from '../../trees/project-tree.tsx';
import { FlowTabState } from '../flow-tab-state.ts';
import type { PaletteKind } from '../palette/palette-list.tsx';
import { selectComponentDialog } from '../palette/select-component-dialog.tsx';
import { getActionsTree, getPageTree } from './page-tree.ts';
import { setHidden, setSwitch, type WidgetSwitch } from './widget-switches.ts';
import './page-structure.css';

/** What the page or action in the active editor is made of. What is selected here is selected on the canvas. */
export const PageStructure = observer(function PageStructure() {
    const { editorsStore } = useEditorSession();
    const state = editorsStore.activeEditor?.state;
    // Other kinds of editors can be active, or none; their state has no flow to list.
    if (!(state instanceof FlowTabState)) return <EmptyState text="Open a page to see what it is made of." />;
    // The container's ID is the key of the trees below: with another container React builds them
    // anew instead of carrying over their local state.
    const { containerId, flow, frontFace } = state;
    // What isn't a page is an action here, which has no widgets to list.
    if (!(flow instanceof Page)) return <Actions key={containerId} tabState={state} />;
    // On the front face, or without flow support, the widgets stand alone; otherwise both trees
    // are offered side by side.
    if (frontFace || !hasFlowSupport(flow)) return <Structure key={containerId} tabState={state} />;
    return (
        <SubNavigation
            id="flow-structure-tab/sub-navigation/selected-item"
            label="Structure"
            items={[
                { name: 'Widgets', render: () => <Structure key={containerId} tabState={state} /> },
                { name: 'Actions', render: () => <Actions key={containerId} tabState={state} /> }
            ]}
        />
    );
});

const Actions = observer(function Actions({ tabState }: { tabState: FlowTabState }) {
    return <ProjectTree label="Actions" tree={getActionsTree(tabState)} addItems={[newComponentItem(tabState, 'actions')]} empty="Drag an action from the palette to begin a flow." />;
});

const Structure = observer(function Structure({ tabState }: { tabState: FlowTabState }) {
    const { store } = useEditorSession();
    const tree = getPageTree(tabState);
    // The buttons act on the widgets among the tree's rows; rows of other kinds have no such
    // switches.
    const listed = tree.allRows.map(({ object }) => object).filter(object => object instanceof Widget);
    // A single hidden widget is enough to turn the button into Show All. With 1 of 5 hidden, the
    // first click shows all five, and the next one hides them.
    const isAnyHidden = listed.some(({ hiddenInEditor }) => hiddenInEditor);
    const isAnyLocked = listed.some(({ locked }) => locked);
    // These icons show what a click will do, an open lock for unlocking, whereas those in the rows
    // show the present state.
    const buttons = (
        <>
            <IconAction
                icon={isAnyLocked ? 'material:lock_open' : 'material:lock'}
                iconSize={16}
                title={isAnyLocked ? 'Unlock All' : 'Lock All'}
                onClick={() => setSwitch(listed, 'locked', !isAnyLocked)}
            />
            <IconAction
                icon={isAnyHidden ? 'material:visibility' : 'material:visibility_off'}
                iconSize={16}
                title={isAnyHidden ? 'Show All' : 'Hide all'}
                onClick={() => setSwitch(listed, 'hiddenInEditor', !isAnyHidden)}
            />
        </>
    );
    // The choice for hidden lines takes the place of the title only while a listed widget is
    // hidden.
    return (
        <Panel title={isAnyHidden ? <HiddenWidgetLines store={store} /> : ''} buttons={buttons}>
            <ProjectTree
                label="Structure"
                tree={tree}
                addItems={[newComponentItem(tabState, 'widgets')]}
                empty="Drag a widget from the palette onto the page."
                renderItem={object => <StructureItem object={object} />}
            />
        </Panel>
    );
});

/** Near what is selected, and into view. */
function newComponentItem(tabState: FlowTabState, type: PaletteKind): MenuEntry {
    const store = getProjectStore(tabState.flow);
    const add = async () => {
        // Without a chosen component, nothing is pasted.
        const component = await selectComponentDialog(store, type);
        // Wraps the component in a fragment, so that adding takes the same way as pasting.
        if (component) tabState.pasteFragment(FlowFragment.from(store, [component])!);
    };
    // The click handler doesn't wait for the dialog; void marks the promise as deliberately left
    // alone.
    return { text: type === 'widgets' ? 'Add Widget...' : 'Add Action...', onClick: () => void add() };
}

/** How lines to hidden widgets are drawn: a setting of the project, but no step of the user's work. */
const HiddenWidgetLines = observer(function HiddenWidgetLines({ store }: { store: ProjectStore }) {
    // Needs a loaded project; this is drawn only beneath a tab that shows one of its flows.
    const { general } = store.project!.settings;
    // The field reports a plain string. The cast holds because the options below are the only
    // values it offers. An unset setting is shown as dimmed, and nothing is written until the user
    // chooses.
    const change = (hiddenWidgetLines: string) => store.updateWithoutUndo(general, { hiddenWidgetLines: hiddenWidgetLines as typeof general.hiddenWidgetLines });
    return (
        <label className="structure-lines" title="Hidden widget lines">
            <span>Hidden widget lines</span>
            <SelectField label="Hidden widget lines" value={general.hiddenWidgetLines ?? 'dimmed'} onChange={change}>
                <option value="visible">Visible</option>
                <option value="dimmed">Dimmed</option>
                <option value="hidden">Hidden</option>
            </SelectField>
        </label>
    );
});

const StructureItem = observer(function StructureItem({ object }: { object: QelNode }) {
    // Only widgets can be locked or hidden; other rows get just their label.
    if (!(object instanceof Widget)) return <ItemLabel object={object} />;
    const { locked, hiddenInEditor } = object;
    // The span stops the click from bubbling, so using a switch doesn't also count as a click on
    // the row around it.
    const button = (name: WidgetSwitch, isOn: boolean | undefined, icon: string, title: string, toggle: () => void) => (
        <span className={classNames('structure-switch', isOn && 'on')} data-switch={name} onClick={event => event.stopPropagation()}>
            <IconAction icon={`material:${icon}`} iconSize={14} title={title} onClick={toggle} />
        </span>
    );
    // A hidden widget stays in the list, marked by a class, as its row holds the switch that shows
    // it again.
    return (
        <span className={classNames('structure-item', hiddenInEditor && 'hidden')}>
            <ItemLabel object={object} />
            {button('locked', locked, locked ? 'lock' : 'lock_open', locked ? 'Unlock this widget' : 'Lock this widget', () => setSwitch([object], 'locked', !locked))}
            {button('hiddenInEditor', hiddenInEditor, hiddenInEditor ? 'visibility_off' : 'visibility', hiddenInEditor ? 'Show' : 'Hide', () =>
                setHidden(object, !hiddenInEditor)
            )}
        </span>
    );
});

// Runs on import, which is why register.ts loads this module without using a name from it.
registerPanel('flow-structure', PageStructure, { id: 'FLOW_STRUCTURE', name: 'Structure', icon: 'material:account_tree' });
