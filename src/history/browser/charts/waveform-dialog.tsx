import { capitalize } from '../../../base/common/text.ts';
import { UNITS } from '../../../base/common/units.ts';
import { FORMAT_CHOICES } from '../../../charts/common/samples/waveform-formats.ts';
import type { DialogField, FieldValues } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { WaveformDefinition } from '../../common/waveform-definition.ts';

const UNIT_CHOICES = [...new Set(Object.values(UNITS))].map(unit => ({ id: unit!.name, label: capitalize(unit!.name) }));

/** A number that the field must hold; some must be greater than 0. */
const numberField = (name: string, message?: string): DialogField => ({
    name,
    type: 'number',
    required: true,
    validators: [(values: FieldValues, field: string) => (message && values[field] <= 0 ? message : null)]
});

/** How the samples of a waveform are read, for a dialog. */
export const WAVEFORM_FIELDS: readonly DialogField[] = [
    { name: 'samplingRate', displayName: 'Sampling rate', unit: 'sampling rate', required: true, validators: [({ samplingRate }) => (samplingRate <= 0 ? 'Please enter value greater than 0.' : null)] },
    { name: 'format', type: 'enum', enumItems: FORMAT_CHOICES.map(({ format, label }) => ({ id: format, label })) },
    { name: 'unitName', displayName: 'Unit', type: 'enum', enumItems: UNIT_CHOICES },
    numberField('offset'),
    numberField('scale', 'Must be greater than 0')
];

export const waveformValues = (definition: WaveformDefinition): FieldValues => ({ ...definition, unitName: UNITS[definition.unitName]?.name ?? 'unknown' });

/** The definition with what the user has typed. */
export function withWaveformValues(definition: WaveformDefinition, values: FieldValues): WaveformDefinition {
    const { samplingRate, format, unitName, offset, scale } = values;
    return { ...definition, samplingRate, format, unitName, offset, scale };
}

/** Whether the definition says all as the values do. A unit may have been stored by another of its names. */
export const isSameDefinition = (definition: WaveformDefinition, values: FieldValues): boolean =>
    WAVEFORM_FIELDS.every(({ name }) => values[name] === definition[name as keyof WaveformDefinition]);

/** Lets the user say how the samples are read. */
export function showWaveformDialog(definition: WaveformDefinition, store: (definition: WaveformDefinition) => Promise<void>): void {
    void tellFailure(() =>
        showGenericDialog({
            dialogDefinition: { title: 'Waveform Configuration', fields: WAVEFORM_FIELDS },
            values: waveformValues(definition),
            onOk: async result => {
                if (!isSameDefinition(definition, result.values)) await store(withWaveformValues(definition, result.values));
                return true;
            }
        })
    );
}
