/*
 * Shows the bookmarks twice: as flagged vertical lines inside a chart and as a list of buttons in
 * a panel. Both read the same bookmarks and selected index from the charts controller, so a click
 * in the list also changes the mark that is highlighted in the charts.
 */
import { observer } from 'mobx-react-lite';
import type { ChartsController } from '../stack/charts-controller.ts';

/** Marks on the x axis, across one chart. */
export const Bookmarks = observer(function Bookmarks({ chartsController }: { chartsController: ChartsController }) {
    const { bookmarks = [], selectedBookmark, xAxisController, chartLeft, chartTop, chartBottom, chartWidth } = chartsController;
    return bookmarks.map(({ value, text }, index) => {
        const px = xAxisController.valueToPx(value);
        // A mark outside the visible range is left out, while one exactly on either edge is still
        // drawn.
        if (px < 0 || px > chartWidth) return null;
        // With chartLeft 40 and px 12.3 this gives 52.5, the middle of a pixel column, where a
        // thin upright line stays sharp.
        const x = Math.round(chartLeft + px) + 0.5;
        return (
            <g key={index} className="chart-bookmark" data-selected={index === selectedBookmark || undefined}>
                <title>{text}</title>
                <path d={`M${x} ${chartTop}V${chartBottom}`} />
                <path className="chart-bookmark-flag" d={`M${x} ${chartTop}l8 5l-8 5z`} />
            </g>
        );
    });
});

/** The list of the marks; a click goes to one. */
export const BookmarksView = observer(function BookmarksView({ chartsController }: { chartsController: ChartsController }) {
    // Selection goes by index, so the order of the bookmarks must be the same here and in the
    // charts.
    const { bookmarks = [], selectedBookmark, xAxisController } = chartsController;
    return (
        <div className="chart-panel chart-bookmarks" role="listbox" aria-label="Bookmarks">
            {bookmarks.map(({ value, text }, index) => (
                <button key={index} type="button" role="option" aria-selected={index === selectedBookmark} onClick={() => chartsController.selectBookmark(index)}>
                    <span>{index + 1}</span>
                    <span>{xAxisController.writePlace(value, 6)}</span>
                    <span>{text}</span>
                </button>
            ))}
        </div>
    );
});
