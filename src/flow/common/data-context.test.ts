/*
 * Tests how data contexts find, override, reset and record the values of variables, and how
 * defaults are read in projects with and without flows. Most tests open a small project, build a
 * root context on it and derive children, then compare what reading gives at different places of
 * the chain. The last one evaluates an expression and checks that its project can be collected
 * afterwards.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { autorun } from 'mobx';
import { describe, expect, test, vi } from 'vitest';
import { newObject } from '../../project/common/file/create-object.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { loadProject } from '../../project/common/store/project-text.ts';
import { DataContext } from './data-context.ts';
import { evalExpression } from './expression/expression.ts';
import { openProject } from './testing/open-project.ts';
import type { TestPage } from './testing/test-page.ts';
import './testing/test-page.ts';
import { Variable } from './variables/variable.ts';

const local = (name: string, defaultValue: unknown = 'null') => ({ name, fullName: name, type: 'integer', defaultValue });

describe('values of variables', () => {
    const makeRoot = () => new DataContext(openProject({ globalVariables: [{ name: 'x', type: 'integer', defaultValue: '5' }] }));

    test('start with the defaults and return to them', () => {
        const root = makeRoot();
        const seen: unknown[] = [];
        // The autorun records the value at once and again after each change. Since clear empties
        // and refills the map in one action, no undefined appears between 7 and 5.
        const dispose = autorun(() => seen.push(root.get('x')));
        root.set('x', 7);
        root.clear();
        dispose();
        expect(seen).toEqual([5, 7, 5]);
        expect(() => root.set('nope', 1)).toThrow('variable "nope" not found');
    });

    test('are written where their variable belongs', () => {
        const root = makeRoot();
        // Three contexts in a row: the innermost owns no variables, so y is written to the middle
        // one and x to the root. Lookup goes outwards only, which is why the root doesn't know y.
        const child = root.createWithLocalVariables([local('y')]).createWithDefaultValueOverrides({});
        child.set('y', 1);
        child.set('x', 2);
        expect([child.get('y'), child.get('x'), root.get('x'), root.has('y')]).toEqual([1, 2, 2, false]);
    });

    test('can be overridden for a part of a page', () => {
        const root = makeRoot();
        // An override wins over the value that the root already holds for x, yet leaves the root's
        // own 5 untouched.
        const item = root.createWithDefaultValueOverrides({ $index: 3, $indexes: [3, 0], x: 9 });
        expect([item.get('$index'), item.has('$index'), root.has('$index')]).toEqual([3, true, false]);
        expect([item.get('x'), root.get('x')]).toEqual([9, 5]);
    });

    test('are kept for the record of a run as far as they can be written', () => {
        const root = makeRoot().createWithLocalVariables([local('good', '1'), local('bad')]);
        const circular: Record<string, unknown> = {};
        circular.self = circular;
        // This context owns "bad", so the circular object lands in its own map. JSON can't write
        // it and the entry is skipped; x is absent because debugInfo covers one context, not its
        // parents.
        root.set('bad', circular);
        expect(root.debugInfo).toEqual({ runtimeValues: { good: 1 } });
    });
});

test.each([
    ['boolean', ' TRUE ', true],
    ['boolean', 'yes', undefined],
    ['boolean', 'constructor', undefined],
    ['integer', '12abc', 12],
    ['float', '1.5', 1.5],
    ['array', '[1, 2]', [1, 2]],
    ['string', 'plain text', 'plain text']
])('without flows a default value of type %s is the text %j', (type, defaultValue, expected) => {
    const project = openProject({ projectType: 'firmware' });
    const root = new DataContext(project);
    const store = getProjectStore(project);
    const variable = { name: 'late', type, defaultValue };
    // Added after the context was built, so the variable has no runtime value and reading falls
    // back to the text of its default.
    store.addObject(project.variables.globalVariables, newObject(store, Variable, variable));
    expect(root.get('late')).toEqual(expected);
});

test('an enumeration value may be the name of a member', () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const enums = [{ name: 'E', members: ['A', 'B', 'C'].map(name => ({ name, automaticValue: true })) }];
    const root = new DataContext(openProject({ enums, globalVariables: [{ name: 'e', type: 'enum:E', defaultValue: 'E.A' }] }));
    root.set('e', 'B');
    expect(root.getEnumValue('e')).toBe(1);
    // Z is no member: its position is -1, which is reported once and becomes 0. B above is found
    // at position 1 without a report.
    root.set('e', 'Z');
    expect(root.getEnumValue('e')).toBe(0);
    expect(error).toHaveBeenCalledOnce();
});

test('variables of an imported project mean what that project holds', () => {
    const enums = [{ name: 'E', members: ['A', 'B'].map(name => ({ name, automaticValue: true })) }];
    const variable = { name: 'e', type: 'enum:E', defaultValue: 'E.B' };
    const project = openProject({ general: { imports: [{ projectFilePath: 'lib', importAs: 'lib' }] } });
    const store = getProjectStore(project);
    const library = loadProject(store, {
        settings: { general: { projectType: 'dashboard' }, build: {} },
        variables: { globalVariables: [variable], structures: [], enums },
        userWidgets: [{ name: 'Dial', components: [], localVariables: [variable] }]
    });
    const importedBy = [...project.settings.general.imports];
    // The library has to be among the open projects, linked to the import, before the context is
    // built, because the root evaluates global defaults in its constructor.
    store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy }];
    const root = new DataContext(project);
    const [dial] = (library as unknown as { userWidgets: TestPage[] }).userWidgets;
    // The main project is given no enumeration E, so E.B becomes 1 only if both variables are
    // evaluated in the library.
    expect([root.get('lib.e'), root.createWithLocalVariables(dial!.localVariables).get('e')]).toEqual([1, 1]);
    root.set('lib.e', 'B');
    expect(root.getEnumValue('lib.e')).toBe(1);
});

test('an evaluated text does not keep its project in memory', async () => {
    setFlagsFromString('--expose-gc');
    // The flag takes effect for contexts made after it is set, so gc is fetched from a new one.
    const collectGarbage = runInNewContext('gc') as () => void;
    // A function of its own, so that no local variable of the test still holds the project; only
    // the weak reference leaves it.
    const evaluateAndClose = () => {
        const project = openProject({ globalVariables: [{ name: 'x', type: 'integer', defaultValue: '5' }] });
        const context = { dataContext: new DataContext(project), projectStore: getProjectStore(project) };
        // What comes again is kept.
        expect([1, 2, 3].map(() => evalExpression(context, project, 'x + 1'))).toEqual([6, 6, 6]);
        return new WeakRef(project);
    };
    const closed = evaluateAndClose();
    // A weak reference keeps its target alive until the current job ends, both when made and when
    // read, so collecting has to be tried again later.
    await vi.waitFor(() => {
        collectGarbage();
        expect(closed.deref() === undefined).toBe(true);
    });
});
