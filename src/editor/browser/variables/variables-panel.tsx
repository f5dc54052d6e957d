/*
 * Shows the variables panel: one section per kind of variable or type, each backed by a list that
 * keeps its selection in the navigation state. The global variables, structures and enums come
 * from the open project, the local ones from the flow in the active editor. Being an observer, the
 * tab rebuilds its sections when another editor becomes active or the project's traits change. The
 * panel is registered when the module loads, while the lists are read at render time.
 */
import { observer } from 'mobx-react-lite';
import { Flow } from '../../../pages/common/flows/flow.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { getVariableBadges, Variable } from '../../../flow/common/variables/variable.ts';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation, type ListNavigationProps } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { SubNavigation } from '../panels/sub-navigation.tsx';
import { ItemBadge } from '../trees/project-tree.tsx';
import { VARIABLES } from '../session/navigation/variables-sub-navigation.ts';
import './variables-panel.css';

/** The variables of the project and of the flow that is open, and the types that the project makes for them. */
const VariablesTab = observer(function VariablesTab() {
    const { store, editorsStore } = useEditorSession();
    const { globalVariables, structures, enums } = store.project!.variables;
    const { hasFlowSupport } = store.projectTypeTraits;
    const flow = editorsStore.activeEditor?.object;
    // Without flow support, or with something other than a flow in the active editor, this is
    // undefined and the local section is left out below.
    const localVariables = hasFlowSupport && flow instanceof Flow ? flow.localVariables : undefined;
    const part = (name: string, list: Omit<ListNavigationProps, 'label'>) => ({
        name,
        numItems: list.navigationObject!.length,
        // The key follows the list's id, so React mounts a new list on a change of section instead
        // of carrying one list's inner state into another.
        render: () => <ListNavigation key={list.id} label={`${name} variables`} {...list} />
    });
    // Built apart from the call, so the const assertion is what keeps the selectedObject name a
    // literal type instead of a plain string.
    const local = { id: 'local-variables', empty: 'Values that only this page or action knows.', navigationObject: localVariables, selectedObject: 'selectedLocalVariable', renderItem } as const;
    return (
        <SubNavigation
            id={VARIABLES.ID}
            label="Variables"
            items={[
                part(VARIABLES.GLOBAL, { id: 'global-variables', empty: 'Values that all pages and actions know.', navigationObject: globalVariables, selectedObject: 'selectedGlobalVariableObject', renderItem }),
                ...(localVariables ? [part(VARIABLES.LOCAL, local)] : []),
                ...(hasFlowSupport ? [part(VARIABLES.STRUCTS, { id: 'structs', empty: 'Types that hold several values, each with a name.', navigationObject: structures, selectedObject: 'selectedStructureObject' })] : []),
                part(VARIABLES.ENUMS, { id: 'enums', empty: 'Types whose values are a few names.', navigationObject: enums, selectedObject: 'selectedEnumObject' })
            ]}
        />
    );
});
registerPanel('variables', VariablesTab, { id: 'VARIABLES', name: 'Variables', icon: 'svg:variable' });

/**
 * Read when the tab renders, after the module has run to its end; using it at module level above
 * this line would throw.
 */
const renderItem = (object: QelNode) => <VariableRow variable={object as Variable} />;

/**
 * An observer of its own, so a renamed or retyped variable redraws its row without the whole
 * panel. Badge texts serve as keys and so must differ within one variable.
 */
const VariableRow = observer(function VariableRow({ variable }: { variable: Variable }) {
    return (
        <span className="variable-row">
            {getVariableBadges(variable).map(badge => (
                <ItemBadge key={badge} text={badge} />
            ))}
            <span>{variable.name}</span>
            <code title={variable.type}>{variable.type}</code>
        </span>
    );
});
