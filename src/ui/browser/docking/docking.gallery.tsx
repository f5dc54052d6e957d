import { Actions, DockLocation, type IJsonModel } from 'flexlayout-react';
import { useState } from 'react';
import { Button } from '../action/button.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { DockingLayoutContainer } from './docking-layout-container.tsx';
import { layoutFromJson } from './layout-json.ts';

const tab = (name: string, icon?: string) => ({ type: 'tab', id: name, name, component: name, icon, enableClose: false });

const json: IJsonModel = {
    global: { borderEnableAutoHide: true, tabEnableRename: false },
    borders: [
        { type: 'border', location: 'top', children: [] },
        { type: 'border', location: 'right', size: 240, selected: 0, children: [tab('Styles', 'material:format_color_fill'), tab('Fonts', 'material:font_download')] },
        { type: 'border', location: 'bottom', children: [tab('Checks'), tab('Output'), tab('Search')] }
    ],
    layout: {
        type: 'row',
        children: [
            { type: 'tabset', weight: 25, children: [tab('Pages', 'svg:pages'), tab('Variables')] },
            {
                type: 'tabset',
                id: 'EDITORS',
                weight: 75,
                children: [
                    { type: 'tab', id: 'main', name: 'Main page', component: 'editor', config: { permanent: true } },
                    { type: 'tab', id: 'second', name: 'Second page', component: 'editor', config: { permanent: false } }
                ]
            }
        ]
    }
};

function Layout() {
    const [model] = useState(() => layoutFromJson(json));
    const [added, setAdded] = useState(0);
    return (
        <>
            <div className="gallery-row">
                <Button
                    onClick={() => {
                        model.doAction(
                            Actions.addTab({ type: 'tab', name: `Added ${added + 1}`, component: 'editor' }, 'EDITORS', DockLocation.CENTER, 0, true)
                        );
                        setAdded(added + 1);
                    }}
                >
                    Add a tab
                </Button>
                <Button onClick={() => model.doAction(Actions.renameTab('main', 'Start page'))}>Rename a tab</Button>
            </div>
            <div style={{ display: 'flex', height: 380, border: '1px solid var(--border)' }}>
                <DockingLayoutContainer
                    model={model}
                    factory={node => <div style={{ padding: 'var(--space-3)' }}>{node.getName()}</div>}
                    onRenderTab={(node, values) => {
                        if (node.getConfig()?.permanent === false) values.content = <i>{node.getName()}</i>;
                    }}
                />
            </div>
        </>
    );
}

addToGallery({ title: 'Docking layouts', states: { 'Tab sets and borders; an empty border hides': Layout } });
