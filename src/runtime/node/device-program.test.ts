import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { DeviceProgram } from './testing/device-program.ts';
import { runInEditor } from './testing/editor-program.ts';

/* The code that a build writes, compiled and run, does what the editor showed. */

const EXAMPLE = join(import.meta.dirname, '../../../resources/projects/examples/LVGL/Thermostat/Thermostat.qel-project');

/** Lets the same things happen to a project in the editor and on a device, and compares how things stand after each. */
async function compare(projectText: string, events: readonly string[]): Promise<void> {
    const program = await DeviceProgram.make(projectText);
    onTestFinished(() => program.remove());
    const device = program.run(events);
    const editor = await runInEditor(projectText, events);
    for (const [index, expected] of editor.entries()) {
        const { objects, calls, ...state } = device[index]!;
        const shown = Object.fromEntries(Object.keys(expected.objects).map(name => [name, objects[name]]));
        expect({ after: events[index - 1], ...state, objects: shown }).toMatchObject({ after: events[index - 1], ...expected });
    }
}

/** Numbers that look like chance, and are the same in each run. */
function* makeNumbers(): Generator<number, never> {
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
        const event = pick([...screens[screen], 'wait 740']);
        events.push(event);
        if (event.endsWith('_back')) screen = 'home';
        else if (event.startsWith('click to_')) screen = event.slice('click to_'.length) as keyof typeof screens;
    }
    await compare(readFileSync(EXAMPLE, 'utf8'), events);
});
