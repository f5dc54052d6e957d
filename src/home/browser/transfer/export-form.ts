/*
 * Holds what the export dialog edits and turns it into ExportOptions. Each mode has an ExportModel
 * of its own, and the form's model is the one of the current mode. Nothing is judged while the
 * user edits; check() does that, leaving either an error to show or the options to return.
 */
import { makeAutoObservable } from 'mobx';
import type { ExportOptions } from '../../common/database-transfer.ts';

export type ExportMode = ExportOptions['mode'];

/**
 * The fields that hold an age; the type Age and the check of the archive mode both come from this
 * list.
 */
const AGES = ['historyOdlerThenYears', 'historyOdlerThenMonths', 'historyOdlerThenDays'] as const;
export type Age = (typeof AGES)[number];

/** What is chosen in one mode; it stays while the user looks at another. */
export class ExportModel {
    selectedInstruments = new Set<string>();
    selectedSessions = new Set<string>();
    selectedShortcuts = new Set<string>();
    /** As typed. */
    historyOdlerThenYears = '0';
    historyOdlerThenMonths = '0';
    historyOdlerThenDays = '0';
    removeHistoryAfterExport = false;

    constructor() {
        makeAutoObservable(this);
    }

    /**
     * Takes any text, so that a field can be empty while the user edits it.
     */
    setAge(age: Age, text: string): void {
        this[age] = text;
    }

    setRemoveHistoryAfterExport(removes: boolean): void {
        this.removeHistoryAfterExport = removes;
    }
}

/**
 * The set that must not be empty in each mode, and the message when it is. Archive has no entry,
 * as it goes by age.
 */
const NOTHING_CHOSEN = {
    instruments: ['selectedInstruments', 'At least one instrument must be selected.'],
    sessions: ['selectedSessions', 'At least one session must be selected.'],
    shortcuts: ['selectedShortcuts', 'At least one shortcut must be selected.']
} as const;

/** What the user exports. */
export class ExportForm {
    mode: ExportMode = 'instruments';
    description = '';
    error: string | undefined = undefined;
    readonly models = { instruments: new ExportModel(), sessions: new ExportModel(), shortcuts: new ExportModel(), archive: new ExportModel() };

    /**
     * An archive starts at one year; the other ages start at 0. The models are left out of the
     * form's observation because each makes itself observable.
     */
    constructor() {
        this.models.archive.setAge('historyOdlerThenYears', '1');
        makeAutoObservable(this, { models: false });
    }

    get model(): ExportModel {
        return this.models[this.mode];
    }

    setMode(mode: ExportMode): void {
        this.mode = mode;
    }

    setDescription(text: string): void {
        this.description = text;
    }

    /**
     * Set.delete tells whether the id was there: if so, it is now gone, otherwise it is added.
     */
    toggle(chosen: Set<string>, id: string): void {
        if (!chosen.delete(id)) chosen.add(id);
    }

    /** The options when all is in order; otherwise the form tells what isn't. */
    check(): ExportOptions | undefined {
        // Only the current mode's model is read, so choices made under other tabs don't get into
        // the options.
        const { mode, model, description } = this;
        this.error = this.findError();
        if (this.error !== undefined) return undefined;
        return {
            mode,
            selectedInstruments: [...model.selectedInstruments],
            selectedSessions: [...model.selectedSessions],
            selectedShortcuts: [...model.selectedShortcuts],
            historyOdlerThenYears: Number(model.historyOdlerThenYears),
            historyOdlerThenMonths: Number(model.historyOdlerThenMonths),
            historyOdlerThenDays: Number(model.historyOdlerThenDays),
            removeHistoryAfterExport: model.removeHistoryAfterExport,
            description
        };
    }

    private findError(): string | undefined {
        const { mode, model } = this;
        // One to four digits are accepted: "0" and "12" pass, while "", "-1" and "1.5" don't.
        // Number() in check() can therefore rely on plain digits.
        if (mode === 'archive') {
            // An empty field could mean the whole history.
            if (AGES.some(age => !/^\d{1,4}$/.test(model[age]))) return 'Years, months and days must be whole numbers from 0.';
        } else {
            const [chosen, error] = NOTHING_CHOSEN[mode];
            if (model[chosen].size === 0) return error;
        }
        // Looked at last, so a missing choice is reported before a missing description.
        return this.description.trim() ? undefined : 'Description is required.';
    }
}
