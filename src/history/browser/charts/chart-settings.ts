/*
 * Restores view options, rulers and measurements of a chart from an item's message, and writes
 * each back to the item's row when it changes. Three separate reactions do the writing, one for
 * each field, and run until dispose is called.
 */
import { compareStructural, reaction, toJS } from 'mobx';
import { MeasurementsModel } from '../../../charts/browser/measurements/measurements-model.ts';
import { ViewOptions } from '../../../charts/browser/options/view-options.ts';
import { RulersModel } from '../../../charts/browser/rulers/rulers-model.ts';
import { changeMessageFields } from '../model/history-rows.ts';
import type { HistoryItem } from '../model/history-item.ts';

/** How the user wants to see the chart of an item: what is changed here is kept in the item's row. */
export class ChartSettings {
    readonly viewOptions: ViewOptions;
    readonly rulers: RulersModel;
    readonly measurements: MeasurementsModel;
    private readonly stops: (() => void)[];

    constructor(item: HistoryItem, initialViewOptions?: ViewOptions) {
        const { viewOptions, rulers, measurements } = item.messageObject;
        // What was stored wins over the initial options, which are copied so that changes here
        // don't reach the caller's object.
        this.viewOptions = new ViewOptions(viewOptions ?? (initialViewOptions && toStored(initialViewOptions)));
        this.rulers = new RulersModel(rulers ?? {});
        this.measurements = new MeasurementsModel(measurements ?? {});
        // A reaction doesn't run its effect at first, so opening a chart writes nothing. The
        // values read are new objects each time, hence the structural comparison: by identity,
        // each would count as a change.
        const keep = (name: string, read: () => unknown) =>
            reaction(
                read,
                value => {
                    const change = changeMessageFields(item.store, item.id, { fields: { [name]: value } });
                    change.catch(error => console.error('The look of a chart could not be kept:', error));
                },
                { equals: compareStructural }
            );
        // Returned during a drag, so the value seems unchanged. Once the pause ends, the new
        // position is read and written once.
        let lastRulers = this.rulers.toStored();
        this.stops = [
            keep('viewOptions', () => toStored(this.viewOptions)),
            // While a ruler is dragged, it stands where it stood.
            keep('rulers', () => (this.rulers.pauseDbUpdate ? lastRulers : (lastRulers = this.rulers.toStored()))),
            keep('measurements', () => this.measurements.toStored())
        ];
    }

    dispose(): void {
        for (const stop of this.stops) stop();
    }
}

const toStored = ({ axesLines, showAxisLabels, showZoomButtons }: ViewOptions) => ({ axesLines: toJS(axesLines), showAxisLabels, showZoomButtons });
