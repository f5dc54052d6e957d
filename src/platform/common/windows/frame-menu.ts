/** The event by which a page learns that a frame in it, whose content is out of its reach, was asked for a menu. */
export const FRAME_MENU = 'frame-menu';

export interface FrameMenu {
    /** Within the frame. */
    x: number;
    y: number;
    /** What is selected there. */
    text: string;
    /** Where the link under the pointer leads, or "". */
    link: string;
}
