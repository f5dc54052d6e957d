/*
 * Checks the registered classes against what the type system can't guarantee: their records, their
 * declared fields, their way through JSON, and the check for names that occur twice. The classes
 * come from a registry that fills as modules load, so `beforeAll` imports the parts and starts the
 * editor before a test asks for them. The first two tests gather all faults in a list and compare
 * it with an empty one, so that one run shows everything that is wrong.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { backgroundCheck } from '../common/checks/background-check.ts';
import { createObject, newObject } from '../common/file/create-object.ts';
import { isJsonObject } from '../common/file/object-loader.ts';
import { objectToJS } from '../common/file/object-writer.ts';
import { eachMessage } from '../common/model/message.ts';
import { Section } from '../common/messages/output-sections.ts';
import type { ClassInfo, PropertyInfo } from '../common/model/class-info.ts';
import { getAllClasses, getTypeClass, qelClassToClassNameMap } from '../common/model/class-registry.ts';
import { getObjectPathAsString } from '../common/model/object-path.ts';
import { PropertyType } from '../common/model/property-type.ts';
import { initProjectEditor } from '../common/project-editor.ts';
import { loadProject } from '../common/store/project-text.ts';
import { Project } from '../common/project/project.ts';
import { ProjectStore } from '../common/store/project-store.ts';

/* What the compiler can't see in the records of classes, for every area that brings some. */

const SOURCES = join(import.meta.dirname, '../..');

beforeAll(async () => {
    // The dot after `common` stands for the separator of paths, whichever the platform has. Only
    // files directly in a `common` folder match: `common/a-part.ts` does, `common/b/a-part.ts`
    // doesn't.
    const parts = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).filter(file => /common.[\w-]+-part\.ts$/.test(file));
    // Nothing is taken from the modules: loading them is what counts, and it has to be over before
    // the editor starts.
    for (const file of parts) await import(join(SOURCES, file));
    await initProjectEditor();
});

/**
 * Types that are missing here, such as enums, are not compared: the lookup then falls back to the
 * type that the value has anyway.
 */
const JSON_TYPES: Partial<Record<PropertyType, string>> = {
    [PropertyType.Boolean]: 'boolean',
    [PropertyType.Number]: 'number',
    [PropertyType.String]: 'string',
    [PropertyType.MultilineText]: 'string',
    [PropertyType.ObjectReference]: 'string'
};

/**
 * Yields only the end of each sentence; the test puts class and property in front. One property
 * can have several faults.
 */
function* faultsOfProperty({ properties, defaultValue }: ClassInfo, propertyInfo: PropertyInfo): Generator<string> {
    const { name, type, typeClass, referencedObjectCollectionPath: path, enumItems, computed } = propertyInfo;
    const holdsObjects = type === PropertyType.Array || type === PropertyType.Object;
    if (holdsObjects && !typeClass) yield 'has no typeClass';
    // The parts of a project wait for the areas that own them.
    if (typeClass && !getTypeClass(propertyInfo) && properties !== Project.classInfo.properties) yield `has the unknown class ${String(typeClass)}`;
    // The items of an enum can also come from a collection of the project, so a path is enough.
    if (type === PropertyType.Enum && !enumItems && !path) yield 'has no enumItems';
    if (type === PropertyType.ObjectReference && !path) yield 'names objects of no collection';
    // Only the first step is looked up: for `variables/globalVariables` that is `variables`. The
    // rest of the path isn't checked.
    if (path && !(path.split('/')[0]! in Project.prototype)) yield `names objects of the unknown collection ${path}`;
    // The default of the class goes before that of the property. A null in the class counts as
    // none, so the property's own is looked at then.
    const value = defaultValue?.[name] ?? propertyInfo.defaultValue;
    // A value in place of an expression has a type of its own.
    if (value === undefined || value === null || computed || 'literal' in propertyInfo) return;
    // `typeof` can't tell a list from an object, so these two have tests of their own. A number
    // property with the default '1' gives 'string' where 'number' is expected, and that is a
    // fault.
    const isRight = holdsObjects ? (type === PropertyType.Array ? Array.isArray(value) : isJsonObject(value)) : typeof value === (JSON_TYPES[type] ?? typeof value);
    if (!isRight) yield `has a default value of another type`;
}

test('the records of all classes fit together', () => {
    const faults = getAllClasses().flatMap(objectClass => {
        const name = qelClassToClassNameMap.get(objectClass)!;
        const { classInfo } = objectClass;
        const inProperties = classInfo.properties.flatMap(propertyInfo =>
            [...faultsOfProperty(classInfo, propertyInfo)].map(fault => `${name}.${propertyInfo.name} ${fault}`)
        );
        // Compares the name of the constructor with the one it is registered under, since the
        // other tests and the messages rely on these names.
        return objectClass.name === name ? inProperties : [`${objectClass.name} is registered as ${name}`, ...inProperties];
    });
    expect(faults).toEqual([]);
});

test('each declared field stands in the record of its class: without that it never gets a value', () => {
    const classes = new Map(getAllClasses().map(objectClass => [objectClass.name, objectClass]));
    const faults: string[] = [];
    for (const file of readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })) {
        if (!/common.*\.ts$/.test(file) || file.endsWith('.test.ts')) continue;
        // The split looks ahead without consuming anything, so each part still begins with its own
        // `class` line. What stands before the first class becomes a part without a name.
        for (const part of readFileSync(join(SOURCES, file), 'utf8').split(/^(?=(?:export )?(?:abstract )?class )/m)) {
            // A part without a class line gives the empty name, which finds no class and is
            // skipped like classes that aren't registered.
            const objectClass = classes.get(/^(?:export )?(?:abstract )?class (\w+)/.exec(part)?.[1] ?? '');
            if (!objectClass) continue;
            const { properties, transient = [] } = objectClass.classInfo;
            // Fields that are listed as transient count as known, and so does `objID`, which is
            // allowed for every class.
            const names = new Set<string>([...properties.map(({ name }) => name), ...transient, 'objID']);
            // Exactly four spaces: only direct members of the class match, not what is nested
            // deeper. `    declare readonly width?: number;` gives `width`. Names that begin with
            // an underscore are let through below.
            for (const [, field] of part.matchAll(/^ {4}declare (?:readonly )?(\w+)[?!]?:/gm))
                if (!names.has(field!) && !field!.startsWith('_')) faults.push(`${objectClass.name}.${field}`);
        }
    }
    expect(faults).toEqual([]);
});

test('each class can make a new object, which comes back from its JSON', () => {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    for (const objectClass of getAllClasses()) {
        // Makes an object with its defaults, turns it into plain data and builds an object from
        // that again. A class that fails at any of these steps ends the test with its error.
        const copy = createObject(store, objectToJS(newObject(store, objectClass)), objectClass);
        expect(copy.constructor.name).toBe(objectClass.name);
    }
});

test('what two merged versions have under one name is told at both, wherever names are unique', async () => {
    // `twice('a', 'b')` gives a, a, b, b as separate objects, so each pair stands side by side in
    // its list.
    const twice = (...names: string[]) => names.flatMap(name => [{ name }, { name }]);
    // A local variable and a user property share the name 'speed': two lists of one page in which
    // names have to differ from each other.
    const flow = { components: [], connectionLines: [], localVariables: [{ name: 'speed', type: 'integer', defaultValue: '1' }], userProperties: [{ name: 'speed', type: 'integer' }] };
    const store = ProjectStore.create({ type: 'project-editor' });
    // 'Gauge' is both a page and a widget, so uniqueness across these two lists is tried as well.
    // 'other' and 'Main' occur once and must not be told.
    const project = loadProject(store, {
        settings: { general: { projectVersion: 'v3', projectType: 'lvgl', lvglVersion: '9.2.2', flowSupport: true }, build: { configurations: twice('Default') } },
        variables: {
            globalVariables: [...twice('limit'), { name: 'other' }].map(variable => ({ ...variable, type: 'integer', defaultValue: '1' })),
            structures: twice('Point'),
            enums: twice('Mode')
        },
        userPages: [{ name: 'Main', ...flow }, { name: 'Gauge', components: [] }],
        userWidgets: [{ name: 'Gauge', components: [] }],
        themesVersion: 2,
        colors: twice('accent'),
        themes: twice('Light'),
        lvglStyles: { styles: twice('card').map(style => ({ ...style, forWidgetType: 'LVGLButtonWidget' })) },
        lvglGroups: { groups: twice('keys') }
    });
    store.setProject(project, undefined);
    await backgroundCheck(store);
    const messages = [...eachMessage(store.outputSectionsStore.getSection(Section.CHECKS).messages.messages)];
    // A message may belong to the object or to its name. Cutting off `/name` makes `colors/0/name`
    // and `colors/0` the same place.
    const told = messages.filter(({ text }) => text.endsWith('is not unique.')).map(({ object }) => getObjectPathAsString(object!).replace(/\/name$/, ''));
    const lists = ['settings/build/configurations', 'variables/globalVariables', 'variables/structures', 'variables/enums', 'colors', 'themes', 'lvglStyles/styles', 'lvglGroups/groups'];
    // Eight lists with two places each, and four single places where the two of a pair stand in
    // different lists: twenty in all.
    const expected = [...lists.flatMap(list => [`${list}/0`, `${list}/1`]), 'userPages/0/localVariables/0', 'userPages/0/userProperties/0', 'userPages/1', 'userWidgets/0'];
    // Sorted, because the order of messages doesn't matter here. Their number does: a place that
    // is told twice fails the test.
    expect(told.sort()).toEqual(expected.sort());
});
