/*
 * Lays out properties as rows of the grid, either one to a row or two side by side. Both forms
 * take the id, label, errors, editor and focus handlers from useProperty and differ only in the
 * frame around them. A single row hands the handlers to LabelledRow, while each half of a pair
 * attaches them to the element around its editor.
 */
import { observer } from 'mobx-react-lite';
import { classNames } from '../../../ui/browser/class-names.ts';
import { useFocusNotice } from '../../../ui/browser/property/focus-notice.ts';
import { TextWithLinks } from '../../../ui/browser/property/text-with-links.tsx';
import { LabelledRow } from '../../../ui/browser/property/property-list.tsx';
import { isHighlightedProperty } from './check-marks.ts';
import { type PropertyProps, useProperty } from './use-property.tsx';

/** One property with its name, its editor and its menu. */
export const PropertyRow = observer(function PropertyRow(props: PropertyProps) {
    // This call holds hooks, so it has to stay above the early return for 'rows'.
    const { id, label, errors, place, editor, onFocus, onBlur } = useProperty(props);
    const { objects, propertyInfo } = props;
    // The selection must hold at least one object; the help text is asked of the first one only.
    const first = objects[0]!;
    // Such an editor is returned bare. It gets no label, help text or error class here, and the
    // row's focus handlers are not attached, so this row begins no edit step for it.
    if (place === 'rows') return editor;
    const { formText } = propertyInfo;
    const helpText = typeof formText === 'function' ? formText(first, propertyInfo) : formText;
    const hasError = errors.length > 0 && 'property-grid-error';
    // With several objects selected nothing is highlighted, just as useProperty reports no errors
    // then.
    const isHighlighted = objects.length === 1 && isHighlightedProperty(first, propertyInfo) && 'property-grid-highlighted';
    return (
        <LabelledRow
            name={place === 'cell' ? label : undefined}
            editorId={id}
            title={errors.join('\n') || undefined}
            className={classNames('property-grid-row', hasError, isHighlighted)}
            formText={helpText && <TextWithLinks text={helpText} />}
            onFocus={onFocus}
            onBlur={onBlur}
        >
            {editor}
        </LabelledRow>
    );
});

/** Two short properties that belong together, such as a width and a height. */
export const PropertyPair = ({ pair }: { pair: readonly [PropertyProps, PropertyProps] }) => (
    <tr className="property-grid-row">
        <td colSpan={2}>
            <div className="property-pair">
                {pair.map(props => (
                    <PairedProperty key={props.propertyInfo.name} {...props} />
                ))}
            </div>
        </td>
    </tr>
);

/**
 * Each half is a component of its own because useProperty keeps state: both need their own id and
 * their own edit step.
 */
const PairedProperty = observer(function PairedProperty(props: PropertyProps) {
    const { id, label, errors, editor, onFocus, onBlur } = useProperty(props);
    const { objects, propertyInfo } = props;
    const isHighlighted = objects.length === 1 && isHighlightedProperty(objects[0]!, propertyInfo);
    const focusNotice = useFocusNotice(onFocus, onBlur);
    return (
        <>
            <label htmlFor={id} title={errors.join('\n') || label} className={isHighlighted ? 'property-grid-highlighted' : undefined}>
                {label}
            </label>
            <div {...focusNotice}>{editor}</div>
        </>
    );
});
