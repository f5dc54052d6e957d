/*
 * Shows the settings of one stack of charts together with those shared by all charts. The controls
 * keep no state of their own: they display what the stack's viewOptions and globalViewOptions
 * hold, and a change goes straight to a setter there. Because the component is an observer, that
 * change renders it again, which also swaps the editor below the radio buttons when the type of
 * subdivision changes.
 */
import { observer } from 'mobx-react-lite';
import { useId } from 'react';
import { Checkbox, Radio } from '../../../ui/browser/property/check-controls.tsx';
import type { ChartsController } from '../stack/charts-controller.ts';
import { globalViewOptions, type RenderAlgorithm, setGlobalViewOption } from './global-view-options.ts';
import { DynamicSubdivisionOptions, FixedSubdivisionOptions } from './subdivision-options.tsx';

interface ChartViewOptionsProps {
    chartsController: ChartsController;
    /**
     * Left out, this and the next flag hide their control; the global option behind it keeps its
     * value.
     */
    showRenderAlgorithm?: boolean | undefined;
    showShowSampledDataOption?: boolean | undefined;
}

/**
 * Pairs of stored value and shown name, in the order of the list. The handler casts the chosen
 * text to RenderAlgorithm without a check, which holds as long as the choices come from here. The
 * compiler doesn't notice a missing algorithm, so a new one needs its own row.
 */
const ALGORITHMS: [algorithm: RenderAlgorithm, name: string][] = [
    ['avg', 'Average'],
    ['minmax', 'Min-max'],
    ['gradually', 'Gradually']
];

/** The panel with the options of a stack of charts, and with those of all charts. */
export const ChartViewOptions = observer(function ChartViewOptions({ chartsController, showRenderAlgorithm, showShowSampledDataOption }: ChartViewOptionsProps) {
    const { viewOptions } = chartsController;
    // Its members have to be read during rendering, since MobX tracks just what an observer reads
    // then. snapToGrid may be absent from stored options and then shows as unchecked.
    const { axesLines } = viewOptions;
    // Radio buttons of the same name exclude each other across the page, so two open panels need
    // different names to keep their choices apart.
    const group = useId();
    return (
        <div className="chart-panel">
            <div className="chart-panel-line">Axes lines subdivision:</div>
            <Radio name={group} checked={axesLines.type === 'dynamic'} onChange={() => viewOptions.setAxesLinesType('dynamic')}>
                Dynamic
            </Radio>
            {axesLines.type === 'dynamic' && <DynamicSubdivisionOptions chartsController={chartsController} />}
            <Radio name={group} checked={axesLines.type === 'fixed'} onChange={() => viewOptions.setAxesLinesType('fixed')}>
                Fixed
            </Radio>
            {axesLines.type === 'fixed' && <FixedSubdivisionOptions chartsController={chartsController} />}
            <Checkbox checked={axesLines.snapToGrid ?? false} onChange={flag => viewOptions.setAxesLinesSnapToGrid(flag)}>
                Snap to grid
            </Checkbox>
            {showRenderAlgorithm && (
                <label className="chart-panel-line">
                    Rendering algorithm:
                    <select
                        title="Chart rendering algorithm"
                        value={globalViewOptions.renderAlgorithm}
                        onChange={({ target }) => setGlobalViewOption('renderAlgorithm', target.value as RenderAlgorithm)}
                    >
                        {ALGORITHMS.map(([algorithm, name]) => (
                            <option key={algorithm} value={algorithm}>
                                {name}
                            </option>
                        ))}
                    </select>
                </label>
            )}
            <Checkbox checked={viewOptions.showAxisLabels} onChange={flag => viewOptions.setShowAxisLabels(flag)}>
                Show axis labels
            </Checkbox>
            <Checkbox checked={viewOptions.showZoomButtons} onChange={flag => viewOptions.setShowZoomButtons(flag)}>
                Show zoom in/out buttons
            </Checkbox>
            <div className="chart-panel-line chart-panel-heading">Global options:</div>
            <Checkbox checked={globalViewOptions.enableZoomAnimations} onChange={flag => setGlobalViewOption('enableZoomAnimations', flag)}>
                Enable zoom in/out animations
            </Checkbox>
            <Checkbox checked={globalViewOptions.blackBackground} onChange={flag => setGlobalViewOption('blackBackground', flag)}>
                Black background
            </Checkbox>
            {showShowSampledDataOption && (
                <Checkbox checked={globalViewOptions.showSampledData} onChange={flag => setGlobalViewOption('showSampledData', flag)}>
                    Show sampled data
                </Checkbox>
            )}
        </div>
    );
});
