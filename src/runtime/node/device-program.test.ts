/*
 * Compiles generated code and runs it as real programs. The thermostat example gets a long list of
 * pseudo-random touches and waits and is compared with the editor after them, while the templates
 * for new projects only have to start and stay on their main screen without errors.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { compareWithDevice } from './testing/compare-with-device.ts';
import { DeviceProgram } from './testing/device-program.ts';

/* The code that a build writes, compiled and run, does what the editor showed. */

const PROJECTS = join(import.meta.dirname, '../../../resources/projects');

/** Numbers that look like chance, and are the same in each run. */
function* makeNumbers(): Generator<number, never> {
    // The product stays below 2^53, so each step is exact, and the modulus is prime, so state
    // never becomes 0. The first values are 1, 48271 and 182605794.
    for (let state = 1; ; state = (state * 48271) % 0x7fffffff) yield state;
}

test('the thermostat is the same after each of 200 touches', async () => {
    const numbers = makeNumbers();
    const pick = <T>(list: readonly T[]) => list[numbers.next().value % list.length]!;
    const screens = {
        home: ['click colder', 'click warmer', 'set dial 183', 'set dial 250', 'click to_programs', 'click to_settings'],
        programs: ['click comfort', 'click eco', 'click away', 'click programs_back'],
        settings: ['click dark', 'set brightness 30', 'set brightness 95', 'click settings_back']
    };
    const events: string[] = [];
    for (let screen: keyof typeof screens = 'home'; events.length < 200; ) {
        // With the wait, home has seven choices: 1 % 7 is 1, so the first event is "click warmer",
        // and 48271 % 7 is 6, so the second is "wait 740".
        const event = pick([...screens[screen], 'wait 740']);
        events.push(event);
        if (event.endsWith('_back')) screen = 'home';
        else if (event.startsWith('click to_')) screen = event.slice('click to_'.length) as keyof typeof screens;
        else continue;
        // No touch arrives before the other screen is there.
        events.push('wait 500');
    }
    await compareWithDevice(readFileSync(join(PROJECTS, 'examples/LVGL/Thermostat/Thermostat.qel-project'), 'utf8'), events);
});

test.each(LVGL_VERSIONS)('a new project is a program that runs: LVGL %s', async lvglVersion => {
    const template = JSON.parse(readFileSync(join(PROJECTS, `templates/v0.23.0/LVGL with QEL Flow-${lvglVersion === '8.4.0' ? '8.3' : '9.0'}.qel-project`), 'utf8'));
    // Each version but 8.4.0 starts from the 9.0 template, so its own number is put in here.
    template.settings.general.lvglVersion = lvglVersion;
    const program = await DeviceProgram.make(JSON.stringify(template));
    onTestFinished(() => program.remove());
    // One event gives two states, as the first is taken before it.
    expect(program.run(['wait 100'])).toMatchObject([{ screen: 'main', errors: [] }, { screen: 'main', errors: [] }]);
});
