import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../lvgl-widgets/common/register-lvgl-widgets.ts';
import '../../../pages/common/register-pages.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { checkBuild } from '../project-build.ts';

const named = (...names: string[]) => names.map(name => ({ name }));
const style = (name: string, childStyles: object[] = []) => ({ name, forWidgetType: 'LVGLLabelWidget', childStyles, definition: {} });

test('styles, fonts and images that nothing names are told, however they can be named', async () => {
    const label = {
        ...{ type: 'LVGLLabelWidget', left: 0, top: 0, width: 9, height: 9, text: 'a', useStyle: 'inner' },
        localStyles: { definition: { MAIN: { DEFAULT: { text_font: 'local' } } } }
    };
    const steps = describeFlow({ start: 'Start', log: { type: 'Log', value: '"found by " + "text"' } }, ['start -> log']);
    const project = openProject({
        settings: { general: { projectType: 'lvgl', flowSupport: true }, build: { files: [{ fileName: 'a.h', template: '' }] } },
        userPages: [{ name: 'Main', components: [label, ...steps.components], connectionLines: steps.connectionLines }],
        lvglStyles: { styles: [style('outer', [style('inner')]), style('idle')], defaultStyles: {} },
        fonts: [{ ...named('local')[0], lvglFallbackFont: 'ui_font_further' }, ...named('further', 'idle')],
        bitmaps: named('text', 'idle')
    });
    await checkBuild(getProjectStore(project));
    const texts = getOutput(project).map(({ text }) => text);
    expect(texts.filter(text => text.startsWith('Unused'))).toEqual(['Unused style: idle', 'Unused font: idle', 'Unused bitmap: idle']);
});
