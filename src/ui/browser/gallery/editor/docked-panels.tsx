/*
 * Shows a window of dockable panels and keeps its arrangement in the view state. The json
 * describes the built-in arrangement, where each tab names a component, and VIEWS turns that name
 * into content when the container asks its factory for a node. PanelLayouts owns the live model:
 * it is loaded when DockedPanels first renders, and saved under the same key whenever the
 * container reports a change.
 */
import type { IJsonModel, Model, TabNode } from 'flexlayout-react';
import { type ReactNode, useState } from 'react';
import { isRecord } from '../../../../base/common/is-record.ts';
import { CodeEditor } from '../../code-editor/code-editor.tsx';
import { AbstractLayoutModels, GLOBAL_OPTIONS } from '../../docking/abstract-layout-models.ts';
import { DockingLayoutContainer } from '../../docking/docking-layout-container.tsx';
import { List, ListItem } from '../../list/list.tsx';
import { Table } from '../../table/table.tsx';
import { readViewState, writeViewState } from '../../view-state.ts';
import { ProjectTree } from './project-tree.tsx';
import { PropertyGrid } from './property-grid.tsx';

/**
 * The name doubles as the tab's id, so no two tabs in the layout may share one. Only tabs with the
 * code component can be closed, as documents can; the tool panels stay.
 */
const tab = (name: string, component: string, icon?: string) => ({ type: 'tab', id: name, name, component, icon, enableClose: component === 'code' });

/**
 * Weights are shares among siblings: the three columns take 22, 52 and 26 of 100. A row within a
 * row runs the other way, so the first column stacks its two tabsets 60 to 40.
 */
const json: IJsonModel = {
    global: GLOBAL_OPTIONS,
    borders: [
        { type: 'border', location: 'right', children: [tab('Styles', 'list', 'material:format_color_fill'), tab('Fonts', 'list', 'material:font_download')] },
        { type: 'border', location: 'bottom', size: 150, selected: 0, children: [tab('Checks', 'list', 'material:error'), tab('Output', 'list'), tab('Search', 'list')] }
    ],
    layout: {
        type: 'row',
        children: [
            {
                type: 'row',
                weight: 22,
                children: [
                    { type: 'tabset', weight: 60, children: [tab('Pages', 'tree'), tab('User Widgets', 'list'), tab('User Actions', 'list')] },
                    { type: 'tabset', weight: 40, children: [tab('Variables', 'table')] }
                ]
            },
            { type: 'tabset', weight: 52, active: true, children: [tab('Control panel', 'code', 'svg:page'), tab('Apply limits', 'code', 'material:code')] },
            { type: 'tabset', weight: 26, children: [tab('Properties', 'properties')] }
        ]
    }
};

const KEY = 'gallery/docked-panels';

/** Stored at each change, and read at the next start. */
class PanelLayouts extends AbstractLayoutModels {
    panels!: Model;
    protected readonly models = [{ name: 'panels', version: 1, json, get: () => this.panels, set: (model: Model) => void (this.panels = model) }];

    /**
     * Field initializers run only after super() has returned, so models doesn't exist while the
     * base constructor runs. That is why loading is started here.
     */
    constructor() {
        super();
        this.load(readViewState(KEY, isRecord, {}));
    }
}

function Script() {
    const [text, setText] = useState('// Sets both limits.\nlet level = 5;\nawait supply.command(`VOLT ${level}`);\n');
    return <CodeEditor value={text} onChange={setText} mode="javascript" label="Script" />;
}

/**
 * Several tabs use this component, and each mounted one has a selection of its own. A name serves
 * as the node's id too, so the id that comes back can be stored as it is.
 */
function Entries() {
    const [selected, select] = useState('Lamp');
    const names = ['Button', 'Gauge', 'Lamp', 'Slider', 'Switch', 'Text'];
    return (
        <List
            label="Entries"
            nodes={names.map(name => ({ id: name, text: name, selected: name === selected }))}
            renderNode={({ text }) => <ListItem label={text} leftIcon="material:widgets" leftIconSize={16} />}
            selectNode={node => select(node.id)}
        />
    );
}

const COLUMNS = ['name', 'type'].map(name => ({ name, title: name === 'name' ? 'Name' : 'Type', sortEnabled: true }));
/**
 * The types go round by index: the ids 0, 1 and 2 get object, double and boolean, and id 3 starts
 * again with object.
 */
const VARIABLES = ['bench_supply', 'set_voltage', 'current_limit', 'measured_voltage', 'on'].map((name, id) => ({ id, name, type: ['object', 'double', 'boolean'][id % 3] }));

/**
 * The keys must cover each component that a tab names, since the factory calls the entry without a
 * check.
 */
const VIEWS: Record<string, () => ReactNode> = {
    tree: () => <ProjectTree />,
    properties: () => <PropertyGrid />,
    code: () => <Script />,
    list: () => <Entries />,
    table: () => <Table label="Variables" columns={COLUMNS} rows={VARIABLES} persistId="gallery/variables" defaultSortColumn="name" />
};

/** A window of panels that the user arranges, as an editor has it. */
export function DockedPanels() {
    // The initializer function runs once per mount, so later renders neither read the view state
    // again nor replace the model that the user has rearranged.
    const [layouts] = useState(() => new PanelLayouts());
    return (
        <div style={{ display: 'flex', height: 620, fontSize: 'var(--text-s)', border: '1px solid var(--border)' }}>
            <DockingLayoutContainer
                model={layouts.panels}
                factory={(node: TabNode) => VIEWS[node.getComponent()!]!()}
                onModelChange={() => writeViewState(KEY, layouts.save())}
            />
        </div>
    );
}
