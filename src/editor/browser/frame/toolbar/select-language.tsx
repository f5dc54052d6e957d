/*
 * Offers the languages of the project's texts in a select box and writes the choice to the shared
 * UI state as an id. The box shows the language object that the state derives, so both stay in
 * step.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEditorSession } from '../../session/editor-session.ts';

/** The language in which the editor shows texts. */
export const SelectLanguage = observer(function SelectLanguage() {
    const { store, uiState } = useEditorSession();
    const languages = store.project!.texts?.languages;
    // Covers a project without texts and one whose list of languages is empty.
    if (!languages?.length) return null;
    return (
        <div className="project-toolbar-group">
            <select
                aria-label="Language"
                title="Language"
                value={uiState.selectedLanguage?.languageID}
                onChange={event => runInAction(() => (uiState.selectedLanguageID = event.target.value))}
            >
                {languages.map(({ languageID }) => (
                    <option key={languageID}>{languageID}</option>
                ))}
            </select>
        </div>
    );
});
