/*
 * Gives the user starter C or C++ code to copy, once for native variables and once for native
 * actions. Both editors come from one factory, which takes a sentence and a code maker and returns
 * an observer component around them. The chosen language is kept in the UI state of the editor
 * session and not in the component, so the two editors share one choice. Nothing is written to the
 * variable or the action itself.
 */
import { observer } from 'mobx-react-lite';
import { makeNativeVariableCode } from '../../../../flow/common/variables/native-variable-code.ts';
import type { Variable } from '../../../../flow/common/variables/variable.ts';
import { type Action, getNativeActionStub } from '../../../../pages/common/pages/action.ts';
import { hasFlowSupport } from '../../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { findEditorSession } from '../../session/editor-session.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../property-editors.ts';
import { CodeTip } from './code-tip.tsx';

type Language = 'C' | 'C++';

interface Tip {
    /** What the project's own code has to provide. */
    text: (kind: 'native ' | '') => string;
    /**
     * The `any` lets each registration below name its own parameter type. The factory hands over
     * whatever object is selected, so the registered names fit only properties of variables and of
     * actions.
     */
    makeCode: (object: any, language: Language) => string;
}

/** Code with which the user can begin, in the language that he has chosen for the project. */
const nativeCode = ({ text, makeCode }: Tip) =>
    observer(function NativeCode({ objects }: PropertyEditorProps) {
        const object = objects[0]!;
        // Without a session there is no UI state: the language is then C, and choosing another one
        // in the list has no effect.
        const uiState = findEditorSession(getProjectStore(object))?.uiState;
        const language = uiState?.implementationLanguage ?? 'C';
        const code = makeCode(object, language);
        return (
            <CodeTip text={text(hasFlowSupport(object) ? 'native ' : '')} code={code}>
                <select
                    aria-label="Language"
                    value={language}
                    onChange={event => uiState && (uiState.implementationLanguage = event.currentTarget.value as Language)}
                >
                    <option>C</option>
                    <option>C++</option>
                </select>
            </CodeTip>
        );
    });

registerNamedPropertyEditor(
    'native-variable-implementation-info',
    nativeCode({
        // The kind brings its own trailing space, so the text reads "For native variable you must"
        // with flow support and "For variable you must" without it.
        text: kind =>
            `For ${kind}variable you must provide implementation of get and set functions. Below is a basic implementation code for such functions. You can copy and paste it into some source file in your project.`,
        makeCode: (variable: Variable, language) => makeNativeVariableCode(variable, language)
    })
);

registerNamedPropertyEditor(
    'native-action-implementation-info',
    nativeCode({
        text: kind =>
            `For ${kind}user action you must provide implementation function. Below is a basic implementation code for such function. You can copy and paste it into some source file in your project.`,
        makeCode: (action: Action, language) => getNativeActionStub(action, language)
    })
);
