/*
 * Turns short descriptions of flows into the JSON of a lite project, and builds one sample project
 * of twelve pages and four actions with it. A page first gets its button to the following page
 * from linked, then makeLiteProject passes it, like each action, to makeFlow, which has
 * describeFlow lay out components and connection lines and then makes their ids unique. What isn't
 * a flow comes from the template or from the caller, who wins. The sample is a constant of the
 * module, so the template is read as soon as the module is imported, relative to the working
 * directory.
 */
import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';

type Json = Record<string, unknown>;

/** Widgets and actions by their ids, and the lines between them. */
interface FlowParts {
    /**
     * The key is the id that lines refer to, and the type is written without its ending: 'Text'
     * becomes 'TextWidget' in makeFlow. Widgets nested in another widget don't pass through there,
     * so they have to bring the full type, an objID and a place of their own, as those in the
     * pages Choices and Boxes do.
     */
    widgets?: Record<string, { type: string; [property: string]: unknown }>;
    /**
     * These share one set of ids with the widgets of the flow, because both end up in a single
     * object: an action with the id of a widget would replace it. Their types are passed on as
     * written, without an ending.
     */
    actions?: Record<string, { type: string; [property: string]: unknown }>;
    /**
     * Each is 'source -> target', where the source may name an output and the target an input
     * after a dot: 'loop.done -> log' leaves by the output done, and 'wait -> loop.next' enters by
     * the input next.
     */
    lines?: string[];
}

/**
 * The name is required since it becomes part of each id in the flow. Whatever else is given, such
 * as localVariables or userProperties, goes into the finished flow as it is.
 */
type FlowJson = FlowParts & Json & { name: string };

/**
 * Defaults for a widget, to be spread before its own properties. Spreading copies just the outer
 * object, so the two empty arrays are the same ones wherever this is used: replace them in a
 * widget that needs inputs or outputs, and don't push into them.
 */
const place = { left: 0, top: 0, width: 60, height: 16, customInputs: [], customOutputs: [] };

/**
 * Used for pages and actions alike. All parts but the name may be absent: the native action beep
 * has neither widgets, actions nor lines, and so becomes a flow made from an empty object and an
 * empty list.
 */
function makeFlow({ name, widgets = {}, actions = {}, lines = [], ...others }: FlowJson): Json {
    // The order matters: a widget's own values override the defaults, and the type comes last so
    // that the one with the ending replaces the short one. Thus text('title', 0) becomes a
    // TextWidget with left 0, top 0, width 128 and, from the defaults, height 16.
    const placed = Object.entries(widgets).map(([id, widget]) => [id, { ...place, ...widget, type: `${widget.type}Widget` }]);
    // Widgets are put in before actions. The components and lines are taken out of the result
    // because their ids are still to be changed, while the rest is carried over untouched.
    const { components, connectionLines, ...rest } = describeFlow({ ...Object.fromEntries(placed), ...actions }, lines);
    // Several flows have the same ids.
    const own = (id: string) => `${name} ${id}`;
    // The name and size override what describeFlow gave, and the caller's other properties
    // override those in turn. Ids must change in components and lines together, or the lines would
    // lose their ends: in the page Texts, 'next.CLICKED -> show' gets the source 'Texts next' and
    // the target 'Texts show', while the output stays CLICKED. The ids of nested widgets, such as
    // 'box-area', are not prefixed here, so they have to differ throughout the project by
    // themselves.
    return {
        ...{ ...rest, name, left: 0, top: 0, width: 128, height: 64, ...others },
        components: components.map(component => ({ ...component, objID: own(component.objID) })),
        connectionLines: connectionLines.map(({ objID, source, output, target, input }) => ({ objID: own(objID), source: own(source), output, target: own(target), input }))
    };
}

/** A project with the font and the styles of the template. */
export function makeLiteProject({ pages, actions = [], ...others }: { pages: FlowJson[]; actions?: FlowJson[]; [part: string]: unknown }): Json {
    // Parsed anew at each call, so that projects made by several calls share no objects of the
    // template. The path is resolved against the working directory, not against this module, so
    // the process has to be started where resources/ lies.
    const template = JSON.parse(readFileSync(resolve('resources/projects/templates/qel-gui-lite.qel-project'), 'utf8')) as { settings: { build: Json }; variables: Json };
    // Variables are taken out because they are merged with those of the template, whereas each of
    // the other parts replaces its counterpart as a whole.
    const { variables, ...parts } = others;
    // The merge of variables is one level deep: globalVariables given by the caller replace the
    // template's list, and a kind that isn't given stays. Without any variables, spreading
    // undefined adds nothing. The implementation type 'flow' stands before the made flow, so an
    // action that names its own keeps it: beep remains 'native'. The remaining parts come last,
    // which lets colors and themes of the caller take the place of the template's.
    return {
        ...template,
        variables: { ...template.variables, ...(variables as Json) },
        userPages: pages.map(makeFlow),
        actions: actions.map(action => ({ implementationType: 'flow', ...makeFlow(action) })),
        ...parts
    };
}

const START = { type: 'Start' };
/**
 * The value is an expression, not plain text: log('i') logs the variable i, and a fixed text needs
 * quotes of its own, as in log('"both"').
 */
const log = (value: string) => ({ type: 'Log', value });
/**
 * Data is an expression here too. With the default height of 16, tops of 0, 16, 32 and 48 fill a
 * page 64 high. Further properties come last and can override the full width: the long text on the
 * page Texts takes 80, which ends before the button at 88.
 */
const text = (data: string, top: number, more: Json = {}) => ({ type: 'Text', data, top, width: 128, ...more });
/**
 * Gives the whole style property, to be spread into a widget. A second one spread into the same
 * widget would replace the first, not add to it, so all the settings belong in one call.
 */
const style = (json: Json = {}): Json => ({ style: { useStyle: 'default', ...json } });
/**
 * Without an action, the click is handled by the flow, and the widget needs a line from its output
 * CLICKED to have an effect. With a name, as in onClick('add'), the click goes to that action and
 * needs no line.
 */
const onClick = (action?: string): Json => ({ eventHandlers: [{ eventName: 'CLICKED', handlerType: action ? 'action' : 'flow', action }] });
/**
 * The button fills the lower right corner exactly: 88 + 40 is the page width of 128, and 48 + 16
 * its height of 64. A test can therefore press the same spot on every page of the sample.
 */
const next = (page: string) => ({
    widgets: { next: { type: 'Button', data: '"next"', left: 88, top: 48, width: 40, ...onClick() } },
    actions: { show: { type: 'ShowPage', page } },
    lines: ['next.CLICKED -> show']
});

/** A page with a button that leads to the next one. */
function linked(name: string, following: string, { widgets, actions, lines = [], ...others }: FlowParts & Json): FlowJson {
    // This takes the ids next and show on the page. They are spread last below, so a widget or an
    // action of the page with one of these ids would be lost.
    const link = next(following);
    // Missing widgets or actions are fine, since spreading undefined adds nothing: the page Boxes
    // gives widgets alone. The names of the following pages form a ring, from Texts through to
    // Labels and back to Texts, so a new page has to be put between two others by changing the
    // link of the one before it.
    return { name, ...others, widgets: { ...widgets, ...link.widgets }, actions: { ...actions, ...link.actions }, lines: [...lines, ...link.lines] };
}

/** The code around the sample project. */
export const SAMPLE_CODE = `
static int far = 3;
static char label[20] = "native";
int get_far(void) { return far; }
void set_far(int value) { far = value; }
const char *get_label(void) { return label; }
void set_label(const char *value) { strncpy(label, value, sizeof label - 1); }
void beep(int times, bool loud) { (void)times; (void)loud; }
`;

/** A dozen pages with what lite projects can do. A press at the lower right corner shows the next one. */
export const SAMPLE_PROJECT = makeLiteProject({
    colors: [{ objID: 'ink', name: 'ink' }, { objID: 'paper', name: 'paper' }],
    themes: [
        { objID: 'light', name: 'Light', colors: ['#102030', '#f0f0e0'] },
        { objID: 'dark', name: 'Dark', colors: ['#f8c040', '#000000'] }
    ],
    variables: {
        globalVariables: [
            { name: 'count', type: 'integer', defaultValue: '0' },
            { name: 'on', type: 'boolean', defaultValue: 'false' },
            { name: 'level', type: 'float', defaultValue: '12345.6' },
            { name: 'exact', type: 'double', defaultValue: '1.0 / 3' },
            { name: 'title', type: 'string', size: 8, defaultValue: '"Grüße an alle"' },
            { name: 'made', type: 'string', size: 20, defaultValue: '"made " + 7 / 2' },
            { name: 'mode', type: 'enum:Mode', defaultValue: 'Mode.Slow' },
            { name: 'far', type: 'integer', native: true, defaultValue: '3' },
            { name: 'label', type: 'string', native: true, defaultValue: '"native"' }
        ],
        enums: [{ name: 'Mode', members: [{ name: 'Off', automaticValue: true }, { name: 'Slow', specificValue: 5, automaticValue: false }, { name: 'Fast', automaticValue: true }] }, { name: 'Empty', members: [] }]
    },
    actions: [
        { name: 'beep', implementationType: 'native', userProperties: [{ id: 'p4', name: 'times', type: 'integer' }, { id: 'p5', name: 'loud', type: 'boolean' }] },
        {
            name: 'add',
            userProperties: [{ id: 'p1', name: 'what', type: 'integer' }, { id: 'p2', name: 'why', type: 'string' }],
            localVariables: [{ name: 'twice', type: 'integer', defaultValue: '0' }, { name: 'note', type: 'string', size: 30, defaultValue: '"from " + 7 * 2' }],
            actions: { start: START, twice: setVariable('twice = what * 2'), count: setVariable('count = count + twice'), log: log('why + ": " + twice + " " + note'), end: { type: 'End' } },
            lines: ['start -> twice', 'twice -> count', 'count -> log', 'log -> end']
        },
        {
            name: 'paint',
            userProperties: [{ id: 'p6', name: 'theme', type: 'string' }, { id: 'p7', name: 'index', type: 'integer' }],
            actions: { start: START, theme: { type: 'SetColorTheme', theme: 'theme' }, log: log('theme + index') },
            lines: ['start -> theme', 'theme -> log']
        },
        {
            name: 'flash',
            userProperties: [{ id: 'p3', name: 'times', type: 'integer' }],
            localVariables: [{ name: 'i', type: 'integer', defaultValue: '0' }],
            actions: { start: START, loop: { type: 'Loop', version: 1, variable: 'i', from: '1', to: 'times', step: '1' }, toggle: setVariable('on = !on'), wait: { type: 'Delay', milliseconds: '50' }, log: log('"flashed " + i'), end: { type: 'End' } },
            lines: ['start -> loop.start', 'loop -> toggle', 'toggle -> wait', 'wait -> loop.next', 'loop.done -> log', 'log -> end']
        }
    ],
    pages: [
        linked('Texts', 'Numbers', {
            widgets: {
                title: text('title', 0),
                made: text('made + "!" + on', 16, style({ alignHorizontal: 'center', color: 'ink', backgroundColor: 'paper' })),
                level: text('"level " + level + " 50%"', 32, style({ alignHorizontal: 'right', padding: '2 4' })),
                long: text('"A text that is much longer than its widget, \\"quoted\\" \\\\ ??/"', 48, { width: 80 })
            }
        }),
        linked('Numbers', 'Loops', {
            widgets: {
                values: text('String.format("%d|%5.1f|%x|%s", level, count, 255, mode)', 0),
                shares: text('7 / 2 + " " + 7 % 4 + " " + 7 / count + " " + 7.0 / 2', 16),
                compared: text('(title == "Grüße" ? "equal" : "other") + (exact > 0.3) + (title < "H")', 32)
            },
            actions: {
                start: START,
                count: setVariable('count = count + 2.9'),
                log: log('"exact " + exact + " " + count'),
                loop: { type: 'Loop', version: 1, variable: 'far', from: 'far', to: '9', step: 'far' },
                far: log('label + " " + far / (far - 3) + " " + -far % 4'),
                beep: { type: 'CallAction', action: 'beep', userPropertyValues: { values: { p4: 'far', p5: 'mode == Mode.Off' } } }
            },
            lines: ['start -> count', 'count -> log', 'log -> loop.start', 'loop -> far', 'far -> loop.next', 'loop.done -> beep']
        }),
        linked('Loops', 'Waiting', {
            localVariables: [{ name: 'i', type: 'integer', defaultValue: '0' }, { name: 'sum', type: 'integer', defaultValue: '100' }],
            widgets: { sum: text('"sum " + sum', 0) },
            actions: {
                start: START,
                up: { type: 'Loop', version: 1, variable: 'i', from: '1', to: '5', step: '2' },
                even: { type: 'IsTrue', value: 'i > 2' },
                add: setVariable('sum = sum + i'),
                down: { type: 'Loop', version: 1, variable: 'i', from: '3', to: '1', step: '-1' },
                log: log('i'),
                done: log('"loops " + sum + " " + i')
            },
            lines: ['start -> up.start', 'up -> even', 'even.True -> add', 'add -> up.next', 'even.False -> up.next', 'up.done -> down.start', 'down -> log', 'log -> down.next', 'down.done -> done']
        }),
        linked('Waiting', 'Timers', {
            localVariables: [{ name: 'i', type: 'integer', defaultValue: '0' }],
            widgets: { round: text('"round " + i', 0) },
            actions: {
                start: START,
                loop: { type: 'Loop', version: 1, variable: 'i', from: '1', to: '4', step: '1' },
                odd: { type: 'IsTrue', value: 'i == 2' },
                wait: { type: 'Delay', milliseconds: '30.5' },
                log: log('"waited " + i'),
                done: log('"all rounds"')
            },
            lines: ['start -> loop.start', 'loop -> odd', 'odd.True -> loop.next', 'odd.False -> wait', 'wait -> log', 'log -> loop.next', 'loop.done -> done']
        }),
        linked('Timers', 'Watches', {
            widgets: { shown: text('count', 0, style({ blink: true })) },
            actions: { start: START, wait: { type: 'Delay', milliseconds: '100' }, count: { ...setVariable('count = count + 1'), description: 'Every tenth of a second\nwithout an end \\' } },
            lines: ['start -> wait', 'wait -> count', 'count -> wait']
        }),
        linked('Watches', 'Themes', {
            widgets: { mode: text('mode', 0) },
            actions: { watch: { type: 'WatchVariable', variable: 'count / 3' }, text: { type: 'WatchVariable', variable: 'title' }, log: log('"thirds " + count'), title: log('"title " + title') },
            lines: ['watch -> log', 'text -> title']
        }),
        linked('Themes', 'Choices', {
            widgets: {
                dark: { type: 'Button', data: '"dark"', ...onClick(), ...style({ color: 'paper', backgroundColor: 'ink', activeColor: 'ink', activeBackgroundColor: '#3080c0' }) },
                light: { type: 'Button', data: '"light"', top: 20, ...onClick(), ...style({ color: 'ink', backgroundColor: 'paper' }) }
            },
            actions: { toDark: { type: 'SetColorTheme', theme: '"Dark"' }, toLight: { type: 'CallAction', action: 'paint', userPropertyValues: { values: { p6: 'on ? "Light" : "Light"', p7: '3' } } }, again: { type: 'SetColorTheme', theme: '"none"' } },
            lines: ['dark.CLICKED -> toDark', 'light.CLICKED -> toLight', 'toLight -> again']
        }),
        linked('Choices', 'Actions', {
            widgets: {
                select: {
                    ...{ type: 'Select', data: 'count % 3', width: 100, height: 20 },
                    widgets: ['first', 'second', 'third'].map((name, index) => ({ ...place, objID: `choice-${name}`, type: 'TextWidget', data: `"${name}"`, width: 100, height: 20, ...style({ alignHorizontal: ['left', 'center', 'right'][index] }) }))
                },
                more: { type: 'Button', data: '"more"', top: 24, ...onClick() }
            },
            actions: { change: { type: 'SetVariable', entries: [{ variable: 'count', value: 'count + 1' }, { variable: 'mode', value: 'Mode.Fast' }] }, kind: { type: 'Switch', tests: [{ condition: 'count > 100', outputName: 'big' }, { condition: 'mode == Mode.Fast', outputName: 'fast' }] }, big: log('"big"'), fast: log('"fast"'), after: log('"after"') },
            lines: ['more.CLICKED -> change', 'change -> kind', 'kind.big -> big', 'kind.fast -> fast', 'kind -> after']
        }),
        linked('Actions', 'Switches', {
            widgets: { call: { type: 'Button', data: '"call"', ...onClick() }, plain: { type: 'Button', data: '"plain"', top: 20, ...onClick('add') } },
            actions: {
                add: { type: 'CallAction', action: 'add', userPropertyValues: { values: { p1: 'count', p2: '"because " + on' } } },
                flash: { type: 'CallAction', action: 'flash', userPropertyValues: { values: { p3: '3' } } },
                log: log('"called"')
            },
            lines: ['call.CLICKED -> add', 'add -> flash', 'flash -> log']
        }),
        linked('Switches', 'Boxes', {
            widgets: {
                on: { type: 'Switch', data: 'on', width: 50, height: 20, ...style({ borderSize: '1' }) },
                shown: text('"shown"', 20, { visible: 'on' }),
                press: { type: 'Button', data: '"press"', top: 36, enabled: 'on', disabledStyle: { useStyle: 'right' }, eventHandlers: ['PRESSED', 'RELEASED', 'LONG_PRESSED', 'DOUBLE_CLICKED'].map(eventName => ({ eventName, handlerType: 'flow' })) }
            },
            actions: { log: log('"press or release"'), long: log('"long"'), twice: log('"twice"') },
            lines: ['press.PRESSED -> log', 'press.RELEASED -> log', 'press.LONG_PRESSED -> long', 'press.DOUBLE_CLICKED -> twice']
        }),
        linked('Boxes', 'Labels', {
            widgets: {
                box: {
                    ...{ type: 'Container', left: 10, top: 5, width: 70, height: 40, ...style({ borderSize: '1 2 3 4', borderColor: '#c02020', backgroundColor: '#c0c0ff' }) },
                    widgets: [
                        { ...place, objID: 'box-area', type: 'RectangleWidget', left: 5, top: 5, width: 20, height: 10, ...style({ backgroundColor: 'transparent', borderSize: '1' }) },
                        { ...place, objID: 'box-text', type: 'TextWidget', left: 10, top: 20, data: '"in a box"', visible: 'count % 2 == 0', ...style({ backgroundColor: '#ffffff00' }) }
                    ]
                }
            }
        }),
        linked('Labels', 'Texts', {
            widgets: { go: { type: 'Button', data: '"go"', ...onClick() } },
            actions: {
                decide: { type: 'IsTrue', value: 'on' },
                yes: log('"yes"'),
                no: log('"no"'),
                meet: log('"both"'),
                out: { type: 'LabelOut', label: 'end' },
                in: { type: 'LabelIn', label: 'end' },
                end: log('"end"')
            },
            lines: ['go.CLICKED -> decide', 'decide.True -> yes', 'decide.False -> no', 'yes -> meet', 'no -> meet', 'meet -> out', 'in -> end']
        })
    ]
});
