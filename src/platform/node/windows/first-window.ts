import { HOME_WINDOW_URL } from '../../common/windows/windows-service.ts';
import type { NewWindow } from '../desktop/desktop.ts';
import { restorePlacement, type SavedWindowStates } from './window-placement.ts';

/** The home window that the browser starts with. It is opened before the rest of the application is loaded. */
export const firstWindow = (savedStates: SavedWindowStates): NewWindow => ({
    id: 'first',
    address: addressOf('first', HOME_WINDOW_URL),
    placement: restorePlacement(savedStates.getWindowState(HOME_WINDOW_URL))
});

/** What follows the "?" of the window's address is what its page shows. A further home window has tabs of its own. */
export function addressOf(id: string, url: string, isFurther = false): string {
    const [, shown] = url.split('?', 2);
    return `/?window=${id}${shown ? `&show=${encodeURIComponent(shown)}` : ''}${isFurther ? '&further' : ''}`;
}
