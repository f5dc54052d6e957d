/*
 * Checks what the palette offers for different project types, how entries are grouped and
 * searched, and how type names are shortened for display. `paletteOf` opens a project, adds an
 * imported action class, and passes the entries for widgets and actions through `getGroups`, so
 * filtering by class and by search are tested together.
 */
import { beforeAll, expect, test } from 'vitest';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { createActionComponentClass } from '../actions/define-actions.ts';
import { getComponentName } from '../components/component-names.ts';
import { openPage } from '../testing/open-page.ts';
import { Widget } from '../widgets/widget.ts';
import { getAllComponentClasses, getComponentGroupDisplayName, getComponentVisualData, getGroups, type PaletteEntry } from './component-palette.ts';

/**
 * Its `flowComponentId` keeps it in firmware projects with flows, where classes without one drop
 * out.
 */
class KnobWidget extends Widget {
    static override classInfo: ClassInfo<KnobWidget> = makeDerivedClassInfo(Widget.classInfo, {
        flowComponentId: 99,
        componentPaletteGroupName: '!1Input',
        // `getGroups` drops an entry only when this gives `false`. That is why a search for
        // "widget" in an LVGL project doesn't list this class, though its name matches.
        enabledInComponentPalette: projectType => projectType !== 'lvgl',
        componentHeaderColor: '#000000'
    });
}
// The palette finds classes through the registry, so this must happen before the first test asks
// for entries.
beforeAll(() => registerClass('KnobWidget', KnobWidget));

const page = (name: string) => ({ name, isUsedAsUserWidget: true, width: 30, height: 20 });

function paletteOf(projectType: string, flowSupport: boolean, search?: string) {
    // `plain` lacks the `isUsedAsUserWidget` flag and must not be offered: the flag decides, not
    // the list it stands in.
    const { store } = openPage({}, { projectType, flowSupport, userWidgets: [page('b'), page('A2'), { name: 'plain' }] });
    const { className, actionComponentClass } = createActionComponentClass({ name: 'Read' }, 'tools/Read');
    store.importedActionComponentClasses.set(className, actionComponentClass);
    const entries = ['Widget', 'ActionComponent'].flatMap(name => getAllComponentClasses(store, findClass(name)!));
    return { store, groups: getGroups(entries, store, search) };
}

const names = (entries: PaletteEntry[] = []) => entries.map(({ name, displayName }) => displayName ?? name);

test('a palette offers what the project can run, in groups', () => {
    const { store, groups } = paletteOf('dashboard', true);
    // `toEqual` ignores the order of the keys but not that within each list, so A2 before b shows
    // that user widgets are sorted; the project names b first.
    expect(Object.fromEntries([...groups].map(([key, entries]) => [key, names(entries)]))).toEqual({
        '!1Basic': ['PlainWidget', 'ContainerWidget', 'SelectWidget', 'ListWidget'],
        '!1Input': ['KnobWidget'],
        '!4Tests': ['Probe'],
        '!6tools': ['tools/Read'],
        '!7User Widgets': ['A2', 'b']
    });
    const [userWidget] = groups.get('!7User Widgets')!;
    expect(userWidget).toMatchObject({ id: 'UserWidgetWidget<A2>', props: { userWidgetPageName: 'A2', width: 30, height: 20 } });
    // The label comes from the class name, as the entry has no display name. White is the more
    // readable of the two candidate text colours on black.
    expect(getComponentVisualData(groups.get('!1Input')![0]!, store)).toEqual({
        icon: undefined,
        label: 'Knob',
        titleStyle: { backgroundColor: '#000000', color: '#fff' }
    });
    expect(getComponentGroupDisplayName('!6tools')).toBe('tools');
});

// Firmware with flows keeps classes that have a flow id, plus user widgets. Without flows that
// condition falls away, and "pla" matches `PlainWidget` regardless of case. LVGL accepts widgets
// without an id.
test.each([
    ['firmware', true, undefined, ['KnobWidget', 'A2', 'b']],
    ['firmware', false, 'pla', ['PlainWidget']],
    ['lvgl', true, 'widget', ['PlainWidget', 'ContainerWidget', 'SelectWidget', 'ListWidget']]
])('%s projects, flows %s, searched for %s: %j', (projectType, flowSupport, search, expected) => {
    const { groups } = paletteOf(projectType, flowSupport, search);
    expect(names([...groups.values()].flat())).toEqual(expected);
});

// Prefixes and suffixes are cut, but `LVGLActionComponent` keeps its prefix, and a name with a
// slash keeps the part behind it.
test.each([
    ['LVGLButtonWidget', 'Button'],
    ['LVGLActionComponent', 'LVGL'],
    ['NumberInputDashboardWidget', 'NumberInput'],
    ['GaugeEmbeddedWidget', 'Gauge'],
    ['DelayActionComponent', 'Delay'],
    ['tools/Read', 'Read']
])('%s is called %s', (type, name) => expect(getComponentName(type)).toBe(name));
