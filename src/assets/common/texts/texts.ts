/*
 * Holds a project's texts as a list of languages and a list of resources, whose translations refer
 * to a language by its ID string. Nothing but that string ties the two lists together, so hooks
 * keep them in step: renaming a language rewrites the ID in its translations, deleting one deletes
 * them, and adding a language or a resource fills in the empty translations it needs. Progress is
 * worked out from the translations that aren't blank. Texts counts them for all languages in one
 * pass, and a language looks up its own share there.
 */
import { validators } from '../../../base/common/validators.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getChildOfObject } from '../../../project/common/model/value-object.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { deleteObjects } from '../../../project/common/undo/commands.ts';
import { getUniquePropertyValue } from '../../../project/common/undo/unique-values.ts';

declare module '../../../project/common/project/project-parts.ts' {
    // Optional, since a project can lack this part. The code below asserts that it is there, as
    // its objects live inside it.
    interface ProjectParts {
        texts?: Texts;
    }
}

/* The texts of a project in several languages. Every resource holds one translation for each language. */

export const isTranslated = ({ text }: Translation): boolean => Boolean(text?.trim());

export class Translation extends QelObject {
    /**
     * With "declare" these are types only. A real class field could be reset to undefined after
     * the base constructor has run.
     */
    declare languageID: string;
    declare text: string;

    static override classInfo: ClassInfo<Translation> = makeClassInfo({
        defaultValue: { languageID: '', text: '' },
        properties: [
            { name: 'languageID', type: PropertyType.String },
            { name: 'text', type: PropertyType.String }
        ],
        // The translation's parent is the array and the parent of that is the resource, hence the
        // two steps up. The message points to the languageID, which tells which of the resource's
        // translations is blank.
        check: (translation, messages) => {
            if (isTranslated(translation)) return;
            const { resourceID } = getParent(getParent(translation)!) as TextResource;
            messages.push(new Message(MessageType.WARNING, `"${resourceID}" not translated`, getChildOfObject(translation, 'languageID')));
        }
    });
}
registerClass('Translation', Translation);

/**
 * Takes lists as well as single objects, because newItem and the interceptors below get the array
 * and not its owner.
 */
const textsOf = (object: QelObject | QelObject[]): Texts => (getProject(object) as Project).texts!;

/**
 * The result is a new array, so callers can update or delete the translations while they walk
 * through it.
 */
const translationsInto = (texts: Texts, languageID: string): Translation[] =>
    texts.resources.flatMap(({ translations }) => translations.filter(translation => translation.languageID === languageID));

/** A language that is shown stays so with its new name, and when that is taken back. */
function keepShown(language: Language, newID: string): void {
    const { undoManager, uiStateStore } = getProjectStore(language);
    // Read out now, because the two closures run later, when the language may already have its new
    // name.
    const { languageID } = language;
    // The selection is compared when the command runs, not when it is made. After a rename from
    // "en" to "de", undo turns a selected "de" back into "en", but leaves the selection alone if
    // another language is shown by then.
    const rename = (from: string, to: string) => () => {
        if (uiStateStore?.selectedLanguageID === from) uiStateStore.selectedLanguageID = to;
    };
    undoManager.executeCommand({ description: `Show language: ${newID}`, objects: [language], execute: rename(languageID, newID), undo: rename(newID, languageID) });
}

export class Language extends QelObject {
    declare languageID: string;

    /** From 0 to 1. */
    get progress(): number {
        // With 4 resources, 3 of them translated, this gives 0.75. A language without any
        // translated text has no entry in the map and counts as 0, and a project without resources
        // gives 0 instead of dividing by zero.
        const { resources, translatedCounts } = textsOf(this);
        return resources.length ? (translatedCounts.get(this.languageID) ?? 0) / resources.length : 0;
    }

    static override classInfo: ClassInfo<Language> = makeClassInfo({
        properties: [{ name: 'languageID', type: PropertyType.String, unique: true, displayName: 'Language ID' }],
        label: ({ languageID }) => languageID,
        nameProperty: 'languageID',
        newItem: async list => newObject(getProjectStore(list), Language, { languageID: await askForId(list, 'New Language', 'languageID') }),
        updateObjectValueHook: (language, { languageID }) => {
            // Updates of other properties come without a languageID, and setting the same one
            // again changes nothing.
            if (typeof languageID !== 'string' || languageID === language.languageID) return;
            const { updateObject } = getProjectStore(language);
            // The language still has its old ID at this point, and its translations can only be
            // found by that. They have to be collected before the ID changes.
            for (const translation of translationsInto(textsOf(language), language.languageID)) updateObject(translation, { languageID });
            keepShown(language, languageID);
        },
        // The translations lie inside the resources, not inside the language, so they have to be
        // deleted separately.
        deleteObjectRefHook: (language, options) => {
            // A language that is only moved keeps its translations.
            if (!options?.dropPlace) deleteObjects(translationsInto(textsOf(language), language.languageID));
        }
    });
}
registerClass('Language', Language);

export class TextResource extends QelObject {
    declare resourceID: string;
    declare translations: Translation[];

    /**
     * From 0 to 1 too, but across languages: 2 filled translations with 5 languages give 0.4.
     * Without languages it is 0.
     */
    get progress(): number {
        const { languages } = textsOf(this);
        return languages.length ? this.translations.filter(isTranslated).length / languages.length : 0;
    }

    static override classInfo: ClassInfo<TextResource> = makeClassInfo({
        properties: [
            { name: 'resourceID', type: PropertyType.String, unique: true, displayName: 'Resource ID' },
            { name: 'translations', type: PropertyType.Array, typeClass: Translation, propertyGridRowComponent: 'translations' }
        ],
        label: ({ resourceID }) => resourceID,
        nameProperty: 'resourceID',
        newItem: async list => {
            const resourceID = await askForId(list, 'New Text Resource', 'resourceID', 'Resource ID');
            // One blank translation for each language, so that a new resource has the same set as
            // the existing ones. The languages are read after the dialog has closed.
            const translations = textsOf(list).languages.map(({ languageID }) => ({ languageID, text: '' }));
            return newObject(getProjectStore(list), TextResource, { resourceID, translations });
        }
    });
}
registerClass('TextResource', TextResource);

export class Texts extends QelObject {
    declare languages: Language[];
    declare resources: TextResource[];

    /** For each language. */
    get translatedCounts(): ReadonlyMap<string, number> {
        // Only languages with at least one translated text get an entry, so readers have to take a
        // missing one as 0.
        const counts = new Map<string, number>();
        for (const { translations } of this.resources)
            for (const translation of translations) if (isTranslated(translation)) counts.set(translation.languageID, (counts.get(translation.languageID) ?? 0) + 1);
        return counts;
    }

    /**
     * This runs while the class is being defined, so Language and TextResource must stand above
     * it. The two interceptors are function declarations, which are hoisted, and may stand below.
     */
    static override classInfo: ClassInfo<Texts> = makeClassInfo({
        defaultValue: { languages: [], resources: [] },
        icon: 'svg:language',
        properties: [
            { name: 'languages', type: PropertyType.Array, typeClass: Language, interceptAddObject: addTranslations },
            { name: 'resources', type: PropertyType.Array, typeClass: TextResource, interceptAddObject: fitTranslations }
        ]
    });
}
registerClass('Texts', Texts);
// Every language's progress reads this map, and building it goes through all translations of all
// resources.
cacheGetters(Texts, ['translatedCounts']);

/** A new language begins with an empty translation of every resource, in the same step. */
function addTranslations(languages: QelObject[], language: QelObject): QelObject {
    const store = getProjectStore(languages);
    // A copy of a language is added under a name of its own.
    const languageID: string = getUniquePropertyValue(languages, 'languageID', (language as Language).languageID);
    // A resource that already has a translation with this ID keeps it and gets no second one.
    for (const { translations } of textsOf(languages).resources)
        if (!translations.some(translation => translation.languageID === languageID))
            store.addObject(translations, newObject(store, Translation, { languageID, text: '' }));
    return language;
}

/** A resource that comes from another project gets the languages of this one. */
function fitTranslations(resources: QelObject[], resource: QelObject): QelObject {
    const { resourceID, translations } = resource as TextResource;
    const { languages } = textsOf(resources);
    // Should a language occur twice in the resource, its last text is the one that counts here.
    const texts = new Map(translations.map(({ languageID, text }) => [languageID, text]));
    // Equal size and every language found mean that both sets are the same, so the resource can be
    // added as it is.
    if (texts.size === languages.length && languages.every(({ languageID }) => texts.has(languageID))) return resource;
    // With the languages "en" and "de", a resource that brings "en" and "fr" keeps its "en" text,
    // gets an empty "de" and loses "fr". The order becomes that of the project's languages.
    const fitting = languages.map(({ languageID }) => ({ languageID, text: texts.get(languageID) ?? '' }));
    return newObject(getProjectStore(resources), TextResource, { resourceID, translations: fitting });
}

async function askForId(list: QelObject[], title: string, property: string, displayName?: string): Promise<string> {
    // Gives null for a free name and the message for a taken one. The dialog's field is always
    // called "name", while the property it is compared with differs between languages and
    // resources.
    const isFree = ({ name }: { readonly name?: string }) =>
        list.some(other => (other as unknown as Record<string, unknown>)[property] === name) ? 'This field has no unique value.' : null;
    const { values } = await showGenericDialog(getProjectStore(list), {
        dialogDefinition: { title, fields: [{ name: 'name', type: 'string', ...(displayName && { displayName }), validators: [validators.required, isFree] }] },
        values: {},
        modal: true,
        backdrop: 'static'
    });
    return values.name;
}
