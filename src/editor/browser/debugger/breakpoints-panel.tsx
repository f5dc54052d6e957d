/*
 * Lists the breakpoints of the session, each a component with a flag for enabled, and lets the
 * user switch, remove and visit them. The map in `uiState` holds the truth: each change goes to
 * its methods, and the observer renders again from it. Only the selected row is kept in the panel
 * itself.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Component } from '../../../pages/common/components/component.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { CheckField } from '../../../ui/browser/property/check-controls.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { DebuggerPanel } from './debugger-panel.tsx';

/** Where the debugger stops. Breakpoints are set while the project is edited too. */
export const BreakpointsPanel = observer(function BreakpointsPanel() {
    const { uiState, navigationStore } = useEditorSession();
    // Can still name a component whose breakpoint was removed elsewhere. That is why the delete
    // button also asks whether the map has it.
    const [selected, select] = useState<Component>();
    // A copy, so that removing and switching can go through it while the map changes.
    const breakpoints = [...uiState.breakpoints] as [Component, boolean][];
    const isAny = breakpoints.length > 0;
    // With no breakpoints, this and `areAllDisabled` are both true. The icon is then the ticked
    // box, and `isAny` keeps the button off.
    const areAllEnabled = breakpoints.every(([, isEnabled]) => isEnabled);
    const areAllDisabled = !breakpoints.some(([, isEnabled]) => isEnabled);
    const enable = (component: Component, isEnabled: boolean) =>
        isEnabled ? uiState.enableBreakpoint(component) : uiState.disableBreakpoint(component);
    const toggleAll = () =>
        runInAction(() => {
            // Touches only those that have to change. With A on and B off, `areAllEnabled` is
            // false, so B matches and is enabled while A is skipped. The next click finds both on
            // and disables both. The flag was computed at the render, so it stays the same
            // throughout the loop.
            for (const [component, isEnabled] of breakpoints) if (isEnabled === areAllEnabled) enable(component, !areAllEnabled);
        });
    // Used for one and for all. The action joins the removals into one change for observers, and
    // the selection is dropped because its row is gone.
    const remove = (components: readonly Component[]) =>
        runInAction(() => {
            for (const component of components) uiState.removeBreakpoint(component);
            select(undefined);
        });
    // Ticked when all are on, empty when all are off, and the third icon for a mixture.
    const toggleIcon = areAllEnabled ? 'check_box' : areAllDisabled ? 'check_box_outline_blank' : 'indeterminate_check_box';
    const controls = (
        <>
            <IconAction icon={`material:${toggleIcon}`} iconSize={16} title={areAllEnabled ? 'Disable all breakpoints' : 'Enable all breakpoints'} enabled={isAny} onClick={toggleAll} />
            <IconAction icon="material:delete" iconSize={16} title="Remove selected breakpoint" enabled={selected !== undefined && uiState.breakpoints.has(selected)} onClick={() => remove([selected!])} />
            <IconAction icon="material:delete_sweep" iconSize={16} title="Remove all breakpoints" enabled={isAny} onClick={() => remove(breakpoints.map(([component]) => component))} />
        </>
    );
    return (
        <DebuggerPanel title="" controls={controls}>
            <List
                label="Breakpoints"
                empty="Right-click a component and choose Add Breakpoint: the debugger stops before it runs."
                nodes={breakpoints.map(([component, isEnabled]) => ({ id: getId(component), selected: component === selected, component, isEnabled }))}
                renderNode={({ component, isEnabled }) => (
                    <>
                        <CheckField value={isEnabled} title={isEnabled ? 'Disable breakpoint' : 'Enable breakpoint'} onChange={value => enable(component, value)} />
                        <span className="row-text">{`${getLabel(getFlow(component)!)}/${getLabel(component)}`}</span>
                    </>
                )}
                selectNode={({ component }) => {
                    // The component itself is kept, not its row, as the rows are made anew at each
                    // render.
                    select(component);
                    navigationStore.showObjects([component]);
                }}
            />
        </DebuggerPanel>
    );
});
