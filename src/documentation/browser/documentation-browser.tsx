/*
 * Shows the documentation of components in a floating panel: a toolbar, a searchable tree and the
 * page of the selected component. The panes don't talk to each other but share the model: the
 * toolbar and the tree change it in actions, and the observers that read it render again. A flag
 * in the model tells whether the panel is open, so that asking again brings back the one that is
 * there.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Button } from '../../ui/browser/action/button.tsx';
import { CountBadge } from '../../ui/browser/badge/badge.tsx';
import type { FloatingPanel } from '../../ui/browser/dialog/floating-panel.ts';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { DockingLayoutContainer } from '../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState, nothingCalled } from '../../ui/browser/empty-state/empty-state.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { Checkbox } from '../../ui/browser/property/check-controls.tsx';
import { SearchInput } from '../../ui/browser/property/search-input.tsx';
import { Tree } from '../../ui/browser/tree/tree.tsx';
import type { DocCounters } from '../common/component-info.ts';
import { ComponentContent } from './component-help.tsx';
import { generateHTMLFilesForAllComponents } from './generate-html.tsx';
import { generateMarkdownFilesForAllComponents } from './generate-markdown.ts';
import { generateODTFilesForAllComponents } from './generate-odt.ts';
import { getDocumentationLayout } from './layout.ts';
import { getModel, isDev, type Model } from './model.ts';
import { buildTree } from './tree.tsx';
import './documentation-browser.css';

/**
 * Stays set after the panel has closed; whether it is open is known only from
 * `documentationBrowserClosed`.
 */
let panel: FloatingPanel | undefined;

/** Explains the components in a panel over the window; there is one. */
export function showDocumentationBrowser(): void {
    const model = getModel();
    // Still open, perhaps folded or behind others: no second panel is made.
    if (!model.documentationBrowserClosed) return panel?.comeBack();
    [panel] = showDialog(<DocumentationBrowser model={model} />, {
        floatingPanel: {
            id: 'documentation-browser',
            title: 'Components Documentation Browser',
            width: innerWidth - 100,
            height: innerHeight - 100,
            modeless: true,
            controls: ['fold', 'maximize', 'close'],
            // Without this the next call would try to bring back a closed panel instead of making
            // a new one.
            onclosed: () => (model.documentationBrowserClosed = true)
        }
    });
    // Set only once the dialog has been made: if that throws, the model still says closed and the
    // next call tries again.
    model.documentationBrowserClosed = false;
}

export const DocumentationBrowser = observer(function DocumentationBrowser({ model }: { model: Model }) {
    // Asked before `loading`, so that a failure shows even if loading was never marked as
    // finished.
    if (model.problem) return <EmptyState icon="material:error" text={`The documentation can't be shown: ${model.problem}`} />;
    if (model.loading)
        return (
            <div className="documentation-loading">
                <Loader size={48} />
            </div>
        );
    return (
        <div className="documentation">
            <Toolbar model={model} />
            <div className="documentation-panes">
                <DockingLayoutContainer
                    model={getDocumentationLayout()}
                    factory={node => {
                        // These names are the link to the layout: a tab whose component is called
                        // anything else stays empty.
                        const name = node.getComponent();
                        return name === 'TOC' ? <TOC model={model} /> : name === 'Content' ? <Content model={model} /> : null;
                    }}
                />
            </div>
        </div>
    );
});

const Toolbar = observer(function Toolbar({ model }: { model: Model }) {
    // Takes the option first and returns the handler for its checkbox. Both changes are in one
    // action, so observers don't render the new grouping with the old selection.
    const setOption = (option: 'groupByProjectType' | 'showGroups') => (isOn: boolean) =>
        runInAction(() => {
            model[option] = isOn;
            // Grouping builds another tree, so the selection is dropped and the content pane goes
            // back to its hint.
            model.selectedNode = undefined;
        });
    // The counters and the generators of files are only for development.
    return (
        <div className="documentation-toolbar">
            <Checkbox checked={model.groupByProjectType} onChange={setOption('groupByProjectType')}>
                Group by project type
            </Checkbox>
            <Checkbox checked={model.showGroups} onChange={setOption('showGroups')}>
                Group by component groups
            </Checkbox>
            {isDev() && (
                <>
                    <Statistic title="Actions" counters={model.actionDocCounters} />
                    <Statistic title="Widgets" counters={model.widgetDocCounters} />
                    <div className="documentation-generators">
                        <Button size="small" onClick={() => void generateMarkdownFilesForAllComponents(model)}>
                            Generate Markdown Files
                        </Button>
                        <Button size="small" onClick={() => void generateHTMLFilesForAllComponents(model)}>
                            Generate HTML Files
                        </Button>
                        <Button size="small" onClick={() => void generateODTFilesForAllComponents(model)}>
                            Generate ODT Files
                        </Button>
                    </div>
                </>
            )}
        </div>
    );
});

/**
 * What is neither complete nor a draft counts as missing: of 40 components with 25 complete and 5
 * drafts, 10 are. This holds only while no component is counted as both.
 */
const Statistic = ({ title, counters: { total, drafts, completed } }: { title: string; counters: DocCounters }) => (
    <span className="documentation-statistic">
        {title}
        <CountBadge count={total - completed - drafts} look="danger" title="With missing texts" hideZero />
        <CountBadge count={drafts} look="warning" title="With drafts" hideZero />
        <CountBadge count={completed} look="good" title="Complete" hideZero />
    </span>
);

const TOC = observer(function TOC({ model }: { model: Model }) {
    // Typing, the clear button and the offer in an empty result all go through here.
    const search = (text: string) => runInAction(() => (model.searchText = text));
    // Runs once after mounting. Focus moves only when it is on the panel itself, so it isn't taken
    // from a control that already has it.
    useEffect(() => {
        // Whoever has asked for help types what he looks for.
        if (document.activeElement === panel?.element) panel?.focusContent();
    }, []);
    // The tree is built during rendering, so observable state that `buildTree` reads, such as the
    // search text, makes it anew when it changes.
    return (
        <div className="documentation-toc">
            <div className="documentation-search" data-first-focus>
                <SearchInput searchText={model.searchText} onChange={event => search(event.currentTarget.value)} onClear={() => search('')} />
            </div>
            <div className="documentation-tree">
                <Tree
                    label="Components"
                    rootNode={buildTree(model)}
                    showOnlyChildren
                    rowPadding={18}
                    selectNode={({ data }) => runInAction(() => (model.selectedNode = data))}
                    empty={nothingCalled(model.searchText, () => search(''))}
                />
            </div>
        </div>
    );
});

/**
 * `selectedNode` is taken out of the model in the parameter list, which is still within the
 * observed render, so a new selection is noticed.
 */
const Content = observer(function Content({ model: { selectedNode } }: { model: Model }) {
    // Covers no selection as well as nodes of the tree that aren't components, such as groups;
    // past this line `componentInfo` is there.
    if (selectedNode?.kind !== 'component') return <EmptyState text="Select a widget or an action to see what it does." />;
    return (
        // Another component begins at its top, with its first group open.
        <div key={selectedNode.id} className="documentation-page" tabIndex={0}>
            <ComponentContent componentInfo={selectedNode.componentInfo} generateHTML={false} />
        </div>
    );
});
