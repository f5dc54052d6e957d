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

/** What can be chosen for a new project, as it is at first. The fields of the model and what is saved follow from this table. */
export const FIRST_OPTIONS = {
    location: undefined as string | undefined,
    createDirectory: true,
    /** "download", or a local file. */
    zarboProjectOption: 'download',
    zarboProjectFile: undefined as string | undefined,
    projectVersion: 'v3',
    gitClone: true,
    gitInit: true,
    lvglVersion: '8.4.0',
    commandsProtocol: 'SCPI'
};

export type WizardOptions = typeof FIRST_OPTIONS;

export const OPTION_NAMES = Object.keys(FIRST_OPTIONS) as (keyof WizardOptions)[];

export const pickOptions = (from: WizardOptions): WizardOptions => Object.fromEntries(OPTION_NAMES.map(name => [name, from[name]])) as WizardOptions;

const keyOf = (section: Section) => `project-wizard-${section}`;

const isOfThisVersion = (saved: unknown): saved is Record<string, unknown> => isRecord(saved) && saved.version === SAVED_OPTIONS_VERSION;

/** What was saved for a section; nothing for a record of another version, or a damaged one. */
export function readSavedOptions(section: Section): (WizardView & WizardOptions) | undefined {
    const saved = readViewState<Record<string, unknown> | undefined>(keyOf(section), isOfThisVersion, undefined);
    if (!saved) return undefined;
    const { lvglVersion, commandsProtocol } = FIRST_OPTIONS;
    const known = { lvglVersion, commandsProtocol, ...saved } as unknown as WizardView & WizardOptions;
    return { section: known.section, type: known.type, folder: known.folder, ...pickOptions(known) };
}

export function writeSavedOptions({ section, type, folder }: WizardView, options: WizardOptions): void {
    writeViewState(keyOf(section), { version: SAVED_OPTIONS_VERSION, section, type, folder, ...options });
}
