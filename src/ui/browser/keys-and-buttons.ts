import { formatKeys, isPressed, type PressedKey } from '../../platform/common/windows/menu-keys.ts';

type Modifiers = Pick<MouseEvent, 'altKey' | 'ctrlKey' | 'metaKey'>;

/** Whether keyboard and mouse are those of a Mac. */
export const isMac = (): boolean => globalThis.navigator?.platform?.startsWith('Mac') ?? false;

/** The keys of a menu item, such as "CmdOrCtrl+S", as the user knows them. */
export const showKeys = (keys: string): string => formatKeys(keys, isMac());

/** Whether a key deletes what is selected. */
export const isDeleteKey = (event: PressedKey): boolean => isPressed('Delete', event, isMac());

/** Whether the key is held with which one adds to a selection. */
export const isCommandHeld = ({ ctrlKey, metaKey }: Pick<Modifiers, 'ctrlKey' | 'metaKey'>): boolean => (isMac() ? metaKey : ctrlKey);

/** Whether what is dragged is to be copied. */
export const isCopyHeld = ({ altKey, ctrlKey }: Pick<Modifiers, 'altKey' | 'ctrlKey'>): boolean => (isMac() ? altKey : ctrlKey);

/** Whether the wheel is to zoom. Two fingers that part come as a wheel with Ctrl, on every system. */
export const isZoom = ({ ctrlKey, metaKey }: Pick<Modifiers, 'ctrlKey' | 'metaKey'>): boolean => ctrlKey || metaKey;

export const PRIMARY_BUTTON = 1;
export const RIGHT_BUTTON = 2;
export const MIDDLE_BUTTON = 4;

/** The buttons that a press stands for: on a Mac, Ctrl makes the right one of the only one. */
export const buttonsOf = ({ buttons, ctrlKey }: Pick<MouseEvent, 'buttons' | 'ctrlKey'>): number =>
    isMac() && ctrlKey && buttons === PRIMARY_BUTTON ? RIGHT_BUTTON : buttons;
