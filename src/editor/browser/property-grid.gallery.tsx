/*
 * Shows the property grid in the gallery, with different objects, widths and sizes of selection.
 * The imports that register actions, flow language, pages and widgets run before the body of this
 * module, which loads a small project as it starts. The fixed states pick objects out of that
 * project. The state with many objects builds a project of its own, and only when it is shown.
 */
import { useState } from 'react';
import '../../actions/common/register-actions.ts';
import '../../flow/common/register-flow-language.ts';
import '../../pages/common/register-pages.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { addToGallery } from '../../ui/browser/gallery/gallery.ts';
import '../../widgets/common/register-widgets.ts';
import { PropertyGrid } from './grid/property-grid.tsx';
import './all-property-editors.ts';

/**
 * Has to exist first: loading takes the store that the project will belong to, and the project is
 * set in it afterwards.
 */
const store = ProjectStore.create({ type: 'project-editor' });

/**
 * The first two components are of one type and differ in some values, such as the text and the
 * left side, while the top, the size and the style they use are equal. So a selection of both has
 * shared and mixed values. The third is of another type and has no size here.
 */
const project = loadProject(store, {
    settings: { general: { projectType: 'dashboard' }, build: {} },
    variables: {
        globalVariables: [
            { name: 'set_voltage', type: 'float', defaultValue: '0' },
            { name: 'point', type: 'struct:Point', defaultValue: '{ x: 1, y: 2 }' }
        ],
        structures: [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'y', type: 'integer' }] }],
        enums: []
    },
    colors: [{ objID: 'c1', name: 'accent' }, { objID: 'c2', name: 'ground' }],
    themes: [{ objID: 't1', name: 'Light', colors: ['#1f5fd0', '#ffffff'] }, { objID: 't2', name: 'Dark', colors: ['#78a9ff', '#1e2227'] }],
    styles: [{ name: 'button', fontFamily: 'Inter', fontSize: '12', alignHorizontal: 'center', borderRadius: '4' }],
    actions: [{ name: 'Save', components: [], connectionLines: [] }],
    userPages: [
        {
            name: 'Control panel',
            width: 480,
            height: 272,
            components: [
                {
                    type: 'ButtonDashboardWidget',
                    left: 320,
                    top: 344,
                    width: 96,
                    height: 40,
                    data: '"Output on"',
                    enabled: 'set_voltage > 0 && armd',
                    style: { useStyle: 'button', color: '#ffffff', backgroundColor: '#1d7a46', blink: true },
                    customInputs: [{ name: 'voltage', type: 'float' }, { name: 'place', type: 'struct:Point' }],
                    eventHandlers: [{ eventName: 'CLICKED', handlerType: 'action', action: 'Save' }]
                },
                { type: 'ButtonDashboardWidget', left: 20, top: 344, width: 96, height: 40, data: '"Apply"', style: { useStyle: 'button', padding: '4' } },
                { type: 'LogActionComponent', left: 20, top: 20, value: 'set_voltage' }
            ],
            connectionLines: []
        }
    ]
});
store.setProject(project, undefined);
/**
 * The states below address its components by their index: 0 and 1 are the buttons, 2 is the step
 * of a flow.
 */
const [page] = project.userPages;

/**
 * Draws the same selection once for each width, side by side. The widths are the React keys, so
 * they must differ from each other.
 */
const AtWidths = ({ components, widths = [240, 312, 400] }: { components: number[]; widths?: number[] }) => (
    <div style={{ display: 'flex', alignItems: 'flex-start', gap: 16 }}>
        {widths.map(width => (
            <div key={width} style={{ width, border: '1px solid var(--border)' }}>
                <PropertyGrid objects={components.map(index => page!.components[index]!)} />
            </div>
        ))}
    </div>
);

/** As in the properties panel: one selection after the other in the same place. */
const Selections = () => {
    // Starts empty, so the grid is first rendered without objects and is then filled in place.
    const [chosen, setChosen] = useState<readonly QelObject[]>([]);
    // The initialiser runs when the state is mounted, not at each render. Building a thousand
    // components again with every click would cost time, and would also replace the objects that
    // are selected.
    const [many] = useState(() => {
        const button = { type: 'ButtonDashboardWidget', left: 0, top: 0, width: 80, height: 40, data: '"Apply"', style: { useStyle: 'button', color: '#ffffff' } };
        // Each component gets a copy, nested style included, so that no two are loaded from the
        // same data object.
        const components = Array.from({ length: 1000 }, () => structuredClone(button));
        // Hides the store of the module on purpose of scope: the thousand components belong to
        // this one, and the small project stays as it is.
        const store = ProjectStore.create({ type: 'project-editor' });
        const settings = { general: { projectType: 'dashboard' }, build: {} };
        store.setProject(loadProject(store, { settings, userPages: [{ name: 'Many', components, connectionLines: [] }] }), undefined);
        return store.project!.userPages[0]!.components;
    });
    // The number 2 is only a marker: its button is labelled "Another" and selects the eighth
    // component alone. After "1", which selects the first, this changes the object but not the
    // number of objects or the values that were loaded. The other buttons take that many from the
    // start of the list.
    return (
        <div style={{ width: 312, height: 300, overflow: 'auto' }}>
            {[1, 2, 200, 1000].map(count => (
                <button key={count} type="button" className="button" onClick={() => setChosen(count === 2 ? [many[7]!] : many.slice(0, count))}>
                    {count === 2 ? 'Another' : count}
                </button>
            ))}
            <PropertyGrid objects={chosen} />
        </div>
    );
};

// The component itself is the state, so its hooks keep the chosen objects between clicks.
addToGallery({ title: 'Properties of many objects', states: { Selections } });

// Objects of one type, of mixed types, and some that are no components at all. The mixed selection
// is shown at a single width.
addToGallery({
    title: 'Properties of objects',
    states: {
        'One widget': () => <AtWidths components={[0]} />,
        'Two widgets': () => <AtWidths components={[0, 1]} />,
        'A widget and a step of a flow': () => <AtWidths components={[0, 2]} widths={[312]} />,
        'A page, a style, the settings': () => (
            <div style={{ display: 'flex', alignItems: 'flex-start', gap: 16 }}>
                {[page!, project.styles![0]!, project.settings.general].map(object => (
                    <div key={object.objID} style={{ width: 312, border: '1px solid var(--border)' }}>
                        <PropertyGrid objects={[object]} />
                    </div>
                ))}
            </div>
        )
    }
});
