/*
 * Draws the buttons above an opened chart: zooming goes straight to the charts controller, and
 * configuring appears only when a callback is given. The zoom methods are passed without their
 * object, so they have to work when called detached from the controller.
 */
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import { Button } from '../../../ui/browser/action/button.tsx';

interface WaveformToolbarProps {
    chartsController: ChartsController;
    /** Opens the dialog of the chart, if it has one. */
    configure?: (() => void) | undefined;
}

/** What stands above an opened chart. */
export const WaveformToolbar = ({ chartsController, configure }: WaveformToolbarProps) => (
    <>
        {configure && (
            <Button color="primary" title="Configure chart" onClick={configure}>
                Configure
            </Button>
        )}
        <Button title="Zoom to Fit" onClick={chartsController.zoomAll}>
            Zoom to Fit
        </Button>
        <Button title="Zoom 100% (1px per sample)" onClick={chartsController.zoomDefault}>
            Zoom 100%
        </Button>
    </>
);
