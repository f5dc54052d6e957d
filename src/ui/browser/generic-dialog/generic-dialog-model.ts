import { action, computed, makeObservable, observableRef, observableShallow } from 'mobx';
import { messageOf } from '../../../base/common/error-message.ts';
import { checkField, fromFieldText, toFieldText, type DialogDefinition, type DialogField, type FieldValues } from './dialog-fields.ts';

export interface GenericDialogResult {
    /** The typed values of all fields, shown or not. */
    values: Record<string, any>;
    /** Whatever else the views of the fields left for the caller. */
    context: Record<string, any>;
    /** Shows progress during `onOk`. False: the user wants it to stop. */
    onProgress: (type: string, message: unknown) => boolean;
}

const NO_PROGRESS = { type: 'none', message: '' };

/** What stands in the fields of one dialog, and what is to be said about it. */
export class GenericDialogModel {
    /** By field, what the user typed or chose; at first the initial values. */
    readonly texts: Record<string, any> = {};
    errors: Record<string, string[]> | undefined = undefined;
    progress = NO_PROGRESS;
    readonly context: Record<string, any> = {};
    private readonly edited = new Set<string>();
    private isAborted = false;

    constructor(
        readonly definition: DialogDefinition,
        private readonly initial: FieldValues
    ) {
        for (const field of definition.fields) this.texts[field.name] = toFieldText(field, initial[field.name]);
        makeObservable<this, 'endProgress'>(this, {
            texts: observableShallow,
            errors: observableRef,
            progress: observableRef,
            values: computed,
            change: action,
            check: action,
            showProgress: action,
            endProgress: action
        });
    }

    /** A value with a unit is exact until it is edited: its text is rounded. */
    get values(): Record<string, any> {
        return Object.fromEntries(
            this.definition.fields.map(field => {
                const text = this.texts[field.name];
                const isExact = field.unit && !this.edited.has(field.name) && typeof this.initial[field.name] === 'number';
                return [field.name, isExact ? this.initial[field.name] : fromFieldText(field, text, this.texts)];
            })
        );
    }

    get visibleFields(): DialogField[] {
        const { values } = this;
        return this.definition.fields.filter(field => !field.visible || field.visible(values));
    }

    change(field: DialogField, value: unknown): void {
        this.edited.add(field.name);
        this.texts[field.name] = value;
        for (const { name, suggest } of this.definition.fields) if (suggest && !this.edited.has(name)) this.texts[name] = suggest(this.texts);
        if (this.errors) this.check();
        this.progress = NO_PROGRESS;
    }

    /** Shows what is wrong and tells whether nothing is. */
    check(): boolean {
        const { values, texts } = this;
        const errors = this.visibleFields.map(field => [field.name, checkField(field, values, texts[field.name])] as const).filter(([, messages]) => messages.length > 0);
        this.errors = errors.length > 0 ? Object.fromEntries(errors) : undefined;
        return !this.errors;
    }

    abort(): void {
        this.isAborted = true;
    }

    showProgress(type: string, message: unknown): boolean {
        const text = messageOf(message ?? '');
        this.progress = this.isAborted ? NO_PROGRESS : { type, message: text };
        return !this.isAborted;
    }

    /** Hands the values out if nothing is wrong with them, and gives what `onOk` does. */
    submit(onOk: (result: GenericDialogResult) => unknown): unknown {
        if (!this.check()) return false;
        this.isAborted = false;
        const onProgress = (type: string, message: unknown) => this.showProgress(type, message);
        const accepted = onOk({ values: this.values, context: this.context, onProgress });
        return accepted instanceof Promise ? accepted.finally(() => this.endProgress()) : accepted;
    }

    /** What was going on has ended; how it failed is still to be read. */
    private endProgress(): void {
        if (this.progress.type === 'info') this.progress = NO_PROGRESS;
    }
}
