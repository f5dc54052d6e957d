/*
 * Checks which message an export form leaves in each mode, that options come back exactly when
 * there is none, and what they hold.
 */
import { expect, test } from 'vitest';
import { type ExportMode, ExportForm } from './export-form.ts';

// Each function fills the form after the mode is set. The second and third rows tick something
// that mustn't count: a choice in another mode's model, and the wrong set in the right model.
test.each<[ExportMode, string | undefined, (form: ExportForm) => void]>([
    ['instruments', 'At least one instrument must be selected.', () => {}],
    ['sessions', 'At least one session must be selected.', form => form.toggle(form.models.instruments.selectedInstruments, '1')],
    ['shortcuts', 'At least one shortcut must be selected.', form => form.toggle(form.models.shortcuts.selectedSessions, '1')],
    ['instruments', 'Description is required.', form => (form.toggle(form.model.selectedInstruments, '1'), form.setDescription(' \n'))],
    ['archive', 'Years, months and days must be whole numbers from 0.', form => form.model.setAge('historyOdlerThenDays', '')],
    ['archive', undefined, () => {}]
])('in the mode "%s" the form finds: %s', (mode, error, fill) => {
    const form = new ExportForm();
    form.setMode(mode);
    form.setDescription(' Bench ');
    fill(form);
    expect(form.check() === undefined).toBe(error !== undefined);
    expect(form.error).toBe(error);
});

test('an archive holds what is older than a year, unless the user says otherwise', () => {
    const form = new ExportForm();
    form.setMode('archive');
    form.setDescription(' Bench ');
    // The description must not be blank, but it is handed on untrimmed.
    expect(form.check()).toMatchObject({ historyOdlerThenYears: 1, historyOdlerThenMonths: 0, removeHistoryAfterExport: false, description: ' Bench ' });
});
