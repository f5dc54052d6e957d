/*
 * Stacks the charts above a common strip for the x axis and moves that axis with the keyboard.
 * Keys are heard on the outer element, so they work while the focus is on it or on something
 * inside it. The black background comes from the global view options.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { classNames } from '../../../ui/browser/class-names.ts';
import { globalViewOptions } from '../options/global-view-options.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { ChartView } from './chart-view.tsx';
import { XAxisStrip } from './x-axis-strip.tsx';
import './charts.css';

export interface ChartsStackProps {
    chartsController: ChartsController;
    /** Given: the charts take the focus when they are shown, and with it the keys. */
    tabIndex?: number | undefined;
    className?: string | undefined;
}

/**
 * The values are names of methods of the x axis controller, which the key handler calls by name; a
 * new entry needs a method of that name.
 */
const KEYS: Record<string, 'pageUp' | 'pageDown' | 'home' | 'end'> = { PageUp: 'pageUp', PageDown: 'pageDown', Home: 'home', End: 'end' };

/** The charts alone. */
export const ChartsStack = observer(function ChartsStack({ chartsController, tabIndex, className }: ChartsStackProps) {
    const stack = useRef<HTMLDivElement>(null);
    useEffect(() => {
        // A tabIndex of 0 counts as given, since only undefined is excluded. The page must not
        // jump to the charts when they take the focus.
        if (tabIndex !== undefined) stack.current!.focus({ preventScroll: true });
    }, [chartsController, tabIndex]);
    const onKeyDown = (event: KeyboardEvent) => {
        const move = KEYS[event.key];
        // Other keys, and all keys in a preview, keep their usual effect, because the default is
        // prevented only after this test.
        if (!move || chartsController.mode === 'preview') return;
        event.preventDefault();
        chartsController.xAxisController[move]();
    };
    return (
        <div
            ref={stack}
            className={classNames('charts', globalViewOptions.blackBackground && 'charts-black', className)}
            tabIndex={tabIndex}
            role="group"
            aria-label="Charts"
            onKeyDown={onKeyDown}
        >
            {chartsController.chartControllers.map(chart => (
                <ChartView key={chart.id} chartController={chart} />
            ))}
            <XAxisStrip chartsController={chartsController} />
        </div>
    );
});
