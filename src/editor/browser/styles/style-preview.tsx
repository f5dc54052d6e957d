import { observer } from 'mobx-react-lite';
import type { CSSProperties } from 'react';
import { useStyleSheets } from '../../../pages/browser/canvas/style-sheets.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import './style-preview.css';

/** A text in the style. Devices also have an inverted form, for what is chosen or blinks. */
export const StylePreview = observer(function StylePreview({ style }: { style: Style }) {
    useStyleSheets([style]);
    if (style.isForDashboard)
        return (
            <div className="style-preview" data-theme="light">
                <div className={classNames('qel-widget', ...style.classNames)}>Hello!</div>
            </div>
        );
    const blinks = Boolean(style.getStyleProperty('blink'));
    return (
        <div className="style-preview">
            <span
                className={classNames(blinks && 'style-preview-blinking')}
                style={{ ...toCss(style, false), '--color': style.getColor('color'), '--ground': style.getColor('backgroundColor') } as CSSProperties}
            >
                Hello!
            </span>
            {!blinks && <span style={toCss(style, true)}>Hello!</span>}
        </div>
    );
});

const PLACES: Record<string, string> = { left: 'flex-start', top: 'flex-start', right: 'flex-end', bottom: 'flex-end' };

/** Near enough to what the device draws, whose fonts are its own. */
function toCss(style: Style, isInverted: boolean): CSSProperties {
    const [color, background] = [style.getColor('color'), style.getColor('backgroundColor')];
    const { topLeftX, topRightX, bottomRightX, bottomLeftX } = style.borderRadiusSpec;
    const px = (...sizes: number[]) => sizes.map(size => `${size}px`).join(' ');
    const sides = ({ top, right, bottom, left }: typeof style.paddingRect) => px(top, right, bottom, left);
    return {
        color: isInverted ? background : color,
        background: isInverted ? color : background,
        borderStyle: 'solid',
        borderColor: style.getColor('borderColor'),
        borderWidth: sides(style.borderSizeRect),
        borderRadius: px(topLeftX, topRightX, bottomRightX, bottomLeftX),
        padding: sides(style.paddingRect),
        justifyContent: PLACES[style.getStyleProperty('alignHorizontal')] ?? 'center',
        alignItems: PLACES[style.getStyleProperty('alignVertical')] ?? 'center',
        opacity: style.opacityProperty / 255
    };
}
