/*
 * Lays out the kinds of icon descriptions side by side: glyphs of the font, named drawings, the
 * address of a picture and a ready element, besides the icons of project types. The named drawings
 * are read from their table, so a new entry appears here without a change. The other rows come
 * from the lists below.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { Icon } from './icon.tsx';
import { NAMED_ICONS } from './named-icons.tsx';
import { getProjectIcon } from './project-icons.tsx';

/**
 * It starts with neither "material:" nor "svg:", so the icon takes it as the address of an image.
 */
const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 20 10"><rect width="20" height="10" rx="2" fill="teal"/></svg>';
/**
 * The last two, sunny and lock_outline, are in the set of filled glyphs, so the row shows both
 * fonts.
 */
const GLYPHS = 'home settings search close delete add edit save undo redo folder description play_arrow stop sunny lock_outline'.split(' ');

/**
 * The type lvgl stands here twice and differs only in its flow, which is why the row below uses
 * the index as key and not the type.
 */
const PROJECTS: [type: string, ending: string, hasFlow?: boolean][] = [
    ['zidi', 'qel-project'],
    ['lvgl', 'qel-project'],
    ['lvgl', 'qel-project', true],
    ['resource', 'qel-project'],
    ['applet', 'qel-project'],
    ['qel-gui', 'qel-project'],
    ['qel-gui-lite', 'qel-project'],
    ['dashboard', 'qel-dashboard']
];

// The row of sizes has a glyph and a named drawing because they are sized in different ways: a
// glyph by its font size, a drawing by the width and height of its box. The overlay text stands on
// a glyph, as other kinds of icons ignore it.
addToGallery({
    title: 'Icons',
    states: {
        'Glyphs of the icon font': () => (
            <div className="gallery-row">
                {GLYPHS.map(name => (
                    <Icon key={name} icon={`material:${name}`} title={name} />
                ))}
            </div>
        ),
        'Named drawings': () => (
            <div className="gallery-row">
                {Object.keys(NAMED_ICONS).map(name => (
                    <Icon key={name} icon={`svg:${name}`} title={name} />
                ))}
            </div>
        ),
        'Types of projects': () => (
            <div className="gallery-row">
                {PROJECTS.map(([type, ending, hasFlow], index) => (
                    <span key={index} title={type}>
                        {getProjectIcon(`file.${ending}`, type, 32, hasFlow)}
                    </span>
                ))}
            </div>
        ),
        'Sizes 14, 18, 24, 32, 48': () => (
            <div className="gallery-row">
                {[14, 18, 24, 32, 48].map(size => (
                    <Icon key={size} icon="material:tune" size={size} />
                ))}
                {[14, 18, 24, 32, 48].map(size => (
                    <Icon key={size} icon="svg:components" size={size} />
                ))}
            </div>
        ),
        'Overlay text, attention, picture, ready view': () => (
            <div className="gallery-row">
                <Icon icon="material:insert_drive_file" overlayText="CSV" />
                <Icon icon="material:notifications" attention />
                <Icon icon={PICTURE} size={32} />
                <Icon
                    size={32}
                    icon={
                        <svg viewBox="0 0 10 10">
                            <circle cx="5" cy="5" r="4" fill="orange" />
                        </svg>
                    }
                />
            </div>
        )
    }
});
