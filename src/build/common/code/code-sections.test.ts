/*
 * Checks the generated code section by section: a small project is opened, one section of it is
 * built, and its inner lines are compared with the expected entries. The rows of the table differ
 * in the section and in the parts of the project that matter to it. The registration of the pages
 * is imported for its effect alone. The last test calls the dump of bytes directly, without a
 * project.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/register-pages.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import { buildConfiguration } from '../build-configuration.ts';
import { dumpData } from './code-text.ts';

const ANY_PROJECT = { projectType: 'firmware', flowSupport: true };

/** The section without its first line and its end. */
function entriesOf(section: string, project: object): string[] {
    // The row's project is spread last, so it can override the defaults. Just the section under
    // test is asked for.
    const { sections } = atOnce(buildConfiguration(openProject({ ...ANY_PROJECT, ...project }), 'buildFiles', undefined, new Set([section])));
    return sections
        .get(section)!
        .split('\n')
        .slice(1, -1)
        .map(line => line.trim().replace(/,$/, ''));
}

const page = (name: string, id?: number) => ({ name, id, left: 0, top: 0, width: 1, height: 1, components: [], connectionLines: [] });
const variable = (name: string, more = {}) => ({ name, type: 'integer', defaultValue: '1', ...more });

test.each([
    ['GUI_PAGES_ENUM', { userPages: [page('Main'), page('mySettings')] }, ['PAGE_ID_NONE = 0', 'PAGE_ID_MAIN = 1', 'PAGE_ID_MY_SETTINGS = 2']],
    ['GUI_PAGES_ENUM', { userPages: [page('a', 1), page('c', 3)] }, ['PAGE_ID_NONE = 0', 'PAGE_ID_A = 1', 'PAGE_ID_1 = 2', 'PAGE_ID_C = 3']],
    ['GUI_FONTS_ENUM', { fonts: [{ name: 'b', id: 2, glyphs: [] }] }, ['FONT_ID_NONE = 0', 'FONT_ID_0 = 1', 'FONT_ID_B = 2']],
    ['FLOW_GLOBAL_VARIABLES_ENUM', { globalVariables: [variable('device', { native: true }), variable('myCounter')] }, ['FLOW_GLOBAL_VARIABLE_MY_COUNTER = 0']],
    ['FLOW_GLOBAL_VARIABLES_ENUM', {}, ['FLOW_GLOBAL_VARIABLE_NONE']],
    ['DATA_ENUM', { globalVariables: [variable('flow'), variable('ADCValue', { native: true })] }, ['DATA_ID_NONE = 0', 'DATA_ID_ADC_VALUE = 1']],
    ['DATA_ARRAY_DEF', {}, ['data_none', '']],
    [
        'SCPI_COMMANDS_DECL',
        { scpi: { subsystems: [{ commands: ['*IDN?', 'SYST:CPU:FIRM?', 'OUTP[<n>]', ''].map(name => ({ name })) }] } },
        ['SCPI_COMMAND("*IDN?", scpi_cmd_coreIdnQ) \\', 'SCPI_COMMAND("SYST:CPU:FIRM?", scpi_cmd_systCpuFirmQ) \\', 'SCPI_COMMAND("OUTP#", scpi_cmd_outp) \\']
    ]
])('%s', (section, project, entries) => expect(entriesOf(section, project)).toEqual(entries));

// Covers the edges of a line: a single byte, one byte more than a line holds, where the comma
// stays before the break, and no bytes at all.
test('bytes stand sixteen to a line', () => {
    expect(dumpData(new Uint8Array([0x7e]))).toBe('\n    0x7E\n');
    expect(dumpData(new Uint8Array(17))).toBe(`\n    ${Array(16).fill('0x00').join(', ')},\n    0x00\n`);
    expect(dumpData(new Uint8Array())).toBe('\n');
});
