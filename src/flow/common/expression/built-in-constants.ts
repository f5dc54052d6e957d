/** One constant of the language. */
export interface BuiltInConstant {
    value: string | number;
    valueType: string;
    help: string;
    /** It depends on where the project runs, so a built project asks there. */
    isOfHost?: boolean;
    /** The character that the symbol font shows for it. */
    symbol?: string;
}

/** What the constants tell about the computer and the open project. */
export interface ConstantSources {
    platform: string;
    architecture: string;
    projectFolder: string;
    projectFile: string;
}

function makeCommonConstants(sources: ConstantSources): Record<string, BuiltInConstant> {
    return {
        'System.Platform': {
            value: sources.platform === 'darwin' ? 'macos' : sources.platform,
            valueType: 'string',
            isOfHost: true,
            help: 'The operating system: "linux", "macos" or "win32".'
        },
        'System.Architecture': {
            value: sources.architecture,
            valueType: 'string',
            isOfHost: true,
            help: 'The kind of processor, such as "x64" or "arm64".'
        },
        'System.ProjectFolder': { value: sources.projectFolder, valueType: 'string', isOfHost: true, help: "The project's folder." },
        'System.ProjectFile': { value: sources.projectFile, valueType: 'string', isOfHost: true, help: "The project's file." },
        'Math.PI': { value: Math.PI, valueType: 'double', help: 'π, the length of a circle with diameter 1.' },
        'Math.Infinity': { value: Infinity, valueType: 'double', help: 'Greater than every number.' }
    };
}

/** The names of LVGL's symbols in its order, with the code points of its symbol font. */
const LVGL_SYMBOLS = `AUDIO F001, VIDEO F008, LIST F00B, OK F00C, CLOSE F00D, POWER F011, SETTINGS F013, HOME F015, DOWNLOAD F019,
    DRIVE F01C, REFRESH F021, MUTE F026, VOLUME_MID F027, VOLUME_MAX F028, IMAGE F03E, TINT F043, PREV F048, PLAY F04B, PAUSE F04C,
    STOP F04D, NEXT F051, EJECT F052, LEFT F053, RIGHT F054, PLUS F067, MINUS F068, EYE_OPEN F06E, EYE_CLOSE F070, WARNING F071,
    SHUFFLE F074, UP F077, DOWN F078, LOOP F079, DIRECTORY F07B, UPLOAD F093, CALL F095, CUT F0C4, COPY F0C5, SAVE F0C7, BARS F0C9,
    ENVELOPE F0E0, CHARGE F0E7, PASTE F0EA, BELL F0F3, KEYBOARD F11C, GPS F124, FILE F15B, WIFI F1EB, BATTERY_FULL F240,
    BATTERY_3 F241, BATTERY_2 F242, BATTERY_1 F243, BATTERY_EMPTY F244, USB F287, BLUETOOTH F293, TRASH F2ED, EDIT F304,
    BACKSPACE F55A, SD_CARD F7C2, NEW_LINE F8A2`;

const lvglSymbols: Record<string, BuiltInConstant> = Object.fromEntries(
    LVGL_SYMBOLS.split(/,\s+/).map(entry => {
        const [name, codePoint] = entry.split(' ');
        const symbol = String.fromCodePoint(parseInt(codePoint!, 16));
        return [`LVGL.LV_SYMBOL_${name}`, { value: symbol, valueType: 'string', symbol, help: 'A character of the symbol font.' }];
    })
);

/** Every constant by its full name, in the order in which it is offered. */
export function makeBuiltInConstants(sources: ConstantSources, { isLVGL }: { isLVGL: boolean }): Record<string, BuiltInConstant> {
    return Object.assign(Object.create(null), makeCommonConstants(sources), isLVGL ? lvglSymbols : undefined);
}
