/*
 * Loads one history row by its id and picks the preview that fits its class. The loaded item is
 * owned here: it has to be disposed once, whether it arrives before or after the view has gone or
 * moved to another id.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { activityLogStore } from '../../../history/common/activity-log-store.ts';
import { MultiWaveform } from '../../../history/browser/charts/multi-waveform-item.tsx';
import { ChartPreview } from '../../../history/browser/charts/chart-preview.tsx';
import { DlogWaveform } from '../../../history/browser/charts/dlog-item.tsx';
import { Waveform } from '../../../history/browser/charts/waveform-item.tsx';
import type { HistoryItem } from '../../../history/browser/model/history-item.ts';
import { getHistoryItemById } from '../../../history/browser/model/history-items.ts';

/** A chart that stands in the history of an instrument, as that shows it. Rows of other kinds show nothing. */
export const HistoryChart = observer(function HistoryChart({ id }: { id: string }): ReactNode {
    const [item, setItem] = useState<HistoryItem>();
    useEffect(() => {
        let isWanted = true;
        let found: HistoryItem | undefined;
        getHistoryItemById(activityLogStore, id).then(
            loaded => {
                found = loaded;
                // After the clean-up nobody would dispose an item that arrives late, so it goes at
                // once.
                if (isWanted) setItem(loaded);
                else loaded?.dispose();
            },
            error => console.error('A chart of the history could not be read:', error)
        );
        return () => {
            isWanted = false;
            // Otherwise the disposed item would stay on screen until the next id has loaded.
            setItem(undefined);
            found?.dispose();
        };
    }, [id]);
    // Without linked waveforms this gives false, which React draws as nothing.
    if (item instanceof MultiWaveform) return item.linkedWaveforms.length > 0 && <ChartPreview data={item} content={item.linkedWaveforms} />;
    if (item instanceof DlogWaveform) return <ChartPreview data={item} content={item.dlog} />;
    return item instanceof Waveform && <ChartPreview data={item} />;
});
