/*
 * Carries the texts of a project to an XLIFF file and translations from such a file back. Either
 * way a dialog asks for the file and the languages first, and the work on the file then runs in a
 * wrapper that reports errors to the user. Export pairs the source and target text of each
 * resource and writes them; import reads the pairs, settles the language and updates existing
 * translations as one undo step. The project must have its texts part.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import { validators, type Values } from '../../../base/common/validators.ts';
import { choose, notify, reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import type { Texts } from './texts.ts';
import { readXliff, type Translations, writeXliff } from './xliff.ts';

const ENDINGS = ['xliff', 'xlf'];
const FILTERS = [
    { name: 'XLIFF files', extensions: ENDINGS },
    ALL_FILES
];

/**
 * Without the second argument no language is left out, since no ID equals undefined.
 */
const languagesOf = ({ languages }: Texts, except?: unknown) =>
    languages.filter(({ languageID }) => languageID !== except).map(({ languageID }) => ({ id: languageID, label: languageID }));

/** Writes what is to be translated from one language into another, with what there is of it. */
export async function exportTexts(store: ProjectStore): Promise<void> {
    const texts = store.project!.texts!;
    // Each of the two lists leaves out what is chosen in the other, so a language is not offered
    // as its own translation. The items are a function because they depend on the values of the
    // moment.
    const language = (name: string, other: string) => ({ name, type: 'enum', enumItems: (values: Values) => languagesOf(texts, values[other]), validators: [validators.required] });
    // The dialog is awaited outside `tell`: if its promise is rejected, that goes to the caller
    // and is not reported as an error here.
    const { values } = await showGenericDialog(store, {
        dialogDefinition: {
            title: 'Export to XLIFF',
            fields: [
                { name: 'filePath', type: 'new-file', options: { filters: FILTERS, extension: ENDINGS }, validators: [validators.required] },
                language('sourceLanguage', 'targetLanguage'),
                language('targetLanguage', 'sourceLanguage'),
                { name: 'xliffVersion', displayName: 'XLIFF file format version', type: 'enum', enumItems: ['1.2', '2.0'].map(id => ({ id, label: id })) }
            ]
        },
        values: { sourceLanguage: texts.languages[0]?.languageID, targetLanguage: texts.languages[1]?.languageID, xliffVersion: '1.2' },
        okButtonText: 'Export'
    });
    const { filePath, sourceLanguage, targetLanguage, xliffVersion } = values;
    await tell(async () => {
        // The success message comes after the awaited write, so a failure skips it and ends in the
        // report.
        await projectFiles().write(filePath, writeXliff(collect(texts, sourceLanguage, targetLanguage), xliffVersion));
        notify('File saved!');
    });
}

/** What has no text in the language that is translated from is left out. */
export function collect(texts: Texts, sourceLanguage: string, targetLanguage: string): Translations {
    const units = texts.resources.map(({ resourceID, translations }) => {
        // A resource that lacks the language gives an empty text, the same as one whose
        // translation is empty.
        const textIn = (language: string) => translations.find(({ languageID }) => languageID === language)?.text ?? '';
        return { id: resourceID, source: textIn(sourceLanguage), target: textIn(targetLanguage) };
    });
    // Only an empty source drops a unit. An empty target stays, as that is what the translator is
    // to fill in.
    return { sourceLanguage, targetLanguage, units: units.filter(({ source }) => source !== '') };
}

export async function importTexts(store: ProjectStore): Promise<void> {
    const texts = store.project!.texts!;
    const { values } = await showGenericDialog(store, {
        dialogDefinition: {
            title: 'Import from XLIFF',
            fields: [
                { name: 'filePath', type: 'absolute-file', options: { filters: FILTERS }, validators: [validators.required] },
                { name: 'targetLanguage', displayName: 'Import into language', type: 'enum', enumItems: languagesOf(texts), validators: [validators.required] }
            ]
        },
        values: { targetLanguage: texts.languages[0]?.languageID },
        okButtonText: 'Import'
    });
    await tell(async () => {
        // The bytes are decoded as UTF-8, and a byte order mark at the start is dropped.
        const { units, targetLanguage } = readXliff(new TextDecoder().decode(await projectFiles().read(values.filePath)));
        const language = await chooseLanguage(texts, values.targetLanguage, targetLanguage);
        // The question was answered with neither language, and nothing has been changed so far.
        if (language === undefined) return;
        const count = takeTranslations(store, units, language);
        notify(`Updated ${count} translation(s) in language ${language}`);
    });
}

/** Texts of one language in the place of another's are hardly ever meant: the file says which they are in. */
async function chooseLanguage({ languages }: Texts, chosen: string, ofFile: string): Promise<string | undefined> {
    // There is nothing to ask if the file agrees with the choice, or if the project lacks its
    // language and so has no better place for the texts. IDs must be equal as a whole: "de" in the
    // file does not match "de-AT".
    if (ofFile === chosen || !languages.some(({ languageID }) => languageID === ofFile)) return chosen;
    const detail = `Imported into "${chosen}", they take the place of the texts that are there.`;
    const answer = await choose(`The texts of this file are in the language "${ofFile}".`, detail, [`Import into "${ofFile}"`, `Import into "${chosen}"`, 'Cancel']);
    // The answer is the caption of a button, so these words must stay the same as those offered
    // above. "Cancel" matches neither language and gives undefined.
    return [ofFile, chosen].find(language => answer === `Import into "${language}"`);
}

/** Takes what has a translation and a place for it, in one step. Answers how many there were. */
export function takeTranslations(store: ProjectStore, units: Translations['units'], language: string): number {
    // Built once, so that each unit is found without a search through the resources.
    const resources = new Map(store.project!.texts!.resources.map(resource => [resource.resourceID, resource]));
    return store.undoManager.inGroup(() => {
        let count = 0;
        for (const { id, target } of units) {
            const translation = resources.get(id)?.translations.find(({ languageID }) => languageID === language);
            // Skips an ID that is unknown, a resource without this language and an empty target.
            // An empty target thus never wipes out a text that is there.
            if (!translation || !target) continue;
            store.updateObject(translation, { text: target });
            // A text equal to the present one counts as well.
            count++;
        }
        return count;
    });
}

/**
 * Catches what the action throws as well as its rejected promise. The returned promise is
 * fulfilled even after an error, so callers do not learn of it.
 */
async function tell(action: () => Promise<void>): Promise<void> {
    try {
        await action();
    } catch (reason) {
        reportError(messageOf(reason));
    }
}
