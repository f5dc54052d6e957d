/*
 * Shows a dialog in which the waveforms of a chart are edited, and stores the result when it is
 * confirmed. An editor makes two form models for each linked waveform, one for its link in the
 * chart and one for the definition in the waveform's own item. The rows of the selected waveform
 * change these models alone, so the items stay as they are until store checks the definitions and
 * writes all the differences in a single transaction.
 */
import { action, makeObservable, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { getColorRGB, rgbToHexString } from '../../../base/common/colors.ts';
import { transaction } from '../../../platform/common/database/transaction.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import type { DialogField } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import type { FieldComponentProps } from '../../../ui/browser/generic-dialog/field-component.tsx';
import { FieldRow } from '../../../ui/browser/generic-dialog/field-rows.tsx';
import { GenericDialogModel } from '../../../ui/browser/generic-dialog/generic-dialog-model.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import type { HistoryItem } from '../model/history-item.ts';
import type { LinkedWaveform, MultiWaveform } from './multi-waveform-item.tsx';
import { isSameDefinition, WAVEFORM_FIELDS, waveformValues, withWaveformValues } from './waveform-dialog.tsx';
import type { WaveformLink } from './waveform-axes.ts';
import './chart-dialog.css';

const ColorField = ({ fieldProperties: { name, displayName }, values, onChange }: FieldComponentProps) => (
    <input type="color" className="property-color" aria-label={displayName ?? name} value={values[name]} onChange={event => onChange(event.target.value)} />
);

const LINK_FIELDS: readonly DialogField[] = [
    { name: 'label', type: 'string' },
    { name: 'color', type: ColorField },
    { name: 'colorInverse', displayName: 'Color inverse', type: ColorField }
];

/** Colour fields know no names of colours. */
function toDigits(color: string): string {
    // A colour input accepts just the form #rrggbb, so a name such as red has to become #ff0000
    // before it is put into the model.
    const { r, g, b } = getColorRGB(color);
    return rgbToHexString(r, g, b);
}

/** What the user sees of one waveform of a chart, and changes. */
class EditedWaveform {
    /**
     * Label and colours, which belong to the chart: another chart can show the same waveform with
     * others.
     */
    readonly link: GenericDialogModel;
    /**
     * How the samples are read, which belongs to the waveform's item and so holds wherever it is
     * shown.
     */
    readonly definition: GenericDialogModel;

    constructor(readonly shown: LinkedWaveform) {
        const { label, color, colorInverse } = shown.yAxisModel;
        this.link = new GenericDialogModel({ fields: LINK_FIELDS }, { label, color: toDigits(color), colorInverse: toDigits(colorInverse) });
        this.definition = new GenericDialogModel({ fields: WAVEFORM_FIELDS }, waveformValues(shown.waveform.waveformDefinition));
    }

    get hasErrors(): boolean {
        // Only the definition is looked at, as store checks nothing else.
        return this.definition.errors !== undefined;
    }

    get waveformLink(): WaveformLink {
        const { label, color, colorInverse } = this.link.values;
        // Spreads the stored link first, so that its id and whatever else it holds survive, and
        // the three edited values replace theirs.
        return { ...this.shown.waveformLink, label, color, colorInverse };
    }
}

class ChartEditor {
    readonly waveforms: EditedWaveform[];
    /**
     * An index into waveforms, which is filled once when the dialog opens and isn't reordered. In
     * a chart without waveforms it points to nothing, and the dialog then shows no rows.
     */
    selected = 0;

    constructor(readonly chart: MultiWaveform) {
        this.waveforms = chart.linkedWaveforms.map(linked => new EditedWaveform(linked));
        makeObservable(this, { selected: observable, select: action });
    }

    select(index: number): void {
        this.selected = index;
    }

    /** All that was changed is one step of undo. False when something can't be used, which is marked then. */
    async store(): Promise<boolean> {
        // The map runs to its end before the result is searched, so each definition is checked and
        // marked. With every(), the check would stop at the first one that fails, and errors in
        // later waveforms would stay unseen.
        if (this.waveforms.map(({ definition }) => definition.check()).includes(false)) return false;
        // Pairs of an item and the message fields to replace in it. Waveforms whose definition is
        // the same as before add nothing, so their rows aren't written.
        const changed: [item: HistoryItem, fields: object][] = this.waveforms.flatMap(({ shown: { waveform }, definition }) =>
            isSameDefinition(waveform.waveformDefinition, definition.values)
                ? []
                : [[waveform, { waveformDefinition: withWaveformValues(waveform.waveformDefinition, definition.values) }]]
        );
        const links = new Map(this.waveforms.map(({ waveformLink }) => [waveformLink.id, waveformLink]));
        // Waveforms that are gone keep their links: an undo can bring them back.
        const waveformLinks = this.chart.waveformLinks.map(link => links.get(link.id) ?? link);
        // Comparing as text works because the spread in waveformLink keeps the order of the keys
        // that a link already has.
        if (JSON.stringify(waveformLinks) !== JSON.stringify(this.chart.waveformLinks)) changed.unshift([this.chart, { waveformLinks }]);
        if (changed.length === 0) return true;
        await transaction('Edit chart configuration', writer => {
            for (const [{ store, id, oid, messageObject }, fields] of changed) {
                // The whole message is written, so the fields that weren't edited have to be
                // spread in from the present one.
                writer.update(store, { id, oid, message: JSON.stringify({ ...messageObject, ...fields }) });
            }
        });
        return true;
    }
}

/** Lets the user name and colour the waveforms of a chart, and say how their samples are read. */
export function showChartDialog(chart: MultiWaveform): void {
    showDialog(<ChartDialog editor={new ChartEditor(chart)} />);
}

const ChartDialog = observer(function ChartDialog({ editor }: { editor: ChartEditor }) {
    const { waveforms, selected } = editor;
    // The position serves as the id, which is what select expects back. Reading selected here,
    // inside the observer, makes the list follow the selection.
    const nodes = waveforms.map((waveform, id) => ({ id, selected: id === selected, waveform }));
    return (
        <Dialog title="Chart Configuration" size="medium" onOk={() => editor.store()}>
            <div className="chart-dialog">
                <List
                    label="Waveforms"
                    nodes={nodes}
                    selectNode={({ id }) => editor.select(id)}
                    renderNode={({ waveform }) => (
                        <>
                            {waveform.link.values.label || '<no label>'}
                            {waveform.hasErrors && <Icon icon="material:error_outline" size={16} className="chart-dialog-error" />}
                        </>
                    )}
                />
                {waveforms[selected] && <WaveformRows key={selected} waveform={waveforms[selected]} />}
            </div>
        </Dialog>
    );
});

const WaveformRows = observer(function WaveformRows({ waveform }: { waveform: EditedWaveform }) {
    // Fields of both models stand in one list, yet each row keeps its own model, so a change goes
    // to the link or the definition it came from.
    return (
        <PropertyList>
            {[waveform.link, waveform.definition].flatMap(model =>
                model.visibleFields.map(field => <FieldRow key={field.name} model={model} field={field} dialogContext={undefined} onChange={value => model.change(field, value)} />)
            )}
        </PropertyList>
    );
});
