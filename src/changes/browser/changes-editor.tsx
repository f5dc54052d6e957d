/*
 * Shows the comparison of two revisions in an editor. ChangesEditor holds one Comparison, and the
 * components below read progress, result and selection from it as MobX observers instead of
 * getting them as separate props. Content decides what can be shown, and only once there is a
 * result does it render Head and, for a change within a flow, Viewers. Those two rely on that
 * check and assert that the values exist, so they can't be used elsewhere without it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo } from 'react';
import { useEditorSession } from '../../editor/browser/session/editor-session.ts';
import type { Editor } from '../../editor/browser/session/editors/editor.ts';
import { TextAction } from '../../ui/browser/action/actions.tsx';
import { EmptyState } from '../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { Splitter } from '../../ui/browser/splitter/splitter.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import type { Changes, ComparePair } from '../common/changes.ts';
import { getHashLabel } from '../common/revisions.ts';
import { ChangesTree } from './changes-tree.tsx';
import { Comparison } from './comparison.ts';
import { FlowViewer } from './flow-viewer.tsx';
import { refreshRevisions } from './refresh-revisions.ts';
import './changes-editor.css';

/** The two revisions of an editor that doesn't follow the list; without them it does. */
export interface ComparedHashes {
    /**
     * Can stand for a project file too: the panel puts the hash made from a chosen file's path
     * here.
     */
    hashBefore: string;
    hashAfter: string;
}

/**
 * Passed to Comparison as a function, so the pair is looked up whenever it is asked for, and a new
 * selection in the list needs no new Comparison.
 */
function getPair({ _state: state }: Changes, fixed: ComparedHashes | undefined): ComparePair {
    if (!fixed) return state.comparePair;
    return { revisionBefore: state.getRevisionFromHash(fixed.hashBefore), revisionAfter: state.getRevisionFromHash(fixed.hashAfter) };
}

/** Two revisions of the project: what differs, and where that is on a page or in a program. */
export const ChangesEditor = observer(function ChangesEditor({ editor }: { editor: Editor }) {
    const { store, navigationStore } = useEditorSession();
    const changes = editor.object as Changes;
    // The cast checks nothing. The panel fills params from a ComparedHashes when comparing with a
    // file, and gives none when a revision is selected.
    const fixed = editor.params as unknown as ComparedHashes | undefined;
    // Has to outlive a render, since it holds the result and the progress. Another params object
    // makes a new one, even with equal hashes.
    const comparison = useMemo(() => new Comparison(store, () => getPair(changes, fixed)), [store, changes, fixed]);
    // The void drops the promise, because React accepts only a function or nothing from an effect.
    useEffect(() => void refreshRevisions(changes, false), [changes]);
    // Here the result does go to React, which runs a returned function as cleanup when the
    // comparison is replaced or the editor closes.
    useEffect(() => comparison.follow(), [comparison]);
    // Kept between renders, so each focus hands over the same panel object.
    const panel = useMemo(() => ({ selectedObject: changes }), [changes]);
    // With a tabIndex of -1 a click on an empty part focuses the div, and React's onFocus also
    // fires for elements inside it.
    return (
        <div className="changes-editor" tabIndex={-1} onFocus={() => navigationStore.setSelectedPanel(panel)}>
            <Content comparison={comparison} isListReady={changes._state.revisions.length > 0} />
        </div>
    );
});

const Content = observer(function Content({ comparison, isListReady }: { comparison: Comparison; isListReady: boolean }) {
    const { progressPercent, result, failure, flowChange } = comparison;
    // Tested against undefined, so a progress of 0 shows the loader too. While isSameAgain holds,
    // the view below stays in place instead of giving way to the loader.
    if (progressPercent !== undefined && !comparison.isSameAgain) return <Loader progressPercent={progressPercent} centered />;
    if (failure !== undefined) return <EmptyState icon="material:error_outline" text={`These revisions can't be compared. ${failure}`} />;
    // Until the list has revisions nothing is shown, as the hint would ask for a choice that can't
    // be made yet.
    if (!result) return isListReady && <EmptyState text="Select a revision in the Changes panel to see what has changed since the one before." />;
    // The sizes must match the number of children: two panes with a flow change, otherwise one.
    // The id for keeping the sizes is given only with two.
    return (
        <>
            <Head comparison={comparison} />
            <Splitter
                type="horizontal"
                sizes={flowChange ? '150px|100%' : '100%'}
                persistId={flowChange && 'project-editor/changes/splitter1'}
                splitterSize={4}
                childrenOverflow="auto|hidden"
            >
                <ChangesTree comparison={comparison} />
                {flowChange && <Viewers comparison={comparison} />}
            </Splitter>
        </>
    );
});

const Head = observer(function Head({ comparison }: { comparison: Comparison }) {
    const { revisionBefore, revisionAfter } = comparison.result!.pair;
    // The side before may be missing, so its label is made from an undefined hash; the side after
    // has to exist.
    const [before, after] = [getHashLabel(revisionBefore?.hash), getHashLabel(revisionAfter!.hash)];
    // The async wrapper turns an error thrown at once into a rejected promise, so tellFailure gets
    // both kinds in one way.
    return (
        <header className="changes-head">
            <div className="changes-pair">
                <span title={before}>{before}</span>
                <Icon icon="material:arrow_forward" size={16} />
                <span title={after}>{after}</span>
            </div>
            {comparison.isRevertChangesEnabled && (
                <TextAction icon="material:undo" iconSize={16} text="Revert Change" title="Take the selected change back" onClick={() => void tellFailure(async () => comparison.revertChanges())} />
            )}
        </header>
    );
});

const Viewers = observer(function Viewers({ comparison }: { comparison: Comparison }) {
    const { result, flowChange, changedFlowObjects, transformBefore, transformAfter } = comparison;
    const { revisionBefore, revisionAfter } = result!.pair;
    const { flowBefore, flowAfter, selectedFlowObjectBefore, selectedFlowObjectAfter } = flowChange!;
    // Relies on Comparison having changedFlowObjects whenever it has a flowChange.
    const { changedBeforeObjects, changedAfterObjects } = changedFlowObjects!;
    const resetTransform = () => comparison.resetTransform();
    // Without a flow before, only the viewer for the side after is shown. Both viewers get the
    // same reset function.
    return (
        <div className="changes-viewers">
            {flowBefore && (
                <FlowViewer
                    flow={flowBefore}
                    transform={transformBefore}
                    title={`BEFORE / ${getHashLabel(revisionBefore?.hash)}`}
                    legend
                    changedObjects={changedBeforeObjects}
                    selectedObject={selectedFlowObjectBefore}
                    resetTransform={resetTransform}
                />
            )}
            <FlowViewer
                flow={flowAfter}
                transform={transformAfter}
                title={`AFTER / ${getHashLabel(revisionAfter!.hash)}`}
                changedObjects={changedAfterObjects}
                selectedObject={selectedFlowObjectAfter}
                resetTransform={resetTransform}
            />
        </div>
    );
});
