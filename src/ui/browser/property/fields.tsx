import { type CSSProperties, type KeyboardEvent, type ReactNode, useEffect, useReducer, useRef } from 'react';
import { readNumber } from '../../../base/common/number-filters.ts';
import { classNames } from '../class-names.ts';
import { MIXED, type PropertyProps } from './property-list.tsx';
import './property.css';

/** An editor by itself, for rows and wherever else one is needed. The rows of property lists are made of these. */
export interface FieldProps<Value = string>
    extends Pick<PropertyProps<Value>, 'value' | 'onChange' | 'id' | 'title' | 'readOnly' | 'disabled' | 'mixed'> {
    /** Its name, where no label names it. */
    label?: string | undefined;
    /** Something is wrong with the value. */
    invalid?: boolean | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
}

export interface InputFieldProps extends FieldProps {
    type?: 'text' | 'password' | 'color' | undefined;
    placeholder?: string | undefined;
    /** The text is code: letters of equal width, and no spelling check. */
    code?: boolean | undefined;
    /** The id of a "datalist", whose texts are offered while the user types. */
    list?: string | undefined;
}

const attributesOf = ({ id, title, label, invalid, disabled, style }: FieldProps<any>) => ({
    id,
    title,
    disabled,
    style,
    'aria-label': label,
    'aria-invalid': invalid || undefined
});

/** An empty field that nobody can fill has no frame: its name would stand there with nothing beside it. */
const findHint = ({ mixed, readOnly, placeholder }: InputFieldProps) => (mixed ? MIXED : (placeholder ?? (readOnly ? '–' : undefined)));

/** A text on one line, or a colour. */
export function InputField({ type = 'text', code, list, ...props }: InputFieldProps) {
    const { value, onChange, readOnly, disabled, mixed, className } = props;
    const isColor = type === 'color';
    // Numbers may come as they are, 0 among them.
    const text = mixed ? '' : String(value ?? '');
    return (
        <input
            {...attributesOf(props)}
            type={type}
            list={list}
            className={classNames(isColor ? 'property-color' : 'property-field', code && 'property-code', mixed && 'property-mixed', className)}
            value={isColor ? text || '#000000' : text}
            placeholder={findHint(props)}
            spellCheck={code ? false : undefined}
            readOnly={readOnly}
            disabled={disabled || (isColor && readOnly)}
            onChange={event => onChange?.(event.target.value)}
        />
    );
}

/** Several lines of plain text. The field is as high as its text. */
export function MultilineField({ code, ...props }: Omit<InputFieldProps, 'type'>) {
    const { value, onChange, readOnly, mixed, className } = props;
    return (
        <textarea
            {...attributesOf(props)}
            rows={1}
            className={classNames('property-field property-lines', code && 'property-code', className)}
            value={mixed ? '' : (value ?? '')}
            placeholder={findHint(props)}
            spellCheck={code ? false : undefined}
            readOnly={readOnly}
            onChange={event => onChange?.(event.target.value)}
        />
    );
}

export interface NumberFieldProps extends Omit<InputFieldProps, 'type'> {
    min?: number | undefined;
    max?: number | undefined;
    /** By how much the arrow keys change it. */
    step?: number | undefined;
    /**
     * Reads what is no number, such as "2 * 8", at Enter or when the user leaves the field. Until then the owner hears
     * nothing of such a text.
     */
    evaluate?: ((text: string) => number | undefined) | undefined;
}

/**
 * What was typed into a field of a number. It stays while the owner's value is that number in another form (1.5 for
 * "1.50"), and while the owner has not taken it ("-" is no number yet). Any other value comes from elsewhere.
 */
function useTypedNumber(value: string) {
    const [, redraw] = useReducer((count: number) => count + 1, 0);
    const typed = useRef<{ text: string; reported: string; valueBefore: string | undefined }>(undefined);
    if (typed.current) {
        const { reported, valueBefore } = typed.current;
        if (value === reported || readNumber(value) === readNumber(reported)) typed.current.valueBefore = undefined;
        else if (value !== valueBefore) typed.current = undefined;
    }
    const type = (text: string, reported: string) => {
        typed.current = { text, reported, valueBefore: value };
        redraw();
    };
    return { text: typed.current?.text ?? value, type };
}

/**
 * A number. Its text is reported while the whole of it is one, and an empty text otherwise; what was typed stays in the
 * field and is marked. Up and Down change it by one step.
 */
export function NumberField({ min = -Infinity, max = Infinity, step = 1, evaluate, ...props }: NumberFieldProps) {
    const { value = '', onChange, readOnly, disabled, mixed, className } = props;
    const typed = useTypedNumber(mixed ? '' : value);
    const { text } = typed;
    const isNumber = (text: string) => Number.isFinite(readNumber(text));
    const change = (text: string) => {
        const reported = isNumber(text) ? text.trim() : '';
        typed.type(text, reported);
        if (evaluate && !reported && text.trim()) return;
        if (reported !== value || mixed) onChange?.(reported);
    };
    const readText = () => {
        if (!evaluate || readOnly || !text.trim() || isNumber(text)) return;
        const result = evaluate(text);
        if (result !== undefined) change(String(result));
    };
    // A field that goes away with what was typed has been left too.
    const leave = useRef(readText);
    leave.current = readText;
    useEffect(() => () => leave.current(), []);
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'Enter') readText();
        const direction = { ArrowUp: 1, ArrowDown: -1 }[event.key];
        if (!direction || readOnly || event.ctrlKey || event.altKey || event.metaKey) return;
        event.preventDefault();
        const steps = direction * (event.shiftKey ? 10 : 1);
        // Rounded, since 0.1 and 0.2 make 0.30000000000000004.
        const next = Number(((isNumber(text) ? readNumber(text) : 0) + steps * step).toPrecision(12));
        change(String(Math.min(max, Math.max(min, next))));
    };
    return (
        <input
            {...attributesOf({ ...props, invalid: props.invalid || (text.trim() !== '' && !isNumber(text)) })}
            type="text"
            role="spinbutton"
            inputMode="decimal"
            aria-valuenow={isNumber(text) ? readNumber(text) : undefined}
            className={classNames('property-field', className)}
            value={text}
            placeholder={findHint(props)}
            readOnly={readOnly}
            disabled={disabled}
            onKeyDown={onKeyDown}
            onBlur={readText}
            onChange={event => change(event.target.value)}
        />
    );
}

export interface RangeFieldProps extends FieldProps {
    min?: number | undefined;
    max?: number | undefined;
    step?: number | undefined;
}

/** A slider with its value beside it. */
export function RangeField(props: RangeFieldProps) {
    const { value, onChange, min, max, step, readOnly, disabled, mixed, className } = props;
    return (
        <span className={classNames('property-range', className)}>
            <input
                {...attributesOf(props)}
                type="range"
                min={min}
                max={max}
                step={step}
                value={mixed ? (min ?? 0) : (value ?? '')}
                disabled={disabled || readOnly}
                onChange={event => onChange?.(event.target.value)}
            />
            <output htmlFor={props.id}>{mixed ? MIXED : value}</output>
        </span>
    );
}

export interface SelectFieldProps extends FieldProps {
    /** `option` elements. */
    children?: ReactNode;
}

/** One of several values. */
export function SelectField(props: SelectFieldProps) {
    const { value, onChange, readOnly, disabled, mixed, className, children } = props;
    return (
        <select
            {...attributesOf(props)}
            className={classNames('property-field', readOnly && 'property-read-only', className)}
            value={mixed ? MIXED : (value ?? '')}
            disabled={disabled || readOnly}
            onChange={event => onChange?.(event.target.value)}
        >
            {mixed && (
                <option value={MIXED} hidden>
                    {MIXED}
                </option>
            )}
            {children}
        </select>
    );
}
