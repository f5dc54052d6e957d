/*
 * Feeds the readers and matchers of this folder small literal inputs, some ambiguous or malformed,
 * and compares whole results, so that order and left-out entries count too.
 */
import { expect, it } from 'vitest';
import { findScripts, readFileNames } from './folder-listing.ts';
import { matchLists } from './match-lists.ts';
import { findLatest, isSameVersion, readModuleReleases } from './releases.ts';
import { readScriptsCatalog } from './scripts-catalog.ts';

const FOLDER = '"a.py,BIN,12","b.txt,BIN,3","a.res,BIN,5","C.PY,BIN,1","a.2.py,BIN,9","a.2.res,BIN,9","Docs,FOLD,0"';

it('finds scripts with the files that belong to them', () => {
    // "a.2.res" starts with both "a." and "a.2.", and the longer name wins; "b.txt" and "Docs"
    // have no owner. "C" takes its version from the previous scripts, while toEqual lets the
    // undefined versions of the others pass as missing.
    expect(findScripts(readFileNames(FOLDER), [{ name: 'C', version: '1.0', files: [] }])).toEqual([
        { name: 'a', files: ['a.py', 'a.res'] },
        { name: 'C', version: '1.0', files: ['C.PY'] },
        { name: 'a.2', files: ['a.2.py', 'a.2.res'] }
    ]);
    expect(readFileNames('')).toEqual([]);
});

// In the third case the exact pass gives "a_b" away before the pass by file names could hand it to
// "a/b", which stands first.
it.each([
    [['ramp'], ['ramp'], ['ramp=ramp']],
    [['a/b'], ['a_b'], ['a/b=a_b']],
    [['a/b', 'a_b'], ['a_b'], ['a/b=', 'a_b=a_b']],
    [['a/b', 'a_b'], ['soak', 'A_B'], ['a/b=', 'a_b=A_B', '=soak']]
])('brings the lists %o together with %o', (names, onInstrument, expected) => {
    const matched = matchLists(names.map(name => ({ name })), onInstrument.map(name => ({ name, date: new Date(0) })));
    expect(matched.map(({ list, onInstrument }) => `${list?.name ?? ''}=${onInstrument?.name ?? ''}`)).toEqual(expected);
});

it('reads only what makes sense of what others have published', () => {
    const asset = { name: 'qp40.hex', browser_download_url: 'https://host/qp40.hex', digest: 'sha256:00' };
    const releases = [{ tag_name: 'v1.9', assets: [asset, asset] }, { tag_name: 'v1.10' }, { tag_name: 5 }, null];
    expect(readModuleReleases(releases)).toEqual([{ version: '1.9', url: asset.browser_download_url, tag: 'v1.9', digest: 'sha256:00' }]);
    expect(readModuleReleases({ message: 'rate limit exceeded' })).toEqual([]);
    // Equal versions don't replace the one found earlier, so "v1.10" stays although "1.10"
    // follows.
    expect(findLatest(['v1.9', 'v1.10', '1.10'])).toBe('v1.10');
    expect([isSameVersion('v1.10', '1.10.0'), isSameVersion('1.1', '1.10')]).toEqual([true, false]);
    const versions = [{ version: '1', files: ['demo.py'] }, { version: '2', files: [] }];
    // "demo.py" replaces the last part of the catalog's address. Version 2 has no files, and
    // "other" lacks the required versions.
    expect(readScriptsCatalog([{ name: 'demo', versions }, { name: 'other' }, 7], 'https://host/a/catalog.json')).toEqual([
        { name: 'demo', description: '', versions: [{ version: '1', files: ['https://host/a/demo.py'] }] }
    ]);
    expect(readScriptsCatalog('Not found', 'https://host')).toEqual([]);
});
