import type { CSSProperties, MouseEventHandler, ReactElement } from 'react';
import { classNames } from '../class-names.ts';
import { FILLED_GLYPHS } from './filled-glyphs.ts';
import { NAMED_ICONS } from './named-icons.tsx';
import './icon.css';

/**
 * "material:" and the name of a glyph of the icon font, "svg:" and a name of the table of named icons, any other text as
 * the address of a picture, or a ready drawing.
 */
export type IconDescription = string | ReactElement;

export interface IconProps {
    icon: IconDescription;
    /** Pixels. */
    size?: number | undefined;
    style?: CSSProperties | undefined;
    className?: string | undefined;
    onClick?: MouseEventHandler | undefined;
    /** Tooltip; without one the icon is decoration that assistive technology skips. */
    title?: string | undefined;
    /** A short word laid over the lower right part of a font glyph. */
    overlayText?: string | undefined;
    /** Adds a red dot that asks for the user's attention. */
    attention?: boolean | undefined;
}

const GLYPH = 'material:';
const NAMED = 'svg:';

export function Icon({ attention, overlayText, ...props }: IconProps) {
    const isGlyph = typeof props.icon === 'string' && props.icon.startsWith(GLYPH);
    const overlay = isGlyph ? overlayText : undefined;
    const drawing = <IconDrawing {...props} />;
    if (!attention && !overlay) return drawing;
    return (
        <span className="icon-with-marks">
            {drawing}
            {overlay && <span aria-hidden className="icon-overlay">{overlay}</span>}
            {attention && <span className="icon-attention" />}
        </span>
    );
}

function IconDrawing({ icon, size = 24, style, className, onClick, title }: IconProps) {
    const shared = { title, onClick, ...(title ? { role: 'img', 'aria-label': title } : { 'aria-hidden': true }) };
    const classes = (kind: string) => classNames('icon', kind, className);
    if (typeof icon === 'string' && icon.startsWith(GLYPH)) {
        const name = icon.slice(GLYPH.length);
        const kind = FILLED_GLYPHS.has(name) ? 'icon-glyph icon-glyph-filled' : 'icon-glyph';
        return (
            <span {...shared} className={classes(kind)} style={{ fontSize: size, ...style }} translate="no">
                {name}
            </span>
        );
    }
    const box = { width: size, height: size, ...style };
    const drawing = typeof icon === 'string' && icon.startsWith(NAMED) ? NAMED_ICONS[icon.slice(NAMED.length)] : icon;
    if (typeof drawing === 'string') {
        return <img {...shared} src={drawing} alt={title ?? ''} draggable={false} className={classes('icon-picture')} style={box} />;
    }
    if (!drawing) return null;
    return (
        <span {...shared} className={classes('icon-view')} style={box}>
            {drawing}
        </span>
    );
}
