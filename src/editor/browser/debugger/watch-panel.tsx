/*
 * Shows watch expressions, variables and inputs in a table that follows the selected flow and
 * component. `makeWatchRows` computes the rows at each render, and `nodeOf` turns them into nodes
 * of the table. As rows and nodes are short-lived, what has to last is kept apart: the expressions
 * in the session, and the open rows and the selection in the panel. Editing goes through a dialog
 * that writes back into the list of expressions.
 */
import { observable, type ObservableMap, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { validators } from '../../../base/common/validators.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { makeWatchRows, type WatchRow } from '../../../runtime/common/watch-rows.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { nothingCalled } from '../../../ui/browser/empty-state/empty-state.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { TreeTable, type TreeTableNode } from '../../../ui/browser/tree/tree-table.tsx';
import { type EditorSession, useEditorSession } from '../session/editor-session.ts';
import { DebuggerPanel } from './debugger-panel.tsx';

const COLUMNS = [
    { name: 'name', title: 'Name' },
    { name: 'value', title: 'Value' },
    { name: 'type', title: 'Type' }
];

/**
 * The index leads from a row back to its watch expression. Rows without one can't be edited or
 * deleted.
 */
interface WatchNode extends TreeTableNode, Pick<WatchRow, 'expressionIndex'> {}

/** The values of expressions, variables and inputs. */
export const WatchPanel = observer(function WatchPanel({ runtime }: { runtime: RuntimeBase }) {
    const session = useEditorSession();
    const expressions = session.uiState.watchExpressions;
    const [searchText, setSearchText] = useState('');
    // An index into the expressions, with -1 for none.
    const [selected, select] = useState(-1);
    // Made once for the life of the panel and keyed by row id, so that rows stay open though their
    // nodes are made anew.
    const [expanded] = useState(() => observable.map<string, boolean>());
    // The index can outlive its expression. With three expressions and index 2 selected, deleting
    // leaves a length of 2, so 2 < 2 is false and both buttons go off.
    const isSelected = selected >= 0 && selected < expressions.length;
    // Needs a loaded project. The rest may be undefined: without a flow or a component selected,
    // the rows are made from what there is.
    const rows = makeWatchRows({
        project: session.store.project!,
        flowState: runtime.selectedFlowState,
        component: findSelectedComponent(session),
        expressions,
        globals: runtime.dataContext,
        searchText
    });
    const controls = (
        <>
            <SearchInput searchText={searchText} onChange={event => setSearchText(event.currentTarget.value)} onClear={() => setSearchText('')} />
            <IconAction icon="material:add" iconSize={18} title="Add Watch Expression" onClick={() => void editExpression(session, expressions.length)} />
            <IconAction icon="material:edit" iconSize={18} title="Edit Watch Expression" enabled={isSelected} onClick={() => void editExpression(session, selected)} />
            <IconAction icon="material:delete" iconSize={18} title="Delete Watch Expression" enabled={isSelected} onClick={() => runInAction(() => expressions.splice(selected, 1))} />
        </>
    );
    // The root isn't shown itself, so it is always open.
    const rootNode: WatchNode = { id: 'root', expanded: observable.box(true), children: () => rows.map(row => nodeOf(row, expanded, selected)) };
    return (
        <DebuggerPanel controls={controls}>
            <TreeTable label="Watch" empty={searchText ? nothingCalled(searchText, () => setSearchText('')) : 'Add an expression to see its value as it changes.'} className="watch-table" columns={COLUMNS} rootNode={rootNode} showOnlyChildren selectNode={({ expressionIndex = -1 }) => select(expressionIndex)} />
        </DebuggerPanel>
    );
});

/** Sections are open until the user closes them, everything else is closed. */
function nodeOf(row: WatchRow, expanded: ObservableMap<string, boolean>, selected: number): WatchNode {
    // The open state is looked up by id at each read, and `isSection` decides only while the user
    // has set nothing. The children are a function too, so a deep value is turned into nodes only
    // as far as the table asks for them. A row without children keeps undefined there, not an
    // empty list.
    const { id, name, value, type, isSection = false, isError, expressionIndex, children } = row;
    return {
        id,
        expanded: { get: () => expanded.get(id) ?? isSection, set: isOpen => runInAction(() => expanded.set(id, isOpen)) },
        selected: expressionIndex !== undefined && expressionIndex === selected,
        className: classNames(isSection && 'watch-section', isError && 'failed') || undefined,
        expressionIndex,
        children: children && (() => children().map(child => nodeOf(child, expanded, selected))),
        ...{ name, nameTitle: name, value, valueTitle: value, type }
    } as WatchNode;
}

/** Of a line that is selected with its two ends, the component that it leads to. */
function findSelectedComponent({ editorsStore }: EditorSession): Component | undefined {
    // Without an active editor or a selection this is an empty list, and the result is undefined.
    const objects = editorsStore.activeEditor?.state?.selectedObjects ?? [];
    const lines = objects.filter(object => object instanceof ConnectionLine);
    // One selected object stands for itself. Three with exactly one line among them are taken as a
    // line and its ends, as the logs panel selects them, and give the target. Two objects, or
    // three with two lines, give nothing.
    const found = objects.length === 1 ? objects[0] : objects.length === 3 && lines.length === 1 ? lines[0]!.targetComponent : undefined;
    // A single selected line ends here as undefined, because it isn't a component.
    return found instanceof Component ? found : undefined;
}

async function editExpression({ store, uiState: { watchExpressions } }: EditorSession, index: number): Promise<void> {
    // The button for adding passes the length of the list, one past the last index, and so starts
    // with an empty text.
    const isNew = index === watchExpressions.length;
    try {
        const { values } = await showGenericDialog(store, {
            dialogDefinition: {
                title: isNew ? 'New Watch Expression' : 'Edit Watch Expression',
                fields: [{ name: 'expression', type: 'string', validators: [validators.required] }]
            },
            values: { expression: watchExpressions[index] ?? '' }
        });
        // One call serves both cases: at an existing index it replaces the expression, and at the
        // length there is nothing to remove, so it appends.
        runInAction(() => watchExpressions.splice(index, 1, String(values.expression)));
    } catch (error) {
        // A rejection without a value ends the edit quietly and leaves the list as it was. Real
        // errors go on to the caller.
        if (error) throw error;
    }
}
