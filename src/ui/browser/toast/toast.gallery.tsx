/*
 * Adds a gallery section with buttons that raise each type of toast, and with loaders in several
 * states. `longWork` shows how one toast follows a task from start to end, through the id that
 * `info` returns.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { Loader } from '../loader/loader.tsx';
import { error, info, success, update, warn } from './toast.tsx';

/**
 * Each tick adds 0.1. Ten such sums give slightly less than 1 in floating point, so the eleventh
 * tick, after about 3.3 seconds, ends the work. The same toast then becomes a success that may be
 * closed and goes by itself; until then it has no close button and no time limit.
 */
function longWork() {
    const id = info('Exporting…', { autoClose: false, hideProgressBar: false, progress: 0, isLoading: true, closeButton: false });
    let progress = 0;
    const timer = setInterval(() => {
        progress += 0.1;
        if (progress < 1) return update(id, { progress });
        clearInterval(timer);
        update(id, { type: 'success', render: 'Exported', isLoading: false, hideProgressBar: true, closeButton: true, autoClose: 2000 });
    }, 300);
}

addToGallery({
    title: 'Toasts and loaders',
    states: {
        'Toasts': () => (
            <div className="gallery-row">
                <Opener
                    text="Many"
                    onClick={() => {
                        // Twenty of the thirty share one text, and the ten whose count is
                        // divisible by 3 have their own: material for both the repeat counter and
                        // the row of earlier messages.
                        for (let count = 0; count < 30; count++) error(count % 3 ? 'The bench supply does not answer.' : `Reading ${count} failed.`, { autoClose: false });
                    }}
                />
                <Opener text="Info" onClick={() => info('Connected to the bench supply.')} />
                <Opener text="Success" onClick={() => success('Saved as measurement.csv')} />
                <Opener text="Warning" onClick={() => warn('The instrument is in use by another window.')} />
                <Opener text="Error" onClick={() => error('Could not open the port.')} />
                <Opener text="Remaining time" onClick={() => info('With the remaining time', { hideProgressBar: false })} />
                <Opener text="Long work" onClick={longWork} />
            </div>
        ),
        'Loaders': () => (
            <div className="gallery-row">
                <Loader />
                <Loader size={20} />
                <Loader progressPercent={0} />
                <Loader progressPercent={65} />
            </div>
        )
    }
});
