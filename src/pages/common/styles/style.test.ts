/*
 * Tests styles from the text of their widths up to the messages of the check. The parsers are
 * called directly; the tests of inheritance, CSS and checks open small projects from plain objects
 * and look their styles up by name. One import is there for its effect alone, the registration of
 * the page classes. The last test replaces the project dialogs with a mock.
 */
import { expect, test, vi } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import type { Message } from '../../../project/common/model/message.ts';
import '../register-pages.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { addItem } from '../../../project/common/store/items.ts';
import { checkStyle } from './check-style.ts';
import { Style } from './style.ts';
import { getRadiusSpec, getRect } from './style-values.ts';

// Each row holds the input, the sides in the order top, right, bottom, left, and the error. The
// row with 300 shows that a bad part doesn't spoil the good one.
test.each([
    ['4', [4, 4, 4, 4], null],
    ['1 2', [1, 2, 1, 2], null],
    ['1 2 3', [1, 2, 3, 1], null],
    ['1 2 3 4', [1, 2, 3, 4], null],
    ['10 300', [10, 0, 10, 0], '"right/left" value must be >= 0 && <= 255'],
    ['1 2 3 4 5', [0, 0, 0, 0], 'invalid value'],
    [256, [0, 0, 0, 0], 'value must be >= 0 && <= 255'],
    [true, [0, 0, 0, 0], 'invalid value type'],
    ['', [0, 0, 0, 0], 'value is not a valid number']
])('the sides of %j', (text, [top, right, bottom, left], error) => {
    expect(getRect(text)).toEqual({ rect: { top, right, bottom, left }, error });
});

test('the corners of a box, with other vertical radii behind a slash', () => {
    const { spec } = getRadiusSpec('10 20 / 5');
    // Two horizontal numbers alternate around the box, so bottom right is 10 again, while the
    // single 5 behind the slash goes to every corner.
    expect([spec.topLeftX, spec.topRightX, spec.bottomRightX, spec.topLeftY, spec.bottomLeftY]).toEqual([10, 20, 10, 5, 5]);
    expect(getRadiusSpec('1/2/3').error).toBe('invalid value');
});

/**
 * Each project has one font, 'small', for styles to name. The lookup promises a result to the type
 * checker, so a misspelt name shows up only when the test uses it.
 */
const withStyles = (projectType: string, styles: object[]) => {
    const project = openProject({ projectType, styles, fonts: [{ name: 'small' }] });
    return (name: string) => project.allStyles.find(style => style.name === name)!;
};

test('values come from the named style, else from the one around, else from the defaults of devices', () => {
    const styles = [
        { name: 'base', backgroundColor: '#112233', font: 'small', childStyles: [{ name: 'inner', color: 'red' }] },
        { name: 'button', useStyle: 'base', paddingHorizontal: 4, paddingVertical: 2 },
        { name: 'lost', useStyle: 'missing' },
        { name: 'a', useStyle: 'b' },
        { name: 'b', useStyle: 'a' }
    ];
    const find = withStyles('firmware', styles);
    // 'inner' names no parent and takes its background from 'base', the style around it. 'button'
    // gets its font through `useStyle`.
    expect([find('inner').getColor('color'), find('inner').getColor('backgroundColor'), find('button').fontObject?.name]).toEqual(['#ff0000', '#112233', 'small']);
    // The two paddings of 'button' join into one text, vertical first. 'lost' names a style that
    // doesn't exist and falls back to the default colour. 'a' and 'b' name each other, and the
    // lookup must end with `undefined` instead of running on forever.
    expect([find('button').padding, find('lost').getColor('color'), find('a').getStyleProperty('color')]).toEqual(['2 4', '#000000', undefined]);
    // The same style in a dashboard has no border colour, although the attribute declares a
    // default.
    expect(withStyles('dashboard', styles)('base').getStyleProperty('borderColor')).toBeUndefined();
});

test('a dashboard draws styles by classes that nest, the farthest parent first', () => {
    const find = withStyles('dashboard', [
        { name: 'base style', padding: '2 4', borderSize: '1 2', activeColor: 'darken(#ff0000, 50%)' },
        { name: 'button', useStyle: 'base style', fontSize: '12', alignVertical: 'bottom', css: '&:hover { color: red; }' }
    ]);
    // Compares the whole text, so it also pins the order of the lines and the absence of a
    // `:focus` block, for which no colour is set.
    expect(find('base style').cssDeclarations).toBe('border-width: 1px 2px;\npadding: 2px 4px;\n&:active {\n\tcolor: #800000;\n}');
    // 'button' sets only the vertical alignment; the horizontal one is filled in as centred. Its
    // own CSS follows the generated lines.
    expect(find('button').cssDeclarations).toContain('font-size: 12px;\ndisplay: flex;\njustify-content: center;\nalign-items: flex-end;\n&:hover');
    expect(find('button').classNames).toEqual([find('base style').globalClassName, find('button').globalClassName]);
    // The name of the style contains a space, which a class name can't.
    expect(find('base style').globalClassName).toMatch(/^[\w-]+$/);
});

test('the check names what a device could not draw', () => {
    const find = withStyles('firmware', [
        { name: 'good', font: 'small', borderRadius: '1 2 3 4 / 5 6 7 8', color: 'lighten(red, 10%)' },
        { name: 'bad', font: 'gone', borderSize: '300', backgroundColor: 'nothing' },
        { name: 'heir', useStyle: 'bad', borderSize: '1', backgroundColor: 'red' },
        { name: 'orphan', useStyle: 'missing', backgroundImage: 'lost' }
    ]);
    // Returns the texts in the order in which the check pushed them. The expectations are exact
    // lists, so moving a check changes the result.
    const textsOf = (name: string) => {
        const messages: Message[] = [];
        checkStyle(find(name), messages);
        return messages.map(({ text }) => text);
    };
    // 'good' names just a font, radii and a colour; the other values that a device needs come from
    // the defaults.
    expect(textsOf('good')).toEqual([]);
    expect(textsOf('bad')).toEqual(['invalid color', '"Font": "gone" not found.', '"Border size": value must be >= 0 && <= 255.']);
    // 'heir' replaces the bad border and background of its parent, so the font that it inherits is
    // all that is left to report.
    expect(textsOf('heir')).toEqual(['"Font": "gone" not found.']);
    // 'orphan' has no font either, but isn't told so: the device checks are skipped while the
    // parent is missing.
    expect(textsOf('orphan')).toEqual(['"Use style": "missing" not found.', '"Background image": "lost" not found.']);
});

test('a new style sets nothing itself: what applies elsewhere is no value of its own', () => {
    const find = withStyles('firmware', [{ name: 'base', color: '#102030' }]);
    const base = find('base');
    // At this point the style has been created but not added to the project's list.
    const style = newObject(base.store, Style, { name: 'new', useStyle: 'base' });
    expect(style.color).toBeUndefined();
    // Added to the project, the same style resolves the colour through `useStyle`. The lookup is
    // made on what `addObject` returns.
    expect(base.store.addObject(getProject(base).styles!, style).getStyleProperty('color')).toBe('#102030');
});

test.each(['styles', 'colors', 'themes'] as const)('a click beside the dialog for new %s leaves it open', async name => {
    // Rejecting is how the dialog reports that it was dismissed. `addItem` has to absorb that, or
    // the awaited call below would fail the test.
    const showGenericDialog = vi.fn().mockRejectedValue(undefined);
    provideProjectDialogs({ showGenericDialog });
    await addItem(openProject({ styles: [], colors: [], themes: [] })[name]!);
    // Only the static backdrop matters here; the store and the remaining options may be anything.
    expect(showGenericDialog).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ backdrop: 'static' }));
});
