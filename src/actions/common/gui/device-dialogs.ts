/*
 * Defines three steps, a message box, a text entry and a number entry, each as a component of the
 * project and as the code that runs it. The message type and the password switch are written as
 * one byte at build time and read back with getUint8Param(0), so writer and reader must change
 * together. The other properties are expressions, evaluated when the step runs. The two entry
 * steps share EntryActionComponent for their connectors and ask for the dialog, with within as the
 * range check.
 */
import { roundToStep } from '../../../base/common/numbers.ts';
import { type ImmediateValidator, type Values, validators } from '../../../base/common/validators.ts';
import {
    COMPONENT_TYPE_SHOW_KEYBOARD_ACTION,
    COMPONENT_TYPE_SHOW_KEYPAD_ACTION,
    COMPONENT_TYPE_SHOW_MESSAGE_BOX_ACTION
} from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, optionalOutput, sequenceInput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ComponentExecution, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type GenericDialogField, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { pageAccess } from '../outside/page-access.ts';
import { runLater } from '../outside/run-later.ts';
import { ReachedStepActionComponent } from '../step-action-component.ts';
import { deviceLook } from './gui-look.ts';

/* What devices show above their pages. Here a dialog of the page stands for it. */

const expression = <Name extends string>(name: Name, type: string, displayName?: string) =>
    makeExpressionProperty({ name, propertyGridGroup: 'specific', ...(displayName && { displayName }) }, type);

/** The numbers stand in project files and built projects. */
export const MESSAGE_BOX_TYPE_INFO = 1;
export const MESSAGE_BOX_TYPE_ERROR = 2;
export const MESSAGE_BOX_TYPE_QUESTION = 3;
/**
 * The labels serve both the property's choices and the text on the canvas.
 */
const MESSAGE_TYPES = [
    { id: MESSAGE_BOX_TYPE_INFO, label: 'Info' },
    { id: MESSAGE_BOX_TYPE_ERROR, label: 'Error' },
    { id: MESSAGE_BOX_TYPE_QUESTION, label: 'Question' }
];

export class ShowMessageBoxActionComponent extends ReachedStepActionComponent {
    declare messageType: number;
    declare message: string;
    /**
     * Matters for a question only: the property is disabled for the other types, and the execution
     * does not evaluate it for them.
     */
    declare buttons: string;

    override getBody(): string {
        // A type that is not in the list just drops the prefix. Type 2 with the message "Low"
        // reads Error: "Low", quotes included, since the message is an expression text.
        const type = MESSAGE_TYPES.find(({ id }) => id === this.messageType);
        return `${type ? `${type.label}: ` : ''}${this.message ?? ''}`;
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // An unset type is written as 0, which the execution below shows as info.
        writer.writeUint8(this.messageType ?? 0);
    }

    static override classInfo: ClassInfo<ShowMessageBoxActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...deviceLook,
        flowComponentId: COMPONENT_TYPE_SHOW_MESSAGE_BOX_ACTION,
        properties: [
            { name: 'messageType', type: PropertyType.Enum, enumItems: MESSAGE_TYPES, propertyGridGroup: 'specific' },
            expression('message', 'string'),
            { ...expression('buttons', 'array:string'), disabled: ({ messageType }) => messageType !== MESSAGE_BOX_TYPE_QUESTION }
        ],
        defaultValue: { messageType: MESSAGE_BOX_TYPE_INFO },
        icon: 'material:chat_bubble_outline'
    });
}
registerClass('ShowMessageBoxActionComponent', ShowMessageBoxActionComponent);

// Evaluates everything before runLater; within it, later carries the flow on once the dialog is
// closed.
registerExecution(ShowMessageBoxActionComponent, context => {
    const message = String(context.evalProperty('message') ?? '');
    const code = context.getUint8Param(0);
    const type = code === MESSAGE_BOX_TYPE_ERROR ? 'error' : code === MESSAGE_BOX_TYPE_QUESTION ? 'question' : 'info';
    const texts: unknown = type === 'question' ? context.evalProperty('buttons') : undefined;
    // A question without a usable list of buttons still needs one to close it, so it gets OK like
    // the other types.
    const buttons = Array.isArray(texts) && texts.length > 0 ? texts.map(String) : ['OK'];
    runLater(context, async later => {
        // Closing the box without a choice counts as the last button: with Yes and No, cancelId is
        // 1.
        await pageAccess().showMessageBox({ type, message, buttons, cancelId: buttons.length - 1 });
        later.propagateValueThroughSeqout();
    });
});

/** Lets the user enter something on the device. The flow goes on with the result, or where it was cancelled. */
abstract class EntryActionComponent extends ActionComponent {
    declare label: string;

    /**
     * The type of the result output, which is text for the keyboard and a number for the keypad.
     */
    protected abstract get resultType(): string;

    override getInputs(): ComponentInput[] {
        // The sequence input is made mandatory, so the step has to be reached by the flow.
        return [{ ...sequenceInput, isOptionalInput: false }, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // Exactly one of the first two outputs gets a value in ask. canceled is optional, so it
        // may stay unconnected.
        return [dataOutput('result', this.resultType), optionalOutput('canceled', 'null'), ...super.getOutputs()];
    }

    /**
     * Takes expression texts, not values; an empty or missing label leaves out the prefix.
     */
    protected describe(label: string | undefined, initial: string): string {
        return `${label ? `${label}: ` : ''} ${initial ?? ''}`;
    }
}

export class ShowKeyboardActionComponent extends EntryActionComponent {
    declare initalText: string;
    declare minChars: string;
    declare maxChars: string;
    declare password: boolean;

    protected get resultType(): string {
        return 'string';
    }

    override getBody(): string {
        return this.describe(this.label, this.initalText);
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // Read back by the execution, where 1 selects the hidden entry.
        writer.writeUint8(this.password ? 1 : 0);
    }

    /**
     * Derives from ActionComponent's class info because EntryActionComponent declares none, so
     * label is listed here and again for the keypad.
     */
    static override classInfo: ClassInfo<ShowKeyboardActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        ...deviceLook,
        flowComponentId: COMPONENT_TYPE_SHOW_KEYBOARD_ACTION,
        properties: [
            expression('label', 'string'),
            expression('initalText', 'string', 'Initial text'),
            expression('minChars', 'integer'),
            expression('maxChars', 'integer'),
            { name: 'password', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'specific' }
        ],
        icon: 'material:keyboard'
    });
}
registerClass('ShowKeyboardActionComponent', ShowKeyboardActionComponent);

export class ShowKeypadActionComponent extends EntryActionComponent {
    declare initalValue: string;
    declare min: string;
    declare max: string;
    declare precision: string;
    declare unit: string;

    protected get resultType(): string {
        return 'float';
    }

    override getBody(): string {
        // The expression "" is a text of two quotes and thus not empty, so it is turned into an
        // empty label to avoid a prefix of bare quotes.
        return this.describe(this.label === '""' ? '' : this.label, this.initalValue);
    }

    static override classInfo: ClassInfo<ShowKeypadActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        ...deviceLook,
        flowComponentId: COMPONENT_TYPE_SHOW_KEYPAD_ACTION,
        properties: [
            expression('label', 'string'),
            expression('initalValue', 'float', 'Initial value'),
            expression('min', 'integer'),
            expression('max', 'integer'),
            expression('precision', 'float'),
            expression('unit', 'string')
        ],
        icon: 'material:dialpad'
    });
}
registerClass('ShowKeypadActionComponent', ShowKeypadActionComponent);

/**
 * Opens a dialog with a single field named value and sends on what was entered, after read has
 * brought it into its final form. The label is both the title and the start of the field's name:
 * label Voltage and unit V give "Voltage (V)".
 */
function ask(context: ComponentExecution, field: Omit<GenericDialogField, 'name'>, value: unknown, read: (value: unknown) => unknown): void {
    const title = String(context.evalProperty('label') ?? '');
    runLater(context, async later => {
        const options = { dialogDefinition: { title, fields: [{ name: 'value', ...field, displayName: title + (field.displayName ?? '') }] }, values: { value } as Values, modal: true };
        const result = await showGenericDialog(later.projectStore, options).catch((error: unknown) => {
            // Whoever cancels gives no reason.
            if (error) throw error;
            // Undefined marks the cancelled dialog for the choice below; real errors have been
            // thrown on.
            return undefined;
        });
        if (result) later.propagateValue('result', read(result.values.value));
        else later.propagateValue('canceled', null);
    });
}

/**
 * The first call fixes the limits and how to measure; the validator it returns gets all values of
 * the dialog and the name of its field, and answers null when the value is right.
 */
const within =
    (min: unknown, max: unknown, measure: (value: any) => number, what: string): ImmediateValidator =>
    (values, name) => {
        const size = measure(values[name]);
        // A limit that is not a number does not count, and both limits are inclusive. With 4 and
        // 8, the text "abc" measures 3 and gives "4 to 8 characters".
        const isRight = (typeof min !== 'number' || size >= min) && (typeof max !== 'number' || size <= max);
        return isRight ? null : `${String(min ?? '')} to ${String(max ?? '')}${what}`;
    };

registerExecution(ShowKeyboardActionComponent, context => {
    const [min, max] = [context.evalProperty('minChars'), context.evalProperty('maxChars')];
    const type = context.getUint8Param(0) === 1 ? 'password' : 'string';
    // The limits apply to the length of the text. A missing entry measures 0 and comes out as an
    // empty text, so the result is not null.
    ask(context, { type, validators: [within(min, max, text => String(text ?? '').length, ' characters')] }, context.evalProperty('initalText') ?? '', text => text ?? '');
});

registerExecution(ShowKeypadActionComponent, context => {
    const [min, max, unit] = ['min', 'max', 'unit'].map(name => context.evalProperty(name));
    const step = Number(context.evalProperty('precision'));
    // An empty entry would turn into 0 through Number and could pass a range such as 0 to 10, so
    // required has to stand beside the range check.
    const field = { type: 'number', displayName: unit ? ` (${unit})` : '', validators: [validators.required, within(min, max, Number, '')] };
    // The range is checked on the number as entered; rounding to the step given by precision comes
    // after the dialog.
    ask(context, field, context.evalProperty('initalValue'), value => roundToStep(Number(value), step));
});
