/*
 * Checks that renaming a theme or a language also changes the expressions of the steps that refer
 * to it by name. The project is built in memory, with one step of each kind on a page.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/register-pages.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import '../register-actions.ts';
import { describeFlow } from '../testing/describe-flow.ts';

test('steps that choose a theme or a language follow its name, where they give it', () => {
    const steps = { theme: { type: 'SetColorTheme', theme: 'last == "Dark" ? "Light" : "Dark"' }, language: { type: 'SelectLanguage', language: '"en"' } };
    const project = openProject({
        projectType: 'firmware',
        globalVariables: [{ name: 'last', type: 'string' }],
        themes: ['Dark', 'Light'].map(name => ({ name, colors: [] })),
        texts: { languages: [{ languageID: 'en' }], resources: [] },
        userPages: [{ name: 'Main', ...describeFlow(steps) }]
    });
    renameObject(project.themes[0]!, 'Night');
    renameObject(project.texts!.languages[0]!, 'en-GB', 'languageID');
    // The first "Dark" is only compared with a variable and stays; the second is a result of the
    // expression, so it names the theme and becomes "Night".
    expect(project.userPages[0]!.components).toMatchObject([{ theme: 'last == "Dark" ? "Light" : "Night"' }, { language: '"en-GB"' }]);
});
