import { expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { FLOW_EVENT_KEYDOWN } from '../../../flow/common/flow-events.ts';
import { TestRun } from '../testing/run-flow.ts';

const log = (value: string) => ({ type: 'Log', value });
const onEvent = (event: string) => ({ type: 'OnEvent', event });
const globalVariables = [{ name: 'isTaken', type: 'boolean', defaultValue: 'false' }];

function load(...pages: ReturnType<typeof describeFlow>[]): TestRun {
    return new TestRun({ globalVariables, userPages: pages.map((page, index) => ({ name: `Page ${index}`, ...page })) }).show();
}

test('pages hear when they come, go, and of keys; they keep running behind others', () => {
    const first = describeFlow(
        {
            open: onEvent('page_open'),
            opened: log('"open 0"'),
            close: onEvent('page_close'),
            closed: log('"close 0"'),
            key: onEvent('keydown'),
            show: { type: 'ShowPage', page: 'Page 1' },
            name: { ...log('x'), customInputs: [{ name: 'x', type: 'string' }] },
            start: 'Start',
            wait: { type: 'Delay', milliseconds: '50' },
            late: log('"late"')
        },
        ['open -> opened', 'close -> closed', 'key.event -> name.x', 'key -> name', 'name -> show', 'start -> wait', 'wait -> late']
    );
    const second = describeFlow({ open1: onEvent('page_open'), opened1: log('"open 1"') }, ['open1 -> opened1']);
    const run = load(first, second);
    run.engine.pages.sendEvent(run.engine.pages.shown!, FLOW_EVENT_KEYDOWN, 'F5');
    run.go().wait(50);
    expect(run.logs).toEqual(['open 0', 'F5', 'close 0', 'open 1', 'late']);
});

test('a timeline moves at its pace, and the newest animation wins', () => {
    const animate = (to: string, speed: string) => ({ type: 'Animate', from: 'Flow.pageTimelinePosition()', to, speed });
    const run = load(describeFlow({ start: 'Start', slow: animate('2', '1'), end: log('"end"'), key: onEvent('keydown'), back: animate('0', '10') }, ['start -> slow', 'slow -> end', 'key -> back']));
    run.wait(500);
    expect(run.engine.pages.shown!.timelinePosition).toBe(0.5);
    run.engine.pages.sendEvent(run.engine.pages.shown!, FLOW_EVENT_KEYDOWN, 'a');
    run.go().wait(50);
    expect(run.engine.pages.shown!.timelinePosition).toBe(0);
    expect(run.logs).toEqual(['end']);
});

test('a flag lets one part of a flow run once at a time, and labels stand for lines', () => {
    const part = (name: string) => ({
        [`take${name}`]: { type: 'TestAndSet', variable: 'isTaken' },
        [`in${name}`]: log(`"${name} in"`),
        [`wait${name}`]: { type: 'Delay', milliseconds: '100' },
        [`out${name}`]: log(`"${name} out"`),
        [`free${name}`]: setVariable('isTaken = false')
    });
    const lines = (name: string) => [`take${name} -> in${name}`, `in${name} -> wait${name}`, `wait${name} -> out${name}`, `out${name} -> free${name}`];
    const run = load(
        describeFlow(
            { start: 'Start', ...part('A'), ...part('B'), go: { type: 'LabelOut', label: 'second' }, come: { type: 'LabelIn', label: 'second' } },
            ['start -> takeA', 'start -> go', 'come -> takeB', ...lines('A'), ...lines('B')]
        )
    );
    run.wait(100).wait(5).wait(100);
    expect(run.logs).toEqual(['A in', 'A out', 'B in', 'B out']);
});
