/*
 * Shows the SCPI part of a project as one tab with three docked lists: subsystems, the commands of
 * the selected subsystem, and enumerations. The lists don't call each other: the first keeps its
 * selection in the navigation store, and the list of commands reads it from there. Importing the
 * module is enough to register the tab.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { ScpiSubsystem } from '../../../assets/common/scpi/scpi.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { showImportScpiDocDialog } from './import-documentation.ts';
import { RefreshButton } from './refresh-button.tsx';
import './command-help.tsx';

/** The commands of an instrument, by subsystem, and the words that their parameters can be. */
const ScpiTab = observer(function ScpiTab() {
    const { layoutModels } = useEditorSession();
    // The layout's component name picks the element from `parts`. That constant stands further
    // down, which works because it is read at rendering, after the module has run.
    return <DockingLayoutContainer model={layoutModels.scpi} factory={node => parts[node.getComponent()!]} />;
});
registerPanel('scpi', ScpiTab, {
    name: 'SCPI',
    icon: 'material:navigate_next',
    place: 'left',
    layouts: ['rootEditor', 'rootEditorForZIDI'],
    isWanted: project => project.scpi
});

/**
 * A hook, so it has to be called while a component renders. It gives undefined for a project
 * without SCPI, and the lists then show no tree.
 */
const useScpi = () => useEditorSession().store.project!.scpi;

const SubsystemsList = observer(() => (
    <ListNavigation
        id="scpi-subsystems"
        label="Subsystems"
        empty="Groups of commands, such as those that measure."
        navigationObject={useScpi()?.subsystems}
        selectedObject="selectedScpiSubsystemObject"
        additionalButtons={<RefreshButton title="Refresh with content from SCPI help folder" onClick={showImportScpiDocDialog} />}
    />
));

const CommandsList = observer(function CommandsList() {
    const { selectedScpiSubsystemObject } = useEditorSession().navigationStore.selectedObjects;
    const subsystem = selectedScpiSubsystemObject.get() as ScpiSubsystem | undefined;
    // The selection may outlast its subsystem, so being set isn't enough: the object must still
    // exist in the project.
    if (!subsystem || !isObjectExists(subsystem)) return <EmptyState text="Select a subsystem to see its commands." />;
    return <ListNavigation id="scpi-subsystem-commands" label="Commands" empty="Add the first command of this subsystem." navigationObject={subsystem.commands} selectedObject="selectedScpiCommandObject" />;
});

const EnumsList = observer(() => <ListNavigation id="scpi-enums" label="Enumerations" empty="The words that a parameter can be." navigationObject={useScpi()?.enums} selectedObject="selectedScpiEnumObject" />);

/**
 * These elements are made once and carry no props; each component gets its data from the session.
 */
const parts: Record<string, ReactNode> = { subsystems: <SubsystemsList />, commands: <CommandsList />, enums: <EnumsList /> };
