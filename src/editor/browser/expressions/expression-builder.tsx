/*
 * On import, registers a function that opens a floating panel for editing the text of one
 * property. The panel holds an ExpressionField and below it either the trees of names or, for SCPI
 * templates, optionally the commands. The text is a draft in the component's state: names picked
 * from the trees are inserted into the field, and only finishing hands the result to the promise
 * of the caller. The chosen tab and the height of the field are kept at module level, so they
 * outlast a single panel.
 */
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef, useState } from 'react';
import { type ExpressionBuilderOptions, provideExpressionBuilder } from '../../../pages/common/components/expression-builder.ts';
import type { PropertyInfo, SelectParams } from '../../../project/common/model/class-info.ts';
import { getFlowPropertyKind } from '../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getObjectPropertyValue } from '../grid/common-value.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { ViewText } from '../../../ui/browser/view-state.ts';
import { ExpressionField } from './expression-field.tsx';
import { NameTrees } from './name-trees.tsx';
import { insertText } from './placeholder.ts';
import type { ScpiCommandsProps } from './scpi-commands.tsx';
import './expression-builder.css';

/** It needs the instruments of the window. */
const ScpiCommands = makeLazyComponent(
    (_props: ScpiCommandsProps) => import('./scpi-commands.tsx'),
    (module, props) => <module.ScpiCommands {...props} />
);

// The promise resolves on Ok with an object that maps the property's name to the new text.
// Cancelling only closes the panel and leaves the promise pending, so code that awaits it doesn't
// go on.
provideExpressionBuilder(
    (object, propertyInfo, options, params) =>
        new Promise(resolve => {
            // onClose uses panel before this assignment is complete, which works because it is
            // called only later, by a user's action.
            const [panel] = showDialog(
                <ExpressionBuilder
                    object={object}
                    propertyInfo={propertyInfo}
                    options={options}
                    params={params}
                    onOk={text => resolve({ [propertyInfo.name]: text })}
                    onClose={() => panel!.close()}
                />,
                { floatingPanel: { id: 'expression-builder', title: options.title, width: 1024, height: 600 } }
            );
        })
);

interface Props {
    object: QelObject;
    propertyInfo: PropertyInfo;
    options: ExpressionBuilderOptions;
    params: SelectParams | undefined;
    onOk: (text: string) => void;
    onClose: () => void;
}

const activeTab = new ViewText('expression-builder/activeTab');
const fieldHeight = new ViewText('project-editor/expression-builder/textarea/height');

/** The text of one property, with everything beside it that can stand there. */
const ExpressionBuilder = observer(function ExpressionBuilder({ object, propertyInfo, options, params, onOk, onClose }: Props) {
    // Read once, when the panel opens: later changes to the property don't reach the draft. Null
    // and undefined become an empty text.
    const [text, setText] = useState(() => String(getObjectPropertyValue(object, propertyInfo) ?? ''));
    const field = useRef<HTMLTextAreaElement>(null);
    const kind = getFlowPropertyKind(object, propertyInfo) ?? 'input';
    const isScpi = kind === 'scpi-template-literal';
    // Other kinds have no tabs, so a remembered 'scpi' has no effect on them and the name trees
    // are shown.
    const showsCommands = isScpi && activeTab.value === 'scpi';
    useLayoutEffect(() => {
        // No selection given counts as a caret at the end. For "abc" both ends are then 3, the
        // length, and the whole text is selected; a caret given at 1 stays where it is.
        const { start, end } = params?.textInputSelection ?? { start: text.length, end: text.length };
        field.current!.focus();
        // Whoever came from the end of the text most likely writes another one.
        if (start === end && end === text.length) field.current!.select();
        else field.current!.setSelectionRange(start, end);
        // The user can drag the lower edge.
        const { style } = field.current!.parentElement!;
        style.height = fieldHeight.value;
        // Runs on unmount and stores whatever height dragging has left in the style, for the next
        // panel to start with.
        return () => void (fieldHeight.value = style.height);
    }, []);
    // Shared by the Ok button and by Enter in the field. The text is handed over before the panel
    // closes.
    const finish = () => {
        onOk(text);
        onClose();
        return true;
    };
    // In a SCPI text a name is an expression only within braces, so outside them "limit" goes in
    // as "{limit}". Inside existing braces, and in the other kinds, it goes in bare.
    const insert = (name: string) => insertText(field.current!, isScpi && !isInBraces(field.current!) ? `{${name}}` : name, false);
    return (
        <Dialog
            modal={false}
            className="expression-builder"
            okButtonText="Ok"
            onOk={finish}
            onCancel={onClose}
        >
            <ExpressionField ref={field} label="Expression" value={text} onChange={setText} object={object} kind={kind} propertyInfo={propertyInfo} onFinish={finish} />
            {isScpi && (
                <div role="tablist" className="expression-builder-tabs">
                    {['scpi', 'expression'].map(id => (
                        <button key={id} type="button" role="tab" aria-selected={showsCommands === (id === 'scpi')} onClick={() => (activeTab.value = id)}>
                            {id === 'scpi' ? 'SCPI' : 'Expression'}
                        </button>
                    ))}
                </div>
            )}
            {showsCommands ? (
                <ScpiCommands object={object} propertyInfo={propertyInfo} field={field} text={text} />
            ) : (
                <NameTrees object={object} isTarget={options.assignableExpression} onInsert={insert} />
            )}
        </Dialog>
    );
});

/** Whether the selection stands in an expression of a text that holds commands. */
function isInBraces({ value, selectionStart, selectionEnd }: HTMLTextAreaElement): boolean {
    // In "VOLT {x}" with the caret behind x, the last "{" is at 5, no "}" comes before the caret,
    // and the rest starts with "}": inside. At the end of the text the "}" at 7 is the later one:
    // outside. A brace that isn't closed before the next "{" counts as outside too.
    const before = value.slice(0, selectionStart);
    return before.lastIndexOf('{') > before.lastIndexOf('}') && /^[^{]*\}/.test(value.slice(selectionEnd));
}
