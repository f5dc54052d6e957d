/*
 * Puts buttons, actions and menus side by side in the gallery, in the states that are hard to
 * reach or compare in daily use. The plain buttons vary in colour, size and being disabled; the
 * actions add icons, overlays, a spinner and a mark for attention. Dropdowns take their entries as
 * child elements, while the context menu is given an array of descriptions and the event of the
 * click that opens it. Most entries have no handler, since it is their look that matters here.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { MenuSeparator } from '../menu/menu.tsx';
import { showContextMenu } from '../menu/context-menu.tsx';
import { ButtonAction, IconAction, TextAction } from './actions.tsx';
import { Button } from './button.tsx';
import { DropdownButtonAction, DropdownIconAction, DropdownItem } from './dropdown-actions.tsx';

/**
 * Has no effect of its own, but its presence counts: an action with a handler keeps the click from
 * the elements around it, one without lets it pass.
 */
const act = () => {};

// Some samples are there for an edge. The button 150 pixels wide has a text that does not fit,
// which shows how button-text copes. A disabled icon action is drawn without a handler, and would
// also lose a colour given to it. The context menu goes two levels down, from Align through More
// to Top, and has a checked entry, a disabled one and a separator between groups.
addToGallery({
    title: 'Buttons and actions',
    states: {
        'Buttons': () => (
            <div className="gallery-row">
                <Button color="primary">Save</Button>
                <Button color="secondary">Cancel</Button>
                <Button color="success">Connect</Button>
                <Button color="danger">Delete</Button>
                <Button disabled>Disabled</Button>
                <Button color="primary" disabled>
                    Disabled
                </Button>
                <Button size="small">Small</Button>
                <Button color="primary" size="large">
                    Large
                </Button>
            </div>
        ),
        'Icon actions: plain, disabled, selected, coloured, overlay, attention': () => (
            <div className="gallery-row">
                <IconAction icon="material:edit" title="Edit" onClick={act} />
                <IconAction icon="material:edit" title="Edit" enabled={false} />
                <IconAction icon="material:edit" title="Edit" selected />
                <IconAction icon="material:delete" title="Delete" color="var(--danger)" />
                <IconAction icon="material:insert_drive_file" title="Export" overlayText="CSV" />
                <IconAction icon="material:notifications" title="News" attention />
            </div>
        ),
        'Text actions and button actions': () => (
            <div className="gallery-row">
                <TextAction text="Add shortcut" icon="material:add" title="Add a shortcut" onClick={act} />
                <TextAction text="Disabled" title="" enabled={false} />
                <ButtonAction text="Connect" icon="material:power_settings_new" title="Connect" onClick={act} />
                <ButtonAction text="Connecting" loader title="Connecting" />
                <ButtonAction text="Selected" selected title="" />
                <ButtonAction text="A text that is too long for its place" title="" style={{ width: 150 }} />
            </div>
        ),
        'Menus': () => (
            <div className="gallery-row">
                <span data-opens="Dropdown">
                    <DropdownButtonAction text="Add" icon="material:add" title="Add something">
                        <DropdownItem text="Instrument" onClick={act} />
                        <DropdownItem text="Notebook" onClick={act} />
                        <MenuSeparator />
                        <DropdownItem text="Not now" disabled />
                    </DropdownButtonAction>
                </span>
                <DropdownIconAction icon="material:more_vert" title="More">
                    <DropdownItem text="Rename" />
                    <DropdownItem text="Delete" />
                </DropdownIconAction>
                <Opener
                    text="Context menu"
                    onClick={event =>
                        showContextMenu(event, [
                            { text: 'Cut', icon: 'material:content_cut', shortcut: 'CmdOrCtrl+X' },
                            { text: 'Copy', icon: 'material:content_copy', shortcut: 'CmdOrCtrl+C' },
                            'separator',
                            { text: 'Show grid', checked: true },
                            { text: 'Paste', disabled: true },
                            { text: 'Align', submenu: [{ text: 'Left' }, { text: 'Centre' }, { text: 'More', submenu: [{ text: 'Top' }] }] }
                        ])
                    }
                />
            </div>
        )
    }
});
