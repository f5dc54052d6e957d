import type { TextValue } from '../../common/drawing/property-values.ts';
import './text-value.css';

/** A text of a widget; an expression without a value yet is set apart from it. */
export function TextValueView({ value }: { value: TextValue }) {
    return typeof value === 'string' ? value : <span className="expression-placeholder">{value.expression}</span>;
}
