import { beforeEach, expect, test, vi } from 'vitest';
import { placePanel, savePlacement, stepAside } from './panel-placement.ts';

const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text)
});
beforeEach(() => stored.clear());

const window = { width: 1000, height: 800 };
const wanted = { width: 400, height: 300 };
const centred = { left: 300, top: 250, width: 400, height: 300 };

test.each([
    ['wanted size', wanted, centred],
    ['no height given', { width: 400 }, { left: 300, top: 40, width: 400, height: 720 }],
    ['larger than the window', { width: 5000, height: 5000 }, { left: 50, top: 40, width: 900, height: 720 }]
])('opens centred: %s', (_, size, placement) => {
    expect(placePanel('a', size, window)).toEqual(placement);
});

test.each([
    ['inside', { left: 10, top: 20, width: 300, height: 200 }, { left: 10, top: 20, width: 300, height: 200 }],
    ['beyond the far corner', { left: 900, top: 790, width: 300, height: 200 }, { left: 700, top: 600, width: 300, height: 200 }],
    ['larger than the window', { left: 50, top: -9, width: 1400, height: 200 }, { left: 0, top: 0, width: 1400, height: 200 }]
])('reopens where it was closed: %s', (_, saved, placement) => {
    savePlacement('a', saved);
    expect(placePanel('a', wanted, window)).toEqual(placement);
});

test('opens centred when the stored placement is of several panels, incomplete or unreadable', () => {
    const one = { left: 10, top: 20, width: 300, height: 200 };
    stored.set('floating-panel/a', JSON.stringify([one, one]));
    expect(placePanel('a', wanted, window)).toEqual(centred);
    savePlacement('a', { ...one, top: NaN });
    expect(placePanel('a', wanted, window)).toEqual(centred);
    stored.set('floating-panel/a', '{"left');
    expect(placePanel('a', wanted, window)).toEqual(centred);
});

test('hides no other panel', () => {
    const second = stepAside(centred, [centred]);
    expect(second).toEqual({ ...centred, left: 336, top: 286 });
    expect(stepAside(centred, [second, centred])).toEqual({ ...centred, left: 372, top: 322 });
    expect(stepAside(centred, [{ ...centred, left: 0 }])).toEqual(centred);
});
