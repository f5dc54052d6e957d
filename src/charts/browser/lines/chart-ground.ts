import { makeReadable } from '../../../base/common/readable-colors.ts';
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import { globalViewOptions } from '../options/global-view-options.ts';

/** Lines are thin: with less they could hardly be seen. */
const MIN_CONTRAST = 3;

/** Charts lie on the page's ground, unless the user wants them on black. */
export const chartGround = (): string => (globalViewOptions.blackBackground ? '#000000' : isDarkTheme() ? '#1e2227' : '#ffffff');

/** A stored colour, lighter or darker where it would be lost on the ground. */
export const readableOnChart = (color: string): string => makeReadable(color, chartGround(), MIN_CONTRAST);
