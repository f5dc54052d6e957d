import { expect, onTestFinished } from 'vitest';
import type { ProjectJson } from '../../../flow/common/testing/open-project.ts';
import { type DeviceState, DeviceProgram } from './device-program.ts';
import { runInEditor } from './editor-program.ts';

/** The text of a project with flows, made of what a test cares about. */
export function describeProject({ general = {}, build = {}, globalVariables = [], structures = [], enums = [], ...parts }: ProjectJson): string {
    const settings = { general: { projectType: 'lvgl', flowSupport: true, displayWidth: 200, displayHeight: 100, lvglVersion: '9.2.2', ...general }, build };
    return JSON.stringify({ settings, variables: { globalVariables, structures, enums }, ...parts });
}

/** Lets the same things happen to a project in the editor and on a device, and compares how things stand after each. */
export async function compareWithDevice(projectText: string, events: readonly string[]): Promise<DeviceState[]> {
    const program = await DeviceProgram.make(projectText);
    onTestFinished(() => program.remove());
    const device = program.run(events);
    const editor = await runInEditor(projectText, events);
    for (const [index, expected] of editor.entries()) {
        const { objects, calls, ...state } = device[index]!;
        const shown = Object.fromEntries(Object.keys(expected.objects).map(name => [name, objects[name]]));
        expect({ after: events[index - 1], ...state, objects: shown }).toMatchObject({ after: events[index - 1], ...expected });
    }
    return device;
}
