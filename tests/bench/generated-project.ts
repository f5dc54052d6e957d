import '../../src/flow/common/register-flow-language.ts';
import '../../src/pages/common/register-pages.ts';
import type { JsonObject } from '../../src/project/common/model/class-info.ts';
import '../../src/widgets/common/register-widgets.ts';

const WIDGETS = 125;

/** The objects of a page: its widgets with their styles, event handlers and inputs, the lines between them, and the page itself. */
export const OBJECTS_OF_A_PAGE = 5 * WIDGETS;

/** Of the widgets of a page, those that use this style; all others have the default one. */
export const RARE_STYLE = 'rare';
const WITH_RARE_STYLE = 5;

/** The text of a dashboard whose pages are full of widgets, each joined to the next by a line. */
export function generateProject(pages: number): string {
    const general = { objID: crypto.randomUUID(), projectType: 'dashboard', projectVersion: 'v3' };
    const userPages = Array.from({ length: pages }, (_, number) => generatePage(number));
    const styles = ['default', RARE_STYLE].map(name => ({ objID: crypto.randomUUID(), name, conditionalStyles: [], childStyles: [], borderColor: '#000000' }));
    return JSON.stringify({ settings: { general }, userPages, styles }, undefined, 2);
}

function generatePage(page: number): JsonObject {
    const components = Array.from({ length: WIDGETS }, (_, i) => generateWidget(`widget_${page}_${i}`, i));
    return {
        objID: crypto.randomUUID(),
        name: `Page ${page}`,
        left: 0,
        top: 0,
        width: 1280,
        height: 800,
        components,
        connectionLines: components.slice(1).map((target, i) => ({
            objID: crypto.randomUUID(),
            source: components[i]!.objID,
            output: 'CLICKED',
            target: target.objID,
            input: 'value'
        })),
        localVariables: [],
        componentGroups: [],
        userProperties: []
    };
}

function generateWidget(name: string, number: number): JsonObject {
    return {
        objID: crypto.randomUUID(),
        type: 'TextDashboardWidget',
        name,
        left: number * 8,
        top: number * 4,
        width: 160,
        height: 32,
        customInputs: [{ objID: crypto.randomUUID(), name: 'value', type: 'any' }],
        customOutputs: [],
        resizing: { pinToEdge: 5, fixSize: 3 },
        data: `"The text of ${name}: " + String.format("%g", ${number})`,
        visible: `${number} > 0`,
        style: {
            objID: crypto.randomUUID(),
            useStyle: number < WITH_RARE_STYLE ? RARE_STYLE : 'default',
            alignHorizontal: 'center',
            alignVertical: 'center',
            backgroundColor: '#1d7a46',
            color: '#ffffff',
            fontFamily: 'Inter',
            fontSize: '14',
            borderRadius: '4',
            paddingRect: '4 8 4 8'
        },
        timeline: [],
        eventHandlers: [{ objID: crypto.randomUUID(), eventName: 'CLICKED', handlerType: 'flow' }]
    };
}
