/*
 * Shows sample flow steps and widgets in the gallery, drawn by the same views that draw them in a
 * flow. The imports without names register the component classes and views, which has to happen
 * before the project is loaded and drawn. One store and one project, made when the module loads,
 * serve both states; each state picks a page of the project by its index.
 */
import { DataContext } from '../../flow/common/data-context.ts';
import '../../flow/common/register-flow-language.ts';
import { ComponentContent } from '../../pages/browser/views/component-content.tsx';
import type { Component } from '../../pages/common/components/component.ts';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import '../../pages/common/register-pages.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { addToGallery } from '../../ui/browser/gallery/gallery.ts';
import '../../widgets/browser/register-views.ts';
import '../../widgets/common/register-widgets.ts';
import '../common/register-actions.ts';
import './comment.tsx';
import './labels.tsx';

const store = ProjectStore.create({ type: 'project-editor' });

/**
 * Makes the stored form of an action: 'Delay' becomes 'DelayActionComponent'. The rest is spread
 * last, so the width of 300 given for the comment replaces the 0.
 */
const action = (type: string, left: number, top: number, rest = {}) => ({ type: `${type}ActionComponent`, left, top, width: 0, height: 0, ...rest });
/**
 * Every text widget has the same size of 140 by 32, unless the rest says otherwise.
 */
const text = (left: number, top: number, rest: object) => ({ type: 'TextDashboardWidget', left, top, width: 140, height: 32, ...rest });

/**
 * The order of the pages matters: the states below ask for index 0, the actions, and index 1, the
 * widgets.
 */
const project = loadProject(store, {
    settings: { general: { projectType: 'dashboard' }, build: {} },
    variables: { globalVariables: [{ name: 'speed', type: 'float', defaultValue: '0' }], structures: [], enums: [] },
    userPages: [
        {
            name: 'Actions',
            components: [
                action('Start', 20, 20),
                action('Delay', 140, 20, { milliseconds: '500' }),
                action('SetVariable', 280, 20, { entries: [{ variable: 'speed', value: 'speed + 0.5' }, { variable: 'count', value: '0' }] }),
                action('Log', 540, 20, { value: 'value', customInputs: [{ name: 'value', type: 'string' }], catchError: true }),
                action('Loop', 20, 120, { variable: 'i', from: '0', to: '9', step: '1', version: 1 }),
                action('IsTrue', 280, 120, { value: 'speed > 3' }),
                action('Comment', 20, 190, { width: 300, description: 'Speed', text: '<div>Set by the <strong>slider</strong>.<br>In metres a second.</div>' }),
                action('LabelOut', 420, 120, { label: 'too fast' }),
                action('LabelIn', 420, 160, { label: 'too fast' }),
                { type: 'FancyActionComponent', left: 540, top: 120 }
            ],
            connectionLines: []
        },
        {
            name: 'Widgets',
            components: [
                text(20, 20, { data: '"12.5 V"' }),
                text(190, 20, { data: 'speed + 1', customInputs: [{ name: 'unit', type: 'string' }] }),
                text(360, 20, { name: 'Title', data: 'speed', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }], outputWidgetHandle: true }),
                text(530, 20, {})
            ],
            connectionLines: []
        }
    ]
});
// The components belong to this store from here on, before any state is drawn.
store.setProject(project, undefined);

/**
 * The height must be given, because components that are positioned absolutely don't stretch their
 * parent.
 */
function Flow({ index, height }: { index: number; height: number }) {
    const flow = project.userPages[index]!;
    // Only these four fields exist; the cast hides that from the type checker. A view that reads
    // another one gets undefined. So the comment finds neither a flow state nor an active runtime,
    // and can be edited here.
    const flowContext = { projectStore: store, flow, frontFace: false, dataContext: new DataContext(project) } as unknown as FlowContext;
    return (
        <div style={{ position: 'relative', height, background: 'var(--canvas)' }}>
            {flow.components.map(component => (
                <Enclosure key={component.objID} component={component} flowContext={flowContext} />
            ))}
        </div>
    );
}

/**
 * Puts a component at its own place, relative to the box that Flow draws.
 */
function Enclosure({ component, flowContext }: { component: Component; flowContext: FlowContext }) {
    const { left, top, width, height } = component;
    // Components that size themselves in both directions get no size, since their stored width and
    // height may be 0, as for most actions above. The others get their stored size and an outline
    // that shows it.
    const size = component.autoSize === 'both' ? {} : { width, height, outline: '1px solid var(--node-border)' };
    return (
        <div className={component.getClassName(flowContext)} style={{ position: 'absolute', left, top, ...size }}>
            <ComponentContent component={component} flowContext={flowContext} width={width} height={height} />
        </div>
    );
}

// The four widgets on page 1 follow the order in this title, from left to right.
addToGallery({
    title: 'Components',
    states: {
        'Steps of a flow': () => <Flow index={0} height={220} />,
        'Widgets in the editor: a text, an expression without a value, a name, and nothing': () => <Flow index={1} height={80} />
    }
});
