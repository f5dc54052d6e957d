/*
 * Checks that steps of a flow reach a widget through its handle, and that they report what the
 * widget can not do. act runs a small flow around one step, plays the part of the widget's view by
 * putting functions on its state, and answers with the single log entry that results. The last
 * test uses the state of a number input alone, without a flow.
 */
import { expect, test, vi } from 'vitest';
import { FLOW_EVENT_KEYDOWN } from '../../../flow/common/flow-events.ts';
import { NumberInputDashboardExecutionState } from '../../../widgets/common/dashboard/number-input.ts';
import { openOutsidePage, runOutside } from '../testing/run-outside.ts';

const failed = { type: 'Log', value: 'text', customInputs: [{ name: 'text', type: 'string' }] };
const takesWidget = { widget: 'widget', customInputs: [{ name: 'widget', type: 'widget' }], catchError: true };

/** Does something with a widget that a flow knows; answers what went wrong or, once it has, what the widget was asked. */
async function act(step: { type: string; [name: string]: unknown }, abilities: object): Promise<string> {
    const input = { type: 'NumberInputDashboardWidget', data: 'count', outputWidgetHandle: true };
    const { logs, engine } = runOutside(
        { input, key: { type: 'OnEvent', event: 'keydown' }, step: { ...takesWidget, ...step }, failed, done: { type: 'Log', value: '"done"' } },
        ['input.@widget -> step.widget', 'key -> step', 'step -> done', 'step.@error -> failed.text'],
        { globalVariables: [{ name: 'count', type: 'integer', defaultValue: '1' }] }
    );
    // The view of a widget fills in what it can do.
    await vi.waitFor(() => expect([...engine.pages.shown!.componentStates.values()]).toHaveLength(1));
    Object.assign([...engine.pages.shown!.componentStates.values()][0]!, abilities);
    // The step waits for a key, not for the start of the flow, so it can not run before the
    // abilities are in place. onWork then has the engine take up the event.
    engine.pages.sendEvent(engine.pages.shown!, FLOW_EVENT_KEYDOWN, 'a');
    engine.onWork!();
    await vi.waitFor(() => expect(logs).toHaveLength(1));
    return logs[0]!;
}

test('flows use what widgets can do, and hear what they can not', async () => {
    openOutsidePage();
    const focus = vi.fn();
    expect(await act({ type: 'FocusWidgetActionComponent' }, { focus })).toBe('done');
    expect(focus).toHaveBeenCalledOnce();
    // An own property that is undefined hides a method of the same name in the class, so this
    // widget has no focus to call.
    expect(await act({ type: 'FocusWidgetActionComponent' }, { focus: undefined })).toBe("Widget doesn't support focus");
    expect(await act({ type: 'PrintToPDF' }, {})).toBe("Widget doesn't support printing");
    const download = vi.fn();
    const table = { type: 'TabulatorAction', tabulatorAction: 'download', downloadType: 'html', fileName: '"a.html"' };
    expect(await act(table, { download })).toBe('done');
    expect(download).toHaveBeenCalledWith('html', 'a.html', { style: true });
});

test('a field that a flow gives the focus before it is shown gets it then, once', () => {
    const state = new NumberInputDashboardExecutionState();
    const field = { focus: vi.fn() };
    state.focus();
    // The second pair of parentheses calls what show returned, which ends the first showing. The
    // wish for focus was used up by then, so showing the field again must not call focus a second
    // time.
    state.show(field)();
    state.show(field);
    expect(field.focus).toHaveBeenCalledOnce();
});
