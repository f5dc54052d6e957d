/*
 * Tests that the texts of a project stay consistent: translations follow the languages,
 * expressions follow the ID of a resource, and the shown language follows its renaming. The
 * changes go through the store, because the adjustments that come with a change have to be undone
 * together with it. The later tests send texts through XLIFF and back, and read files written as
 * plain strings in the ways of other programs.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { searchForReference } from '../../../project/common/search/reference-search.ts';
import { tryToRename } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import '../register-assets.ts';
import { collect, takeTranslations } from './exchange-texts.ts';
import { Language, TextResource } from './texts.ts';
import { readXliff, writeXliff } from './xliff.ts';

test('translations follow their languages, each in one step', () => {
    const texts = openProject({
        texts: {
            languages: [{ languageID: 'en' }, { languageID: 'de' }],
            resources: [{ resourceID: 'hello', translations: [{ languageID: 'en', text: 'Hello' }, { languageID: 'de', text: ' ' }] }]
        }
    }).texts!;
    // This is the first language and not a store; it serves to look up the store, as any object of
    // the project could.
    const store = texts.languages[0]!;
    // The methods are taken off the store and called on their own, so they must work without
    // `this`.
    const { undoManager, addObject, updateObject, deleteObject } = getProjectStore(store);
    // Trimmed, so that the German text, a single blank, and the texts of new languages compare as
    // empty.
    const translations = () => texts.resources[0]!.translations.map(({ languageID, text }) => `${languageID}:${text.trim()}`);
    const steps = [
        () => addObject(texts.languages, newObject(getProjectStore(store), Language, { languageID: 'fr' })),
        () => updateObject(texts.languages[1]!, { languageID: 'de-AT' }),
        () => deleteObject(texts.languages[0]!)
    ];
    // What the translations are after each step: French added, German renamed, English deleted.
    const after = [['en:Hello', 'de:', 'fr:'], ['en:Hello', 'de-AT:', 'fr:'], ['de-AT:', 'fr:']];
    steps.forEach((step, index) => {
        step();
        expect(translations()).toEqual(after[index]);
    });
    // Undoing goes backwards: to the state after the second step, after the first, and to the
    // start. One undo for each shows that a language and its translations change in one step.
    for (const expected of [after[1], after[0], ['en:Hello', 'de:']]) {
        undoManager.undo();
        expect(translations()).toEqual(expected);
    }
    // English has its one text. German has only a blank, which counts as not translated, so the
    // resource is at one of two.
    expect([texts.languages[0]!.progress, texts.resources[0]!.progress]).toEqual([1, 0.5]);
});

test('a pasted language gets translations under the name that it is given, wherever it is put', () => {
    const texts = openProject({
        texts: { languages: [{ languageID: 'en' }], resources: [{ resourceID: 'hello', translations: [{ languageID: 'en', text: 'Hello' }] }] }
    }).texts!;
    const store = getProjectStore(texts);
    // Makes a new object at each call, always with an ID that is already taken.
    const copy = () => newObject(store, Language, { languageID: 'en' });
    const translated = () => texts.resources[0]!.translations.map(({ languageID }) => languageID);
    // Three ways into the list: at the end, after an object, and as one of several. Each has to
    // give the copy a free ID before translations are made for it.
    store.addObject(texts.languages, copy());
    store.insertObjectAfter(texts.languages[0]!, copy());
    store.addObjects(texts.languages, [copy()]);
    expect(translated()).toEqual(['en', 'en_1', 'en_2', 'en_3']);
    const moved = texts.languages[3]!;
    // With a drop place the deletion is the first half of a move. The language must come back
    // under its own ID, without another suffix, and with its translation.
    store.deleteObject(moved, { dropPlace: texts.languages });
    store.insertObjectBefore(texts.languages[0]!, moved);
    expect(translated()).toEqual(['en', 'en_1', 'en_2', 'en_3']);
});

test('expressions follow a text that gets another ID', () => {
    // Only the second and the third part refer to the resource "hello". The first is a plain text,
    // and "he" is another resource whose ID is the beginning of this one.
    const globalVariables = [{ name: 'hello', type: 'string', defaultValue: '"hello" + T"hello" + Flow.translate("hello") + T"he"' }];
    const project = openProject({ globalVariables, texts: { languages: [], resources: [{ resourceID: 'he', translations: [] }, { resourceID: 'hello', translations: [] }] } });
    expect(tryToRename(project.texts!.resources[1]!, 'good day', 'resourceID')).toBe(undefined);
    expect(project.variables.globalVariables[0]!.defaultValue).toBe('"hello" + T"good day" + Flow.translate("good day") + T"he"');
    // "he" is found once, in its own reference and not inside "hello". The search also yields
    // empty values, which are filtered out before counting.
    expect([...searchForReference(project, project.texts!.resources[0]!)].filter(Boolean)).toHaveLength(1);
});

test('the language that is shown stays so when it is renamed, and when that is taken back', () => {
    const store = getProjectStore(openProject({ texts: { languages: [{ languageID: 'en' }, { languageID: 'de' }], resources: [] } }));
    // Only the field that the test needs; the cast passes it off as the whole state.
    const uiState = { selectedLanguageID: 'de' } as NonNullable<typeof store.uiStateStore>;
    store.uiStateStore = uiState;
    store.updateObject(store.project!.texts!.languages[1]!, { languageID: 'de-AT' });
    expect(uiState.selectedLanguageID).toBe('de-AT');
    store.undoManager.undo();
    expect(uiState.selectedLanguageID).toBe('de');
});

test('a resource of another project is translated into the languages of this one', () => {
    const texts = openProject({ texts: { languages: [{ languageID: 'en' }, { languageID: 'de' }], resources: [] } }).texts!;
    const store = getProjectStore(texts);
    // French is unknown here and goes, German keeps its text, and English is added without one, so
    // it shows as its bare ID.
    store.addObject(texts.resources, newObject(store, TextResource, { resourceID: 'a', translations: [{ languageID: 'fr', text: 'Oui' }, { languageID: 'de', text: 'Ja' }] }));
    expect(texts.resources[0]!.translations.map(({ languageID, text }) => languageID + text)).toEqual(['en', 'deJa']);
});

test('texts go to translators and come back unchanged, in both versions of the format', () => {
    const resource = (resourceID: string, en: string, de: string) => ({ resourceID, translations: [{ languageID: 'en', text: en }, { languageID: 'de', text: de }] });
    // The first ID and text hold what XML treats specially: quotes, a line break, "<", "&" and
    // blanks at both ends. "none" has no English text and so must not be exported.
    const project = openProject({ texts: { languages: [{ languageID: 'en' }, { languageID: 'de' }], resources: [resource('a "b"\n', ' <5 V & more\r\n ', ''), resource('none', '', 'x'), resource('c', 'C', 'alt')] } });
    const store = getProjectStore(project);
    const content = collect(project.texts!, 'en', 'de');
    expect(content.units.map(({ id }) => id)).toEqual(['a "b"\n', 'c']);
    // XML readers turn a plain carriage return with line feed into a line feed. The text comes
    // back equal only if the writer escapes the carriage return.
    for (const version of ['1.2', '2.0'] as const) expect(readXliff(writeXliff(content, version))).toEqual(content);
    // XML 1.0 cannot hold this control character, not even escaped. The error names the unit, so
    // that the user can find the text.
    expect(() => writeXliff({ ...content, units: [{ id: 'bell', source: '\x07', target: '' }] }, '1.2')).toThrow('"bell"');
    expect(() => readXliff('<html></html>')).toThrow('This is no XLIFF file');

    // One unit to take, one without a translation and one with an unknown ID, hence the count of
    // 1. The text "alt" of "c" must survive the empty target.
    const units = [{ id: 'a "b"\n', source: '', target: 'neu' }, { id: 'c', source: '', target: '' }, { id: 'r9', source: '', target: 'x' }];
    expect(takeTranslations(store, units, 'de')).toBe(1);
    const german = () => project.texts!.resources.map(({ translations }) => translations[1]!.text);
    expect(german()).toEqual(['neu', 'x', 'alt']);
    store.undoManager.undo();
    expect(german()).toEqual(['', 'x', 'alt']);
});

/**
 * Takes the whole target element, so that a case can put markup inside it.
 */
const oldFile = (target: string) => `<xliff version="1.2"><file original="default"><body><trans-unit id="a"><source>Hi. You.</source>${target}</trans-unit></body></file></xliff>`;
/**
 * Takes the content of the unit. The note in front of it must not get into the text.
 */
const newFile = (unit: string) => `<xliff version="2.0"><file id="default"><unit id="a"><notes><note>Greeting</note></notes>${unit}</unit></file></xliff>`;
const segment = (source: string, target: string) => `<segment><source>${source}</source><target>${target}</target></segment>`;

// Each row has a name, a file and the target expected of its only unit. A unit with one segment
// still untranslated counts as having no translation, so that half a text does not replace a whole
// one. The last row puts the prefix "x:" into each opening and closing tag by a replacement.
test.each([
    ['marked segments', oldFile('<target><mrk mid="0">Ha.</mrk> <mrk mid="1">Du.</mrk></target>'), 'Ha. Du.'],
    ['what is set off in a text', newFile(segment('Hi', 'Ha <pc id="1">du <ph id="2"/>da</pc>!')), 'Ha du da!'],
    ['what stands between segments', newFile(`${segment('Hi.', 'Ha.')}<ignorable><source> </source></ignorable>${segment('You.', 'Du.')}`), 'Ha. Du.'],
    ['half a translation as none', newFile(segment('Hi.', 'Ha.') + segment('You.', '')), ''],
    ['names with a prefix, and line ends of Windows', oldFile('<target>Ha\r\nDu</target>').replace(/<(\/?)/g, '<$1x:'), 'Ha\nDu']
])('files of other programs: %s', (_what, file, target) => {
    expect(readXliff(file).units.map(unit => unit.target)).toEqual([target]);
});

test('units inside each other, which no translator writes, are one: their texts together would grow without end', () => {
    // Were each unit given the text of those inside it, the lengths 1 to 16,000 would add up to
    // about 128 million characters.
    const depth = 16_000;
    const units = '<unit><segment><source>a'.repeat(depth) + '</source></segment></unit>'.repeat(depth);
    // One unit is left, the outermost, and its source has the one letter of each level.
    expect(readXliff(`<xliff version="2.0"><file id="default">${units}</file></xliff>`).units.map(({ source }) => source.length)).toEqual([depth]);
});
