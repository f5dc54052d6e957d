import { List, TileView, Win } from '../../widgets/containers.ts';
import { Menu, MenuPage, MenuPart } from '../../widgets/menu.ts';
import { MessageBox, MessageBox8 } from '../../widgets/message-box.ts';
import { TabView } from '../../widgets/tab-view.ts';
import { LvObject } from '../../objects/object.ts';
import { a, define, image, integer, length, object, parent, place, text, texts, yes } from '../calls.ts';

const tabs = a(TabView);
define('lv_tabview_create', [parent, integer, length], (above, side, size, host) => (host.engine.traits.isVersion8 ? new TabView(host.engine, above, side, size) : new TabView(host.engine, above)));
define('lv_tabview_add_tab', [tabs, text], (target, name) => target.addTab(name));
define('lv_tabview_set_tab_text', [tabs, integer, text], (target, index, name) => target.rename(index, name));
define('lv_tabview_set_active', [tabs, place, yes], (target, index, isAnimated) => target.show(index, isAnimated));
define('lv_tabview_get_tab_active', [tabs], target => target.active);
define('lv_tabview_get_tab_count', [tabs], target => target.count);
define('lv_tabview_set_tab_bar_position', [tabs, integer], (target, side) => target.setSide(side));
define('lv_tabview_set_tab_bar_size', [tabs, length], (target, size) => target.setBarSize(size));
define('lv_tabview_get_tab_bar', [tabs], target => target.bar);
define('lv_tabview_get_content', [tabs], target => target.content);
define('lvglGetTabName', [tabs, integer], (target, index) => target.nameOf(index));

const tiles = a(TileView);
define('lv_tileview_create', [parent], (above, host) => new TileView(host.engine, above));
define('lv_tileview_add_tile', [tiles, integer, integer, integer], (target, column, row, direction) => target.addTile(column, row, direction));
define('lv_tileview_set_tile_by_index', [tiles, integer, integer, yes], (target, column, row, isAnimated) => {
    const tile = target.tileAt(column, row);
    if (tile) target.show(tile, isAnimated);
});
define('lv_tileview_set_tile', [tiles, object, yes], (target, tile, isAnimated) => target.show(tile, isAnimated));

const win = a(Win);
define('lv_win_create', [parent, length], (above, height, host) => new Win(host.engine, above, host.engine.traits.isVersion8 ? height : undefined));
define('lv_win_add_title', [win, text], (target, title) => target.addTitle(title));
define('lv_win_add_button', [win, image, length], (target, icon, width) => target.addButton(icon, width));
define('lv_win_get_header', [win], target => target.header);
define('lv_win_get_content', [win], target => target.content);

const list = a(List);
define('lv_list_create', [parent], (above, host) => new List(host.engine, above));
define('lv_list_add_text', [list, text], (target, value) => target.addText(value));
define('lv_list_add_button', [list, image, text], (target, icon, value) => target.addButton(icon, value));

const menu = a(Menu);
define('lv_menu_create', [parent], (above, host) => new Menu(host.engine, above));
define('lv_menu_page_create', [menu, text], (target, title) => target.addPage(title));
define('lv_menu_cont_create', [parent], (above, host) => new MenuPart(host.engine, above, 'menu.container'));
define('lv_menu_section_create', [parent], (above, host) => new MenuPart(host.engine, above, 'menu.section'));
define('lv_menu_separator_create', [parent], (above, host) => new MenuPart(host.engine, above, 'menu.separator'));
define('lv_menu_set_page', [menu, (value, host, name) => (value ? a(MenuPage)(value, host, name) : undefined)], (target, page) => target.setPage(page));
define('lv_menu_set_load_page_event', [menu, object, a(MenuPage)], (target, from, page) => target.addWay(from, page));
define('lv_menu_set_mode_root_back_button', [menu, integer], (target, mode) => target.setRootBackButton(mode !== 0));

define('lv_msgbox_create', [parent, text, text, (value, host, name) => (value ? texts(value, host, name)() : undefined), yes], (above, title, message, buttons, hasCloseButton, host) =>
    host.engine.traits.isVersion8 ? new MessageBox8(host.engine, above, title, message, buttons, hasCloseButton) : new MessageBox(host.engine, above)
);
define('lv_msgbox_get_btns', [a(MessageBox8)], target => target.buttons);
define('lv_msgbox_get_close_btn', [a(MessageBox8)], target => target.closeButton);
const message = a(MessageBox);
define('lv_msgbox_add_title', [message, text], (target, title) => target.addTitle(title));
define('lv_msgbox_add_text', [message, text], (target, value) => target.addText(value));
define('lv_msgbox_add_header_button', [message, image], (target, icon) => target.addHeaderButton(icon));
define('lv_msgbox_add_close_button', [message], target => target.addCloseButton());
define('lv_msgbox_add_footer_button', [message, text], (target, value) => target.addFooterButton(value));
define('lv_msgbox_get_content', [message], target => target.content);
define('lv_msgbox_close', [a(LvObject)], target => (target instanceof MessageBox || target instanceof MessageBox8 ? target.close() : undefined));
