/*
 * Edits the translations of a text resource, with one row for each project language that has a
 * translation. The rows are ordinary property rows whose object is the translation itself, so a
 * change is written to that one alone. Only the first selected resource is shown.
 */
import { observer } from 'mobx-react-lite';
import type { TextResource } from '../../../../assets/common/texts/texts.ts';
import { findPropertyByNameInObject } from '../../../../project/common/model/value-object.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import { PropertyList } from '../../../../ui/browser/property/property-list.tsx';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../property-editors.ts';
import { PropertyRow } from '../property-row.tsx';
import { writeObjects } from '../write-objects.ts';

/** A text in each language of the project, in the order of the languages. */
const TranslationsEditor = observer(function TranslationsEditor({ objects, readOnly = false }: PropertyEditorProps) {
    const { translations } = objects[0] as TextResource;
    const languages = getProject(objects[0]!).texts?.languages ?? [];
    return (
        <PropertyList>
            {languages.map(({ languageID }) => {
                // Found by its language and not by its position, so translations stored as de, en
                // still appear as en, de when the project lists them so.
                const translation = translations.find(translation => translation.languageID === languageID);
                // A language without a translation gets no row; none is created while drawing.
                if (!translation) return null;
                // The label is changed on a copy, because the property info belongs to the class
                // and not to this row.
                const text = { ...findPropertyByNameInObject(translation, 'text')!, displayName: languageID };
                return (
                    <PropertyRow
                        key={languageID}
                        objects={[translation]}
                        propertyInfo={text}
                        readOnly={readOnly}
                        updateObject={values => writeObjects([translation], values)}
                    />
                );
            })}
        </PropertyList>
    );
});
registerNamedPropertyEditor('translations', TranslationsEditor, { isSection: true });
