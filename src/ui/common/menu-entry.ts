/** One entry of a menu; 'separator' is a line. Icons are named: "material:" and the name of a glyph, for example. */
export type MenuEntry<Icon = string> =
    | 'separator'
    | {
          text: string;
          icon?: Icon | undefined;
          shortcut?: string | undefined;
          checked?: boolean | undefined;
          disabled?: boolean | undefined;
          onClick?: (() => void) | undefined;
          submenu?: readonly MenuEntry<Icon>[] | undefined;
      };

/** Divides groups of entries by lines; groups without entries count for nothing. */
export const joinGroups = (groups: readonly MenuEntry[][]): MenuEntry[] =>
    groups.filter(({ length }) => length > 0).flatMap((group, index) => (index > 0 ? ['separator' as const, ...group] : group));
