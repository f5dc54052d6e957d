/*
 * Registers the grid's editor for expression properties: an ExpressionField that passes each
 * change straight on, with a SelectButton beside it.
 */
import { classNames } from '../../../ui/browser/class-names.ts';
import { fieldOf } from '../grid/editors/field-props.ts';
import { forAnyLength } from '../grid/editors/long-text.tsx';
import { SelectButton } from '../grid/editors/select-button.tsx';
import { type PropertyEditorProps, registerExpressionEditor } from '../grid/property-editors.ts';
import { ExpressionField } from './expression-field.tsx';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';

/** A property whose text is an expression or holds some, with the way to the builder. */
function ExpressionEditor(props: PropertyEditorProps) {
    // With several objects selected, the first one decides which kind of expression it is and
    // which names it can use, so objects must not be empty.
    const { objects, propertyInfo, onChange, label, step } = props;
    // code is taken out so that it isn't spread into ExpressionField with the other field props.
    const { code: _code, ...field } = fieldOf(props);
    return (
        <span className={classNames('expression-editor', propertyInfo.onSelect && 'expression-editor-selects')}>
            <ExpressionField
                {...field}
                label={label}
                object={objects[0]!}
                kind={getFlowPropertyKind(objects[0]!, propertyInfo)!}
                propertyInfo={propertyInfo}
                onChange={onChange}
                onFinish={() => step.renew()}
            />
            <SelectButton {...props} />
        </span>
    );
}
// Runs on import, so this module has to be loaded before the grid can use the editor.
registerExpressionEditor(forAnyLength(ExpressionEditor, true));
