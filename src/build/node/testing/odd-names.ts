/*
 * Builds project data in which most kinds of named things appear once under each entry of NAMES,
 * so that generated code meets every such name in every role. The helper named makes these lists,
 * and template writes the source files with a placeholder for each section to be filled in. One
 * large project has version v3 with flows, structures and commands; oldProject makes smaller ones
 * for v1 and v2. All of it is built once on import and shared, so a user that changes an object
 * changes it for the others too.
 */
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';

/** Names that people give to things, and that no language takes as they are. */
export const NAMES = ['Größe 1', 'Gr-sse "1"', 'int', 'class', 'none', '"', 'Año\\n', 'C:\\', '2nd', 'value', 'Value', 'NULL', 'INT32_MAX', 'errno', 'FILE', 'lv_obj_t', 'lv_group_t', 'M_PI', 'LV_SIZE_CONTENT'];
/**
 * Calls make once for each name and puts the result after the name, so a name returned by make
 * would win. The index allows for distinct values: as a user page, "int" at index 2 gets a height
 * of 102, and as a style it gets the id 4.
 */
export const named = <T extends object>(make: (name: string, index: number) => T) => NAMES.map((name, index) => ({ name, ...make(name, index) }));

/**
 * Serves all bitmaps here, as a data URL, so no image file has to be read.
 */
const PIXEL = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/**
 * The escaped dollar keeps the placeholder as literal text: DATA_ENUM gives the line "//${brivon
 * DATA_ENUM}". The empty last item ends the text with a blank line, so that code added by concat
 * starts on a line of its own.
 */
const template = (includes: string, ...sections: string[]) => [includes, ...sections.map(name => `//\${brivon ${name}}`), ''].join('\n\n');
/**
 * The order counts: the v1 project takes the first four by position, so THEMES and COLORS have to
 * stay behind them.
 */
const GUI_ENUMS = ['PAGES', 'STYLES', 'FONTS', 'BITMAPS', 'THEMES', 'COLORS'].map(name => `GUI_${name}_ENUM`);
/**
 * Only the v3 project uses these. The last entry is the name of a section, not this array.
 */
const FLOW_ENUMS = ['FLOW_DEFS', 'FLOW_GLOBAL_VARIABLES_ENUM', 'FLOW_STRUCTS', 'FLOW_ENUMS'];

/**
 * Keys are file names, values their templates. The lines added to code.cpp define SCPI_COMMAND so
 * that an entry becomes an empty function that mentions its text; thus the compiler has to accept
 * both the handler's name and the text. The definition must come before the line that expands
 * SCPI_COMMANDS.
 */
const FILES = {
    'enums.c': template('', ...GUI_ENUMS, ...FLOW_ENUMS, 'DATA_ENUM', 'ACTIONS_ENUM'),
    'assets.c': template('#include <stdint.h>', 'GUI_ASSETS_DECL', 'GUI_ASSETS_DEF'),
    'compressed.c': template('#include <stdint.h>', 'GUI_ASSETS_DECL_COMPRESSED', 'GUI_ASSETS_DEF_COMPRESSED'),
    'code.cpp': template(
        '#include "device.h"',
        ...GUI_ENUMS,
        ...FLOW_ENUMS,
        'FLOW_STRUCT_VALUES',
        ...['ENUM', 'FUNCS_DECL', 'ARRAY_DECL', 'ARRAY_DEF'].map(name => `DATA_${name}`),
        ...['ENUM', 'FUNCS_DECL', 'FUNCS_DEF', 'ARRAY_DECL', 'ARRAY_DEF'].map(name => `ACTIONS_${name}`),
        'SCPI_COMMANDS_DECL'
    ).concat('#define SCPI_COMMAND(text, handler) void handler() { (void)text; }\nSCPI_COMMANDS\n')
};

/** The text of a firmware project that has something for each section of code. */
export const FIRMWARE_WITH_ODD_NAMES = {
    settings: {
        general: { projectType: 'firmware', projectVersion: 'v3', flowSupport: true, displayWidth: 320, displayHeight: 240, commandsProtocol: 'SCPI' },
        build: { destinationFolder: 'out', files: Object.entries(FILES).map(([fileName, template]) => ({ fileName, template })) }
    },
    variables: {
        globalVariables: [
            ...named(() => ({ type: 'integer', defaultValue: '1' })),
            ...named(() => ({ type: 'integer', defaultValue: '1', native: true })).map(variable => ({ ...variable, name: `${variable.name} of the device` }))
        ],
        // Some are called as something else is in the generated code.
        structures: [
            { name: 'Node NUM FIELDS', fields: [] },
            { name: 'int', fields: [] },
            { name: 'Node', fields: [{ name: 'next', type: 'array:struct:Node' }, { name: 'parent', type: 'struct:Node' }, { name: 'a', type: 'struct:class' }] },
            {
                name: 'class',
                fields: [
                    ...['integer', 'float', 'double', 'boolean', 'string', 'date', 'array:integer', 'array:string', 'array:any', 'enum:int', 'array:struct:Node'].map(
                        (type, index) => ({ name: NAMES[index] ?? 'last', type })
                    )
                ]
            }
        ],
        enums: [{ name: 'int', members: named((_, specificValue) => ({ specificValue })) }, { name: 'int_value', members: [] }, { name: 'Value', members: [] }]
    },
    actions: [
        ...named(() => ({ implementationType: 'native', ...describeFlow({}) })),
        { name: 'Flow', implementationType: 'flow', ...describeFlow({ start: 'Start', end: 'End' }, ['start -> end']) }
    ],
    userPages: named((_, index) => ({ left: 0, top: 0, width: 320, height: 100 + index, ...describeFlow({ start: 'Start' }) })),
    styles: [{ name: 'default' }, ...named((_, index) => ({ id: index + 2, color: '#123456' }))],
    fonts: named(() => ({ alwaysBuild: true, glyphs: [{ encoding: 32, dx: 4, width: 0, height: 0, x: 0, y: 0 }] })),
    bitmaps: named(() => ({ alwaysBuild: true, image: PIXEL, bpp: 16 })),
    colors: [...named(() => ({})), { name: 'custom 123456' }],
    themes: named(() => ({ colors: NAMES.map(() => '#000000') })),
    scpi: { subsystems: [{ name: 'A', commands: ['*IDN?', 'SYST:CPU:FIRM?', 'OUTP[<n>][:STAT]', 'A"B'].map(name => ({ name })) }] }
};

/**
 * The version goes into the settings and into the file name, such as odd-v1.cpp; apart from that
 * only the sections differ between the old projects. Colours and the values of each theme are both
 * made from NAMES, so a theme has exactly one value for each colour. Structures and enums stay
 * empty, and no template here asks for them.
 */
const oldProject = (projectVersion: string, ...sections: string[]) => ({
    settings: {
        general: { projectType: 'firmware', projectVersion },
        build: { files: [{ fileName: `odd-${projectVersion}.cpp`, template: template('#include <stddef.h>\n#include "device.h"', ...sections) }] }
    },
    variables: { globalVariables: named(() => ({ type: 'integer', defaultValue: '1' })), structures: [], enums: [] },
    actions: named(() => ({ implementationType: 'native' })),
    userPages: named(() => ({ left: 0, top: 0, width: 320, height: 100, ...describeFlow({}) })),
    styles: [{ name: 'default' }, ...named(() => ({ alwaysBuild: true }))],
    fonts: named(() => ({ alwaysBuild: true, glyphs: [] })),
    bitmaps: named(() => ({ alwaysBuild: true, image: PIXEL, bpp: 16 })),
    colors: named(() => ({})),
    themes: named(() => ({ colors: NAMES.map(() => '#000000') }))
});

/**
 * The data of both has themes and colours, but v1 asks for neither enum: the slice ends after
 * BITMAPS. It takes fonts, bitmaps, styles and the document as separate sections, where v2 uses
 * the GUI_ASSETS pair and adds data and actions.
 */
export const OLD_PROJECTS_WITH_ODD_NAMES = {
    v1: oldProject(
        'v1',
        ...GUI_ENUMS.slice(0, 4),
        ...['FONTS_DECL', 'FONTS_DEF', 'BITMAPS_DECL', 'BITMAPS_DEF', 'STYLES_DECL', 'STYLES_DEF', 'DOCUMENT_DECL', 'DOCUMENT_PORTRAIT_DEF'].map(name => `GUI_${name}`)
    ),
    v2: oldProject(
        'v2',
        ...GUI_ENUMS,
        ...['GUI_ASSETS_DECL', 'GUI_ASSETS_DEF'],
        ...['ENUM', 'FUNCS_DECL', 'ARRAY_DECL', 'ARRAY_DEF'].map(name => `DATA_${name}`),
        ...['ENUM', 'FUNCS_DECL', 'FUNCS_DEF', 'ARRAY_DECL', 'ARRAY_DEF'].map(name => `ACTIONS_${name}`)
    )
};
