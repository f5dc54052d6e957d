import { isRecord } from '../../base/common/is-record.ts';
import { readViewState, writeViewState } from '../../ui/browser/view-state.ts';

export type Section = 'templates' | 'examples';

const SAVED_OPTIONS_VERSION = 12;

/** The last creation's options are kept; those that were only tried are not. */
export enum SaveOptionsFlags {
    All,
    View
}

export interface WizardView {
    section: Section;
    type: string | undefined;
    folder: string;
}

export interface WizardOptions {
    location: string | undefined;
    createDirectory: boolean;
    /** "download", or a local file. */
    zarboProjectOption: string;
    zarboProjectFile: string | undefined;
    projectVersion: string;
    gitClone: boolean;
    gitInit: boolean;
    lvglVersion: string;
    commandsProtocol: string;
}

/** In the order in which they are written. */
const KEYS = [
    'section',
    'type',
    'folder',
    'location',
    'createDirectory',
    'zarboProjectOption',
    'zarboProjectFile',
    'projectVersion',
    'gitClone',
    'gitInit',
    'lvglVersion',
    'commandsProtocol'
] as const satisfies (keyof (WizardView & WizardOptions))[];

const keyOf = (section: Section) => `project-wizard-${section}`;

const isOfThisVersion = (saved: unknown): saved is Record<string, unknown> => isRecord(saved) && saved.version === SAVED_OPTIONS_VERSION;

/** What was saved for a section; nothing for a record of another version, or a damaged one. */
export function readSavedOptions(section: Section): (WizardView & WizardOptions) | undefined {
    const saved = readViewState<Record<string, unknown> | undefined>(keyOf(section), isOfThisVersion, undefined);
    if (!saved) return undefined;
    const known: Record<string, unknown> = { lvglVersion: '8.4.0', commandsProtocol: 'SCPI', ...saved };
    return Object.fromEntries(KEYS.map(key => [key, known[key]])) as unknown as WizardView & WizardOptions;
}

export function writeSavedOptions({ section, type, folder }: WizardView, options: WizardOptions): void {
    const values: WizardView & WizardOptions = { ...options, section, type, folder };
    writeViewState(keyOf(section), { version: SAVED_OPTIONS_VERSION, ...Object.fromEntries(KEYS.map(key => [key, values[key]])) });
}
