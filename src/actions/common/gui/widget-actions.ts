/*
 * Defines steps that act on running widgets, by focusing, printing, or reading and downloading a
 * table, and one that fills the clipboard. The widget steps get a handle from an expression, and
 * readWidgetState turns it into the state that the widget offers; a method missing there means
 * that the widget cannot do it, and the step throws. What takes time is given to runLater. Some
 * steps let the flow go on at once, others only when the work is done.
 */
import { humanize } from '../../../base/common/text.ts';
import type { PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { TabulatorExecutionState } from '../../../widgets/common/table/tabulator.ts';
import { pageAccess } from '../outside/page-access.ts';
import { readOptional, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { guiLook } from './gui-look.ts';

/**
 * A function, so that each component gets a property definition of its own.
 */
const widgetProperty = () => makeExpressionProperty({ name: 'widget', propertyGridGroup: 'specific' }, 'widget');

/** What the widget that the property names lets flows do with it. */
function readWidgetState<T extends HostState>(context: ComponentExecution): T {
    const handle: unknown = context.evalProperty('widget');
    // Refuses 0 as well as a missing value, so 0 is no usable handle.
    if (!handle) throw new Error('Invalid Widget property');
    // The checks go from the outside in, each with its own message: a handle is given, it is
    // known, and its widget has state by now.
    if (!context.getWidgetHandleInfo(handle as number)) throw new Error('Invalid Widget handle');
    const state = context.getWidgetState<T>(handle as number);
    if (!state) throw new Error('Widget not initialized');
    return state;
}

/** Puts the keyboard focus into a widget. */
export class FocusWidgetActionComponent extends StepActionComponent {
    /**
     * An expression that yields a widget handle, not the name of a widget.
     */
    declare widget: string;

    override getBody(): string | undefined {
        return this.widget;
    }

    static override classInfo: ClassInfo<FocusWidgetActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        icon: 'material:center_focus_strong',
        properties: [widgetProperty()]
    });
}
registerClass('FocusWidgetActionComponent', FocusWidgetActionComponent);

registerExecution(FocusWidgetActionComponent, context => {
    const state = readWidgetState<HostState & { focus?(): void }>(context);
    // focus is optional in the state, as not every widget can take the keyboard.
    if (!state.focus) throw new Error("Widget doesn't support focus");
    state.focus();
    context.propagateValueThroughSeqout();
});

/** Shows what can be chosen. Margins are in inches. */
const PAGE_SETUP = 'json`{"pageSize": "A4", "landscape": false, "margins": {"top": 0.4, "bottom": 0.4, "left": 0.4, "right": 0.4}}`';

/** Prints what a widget shows into a file that the user names. */
export class PrintToPDFActionComponent extends StepActionComponent {
    declare widget: string;
    /**
     * An expression for a JSON value; PAGE_SETUP is only the default, which the user may change or
     * remove.
     */
    declare options: string;

    static override classInfo: ClassInfo<PrintToPDFActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        icon: 'material:picture_as_pdf',
        properties: [widgetProperty(), makeExpressionProperty({ name: 'options', propertyGridGroup: 'specific', isOptional: () => true }, 'json')],
        defaultValue: { options: PAGE_SETUP }
    });
}
registerClass('PrintToPDFActionComponent', PrintToPDFActionComponent);

registerExecution(PrintToPDFActionComponent, context => {
    const state = readWidgetState<TabulatorExecutionState>(context);
    if (!state.printWidget) throw new Error("Widget doesn't support printing");
    // Missing options become an empty object, so printWidget gets an object in any case.
    const options: unknown = context.evalProperty('options') ?? {};
    if (typeof options !== 'object') throw new Error('Invalid Options property');
    // Called here and not in runLater, so that an error it throws at once stops the step before
    // seqout. The spread hands over a copy, which keeps the top level of the flow's own value
    // unchanged.
    const printed = state.printWidget({ ...options });
    // Hands the started work to runLater; the flow goes on without waiting for the file.
    runLater(context, () => printed);
    context.propagateValueThroughSeqout();
});

/** Puts a text or a picture into the clipboard. */
export class ClipboardWriteActionComponent extends StepActionComponent {
    declare data: string;

    static override classInfo: ClassInfo<ClipboardWriteActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        icon: 'material:content_paste',
        properties: [makeExpressionProperty({ name: 'data', propertyGridGroup: 'specific' }, 'any')]
    });
}
registerClass('ClipboardWriteActionComponent', ClipboardWriteActionComponent);

registerExecution(ClipboardWriteActionComponent, context => {
    const data: unknown = context.evalProperty('data');
    // Text, or bytes that stand for a picture. Anything else is refused before the clipboard is
    // touched.
    if (typeof data !== 'string' && !(data instanceof Uint8Array)) throw new Error('Invalid data property');
    runLater(context, async later => {
        await pageAccess().writeClipboard(data);
        // Sent after the write has finished, so a next step that reads the clipboard finds the new
        // content.
        later.propagateValueThroughSeqout();
    });
});

/**
 * Makes an enum property. downloadType gets two extras: labels in capitals, csv as CSV, and being
 * disabled unless the action at index 1 is the wanted one. With no values at all it stays enabled.
 * For the other name, wanted has no effect.
 */
const choice = (name: string, ids: readonly string[], wanted: string): PropertyDefinition => ({
    name,
    type: 'enum',
    enumItems: ids.map(id => ({ id, ...(name === 'downloadType' && { label: id.toUpperCase() }) })),
    ...(name === 'downloadType' && { disabled: (values: readonly unknown[]) => values.length > 0 && values[1] !== wanted })
});

// The callbacks get the values by position, in the order of properties: widget 0, tabulatorAction
// 1, lookup 2, fileName 3, downloadType 4. Moving a property means changing the callbacks and
// choice too.
registerActionComponents('GUI', [
    {
        name: 'TabulatorAction',
        icon: 'material:table_chart',
        componentHeaderColor: '#DEB887',
        properties: [
            { name: 'widget', type: 'expression', valueType: 'widget' },
            choice('tabulatorAction', ['getSheetData', 'download'], ''),
            { name: 'lookup', type: 'expression', valueType: 'string', optional: () => true, disabled: ([, action]) => action !== 'getSheetData' },
            { name: 'fileName', type: 'expression', valueType: 'string', optional: ([, action]) => action !== 'download' },
            choice('downloadType', ['csv', 'json', 'html'], 'download')
        ],
        defaults: { tabulatorAction: 'download', downloadType: 'csv' },
        // The data output exists only for getSheetData, as a download sends no value into the
        // flow.
        outputs: ([, action]) => (action === 'getSheetData' ? [dataOutput('data', 'json')] : []),
        // For a download the format follows the action, as in ": csv".
        bodyPropertyCallback: ([, action, , , type]) => `${humanize(String(action ?? ''))}${action === 'download' ? `: ${type as string}` : ''}`,
        execute: context => {
            const state = readWidgetState<TabulatorExecutionState>(context);
            // The action is an enum, so it is read from the parameters of the component and not
            // evaluated as an expression.
            if (context.getStringParam(0) === 'getSheetData') {
                // Without a lookup, getSheetData gets an empty text.
                const lookup = readOptional<string>(context, 'lookup', readText, 'Invalid Lookup property value, should be string or empty') ?? '';
                if (!state.getSheetData) throw new Error("Widget doesn't support getSheetData");
                // Goes out before seqout below, so the next step can already use the data.
                context.propagateValue('data', state.getSheetData(lookup));
            } else {
                const fileName: unknown = context.evalProperty('fileName');
                // Only a missing name is refused; other values, such as the number 7, are turned
                // into text below.
                if (fileName === undefined || fileName === null) throw new Error('Invalid File name property');
                const type = context.getStringParam(4);
                if (!state.download) throw new Error("Widget doesn't support download");
                // Only HTML can carry the look of the table, so the other formats get no options.
                state.download(type, String(fileName), type === 'html' ? { style: true } : {});
            }
            // Shared by both actions, and not reached when one of the checks above throws.
            context.propagateValueThroughSeqout();
        }
    }
]);
