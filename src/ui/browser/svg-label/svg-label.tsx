import { useLayoutEffect, useEffect, useRef, useState, type CSSProperties } from 'react';

export interface SvgLabelProps {
    text: string;
    /** The anchor point, in the units of the drawing. */
    x: number;
    y: number;
    horizontalAlignment?: 'left' | 'center' | 'right' | undefined;
    verticalAlignment?: 'top' | 'center' | 'bottom' | undefined;
    border?: { size?: number; color?: string; radius?: number } | undefined;
    padding?: { left?: number; top?: number; right?: number; bottom?: number } | undefined;
    backgroundColor?: string | undefined;
    textColor?: string | undefined;
    textWeight?: string | undefined;
    rectStyle?: CSSProperties | undefined;
    rectClassName?: string | undefined;
    textClassName?: string | undefined;
}

/** How much of the size lies before the anchor. Half a unit more puts lines of one unit on whole pixels. */
const start = (anchor: number, size: number, part: number): number => Math.round(anchor - size * part) + 0.5;

const PART = { left: 0, top: 0, center: 0.5, right: 1, bottom: 1 };

/** A text on a rounded box inside a vector drawing. */
export function SvgLabel(props: SvgLabelProps) {
    const { text, x, y, horizontalAlignment = 'left', verticalAlignment = 'top', backgroundColor = '#333', textColor = 'white', textWeight = 'normal' } = props;
    const border = { size: 1, color: '#333', radius: 4, ...props.border };
    const padding = { left: 4, top: 2, right: 4, bottom: 2, ...props.padding };
    const textElement = useRef<SVGTextElement>(null);
    const [size, setSize] = useState({ width: 0, height: 0 });

    const measure = () => {
        const box = textElement.current?.getBBox();
        if (!box) return;
        const width = padding.left + box.width + padding.right;
        const height = padding.top + box.height + padding.bottom;
        if (width !== size.width || height !== size.height) setSize({ width, height });
    };
    useLayoutEffect(measure, []);
    // A late font or style changes the text's size after it was drawn.
    useEffect(() => {
        const timer = setTimeout(measure, 10);
        return () => clearTimeout(timer);
    });

    const left = start(x, size.width, PART[horizontalAlignment] ?? 0);
    const top = start(y, size.height, PART[verticalAlignment] ?? 0);
    return (
        <g>
            <rect
                x={left}
                y={top}
                width={size.width}
                height={size.height}
                rx={border.radius}
                ry={border.radius}
                fill={backgroundColor}
                stroke={border.color}
                strokeWidth={border.size}
                style={props.rectStyle}
                className={props.rectClassName}
            />
            <text
                ref={textElement}
                x={left + size.width / 2}
                y={top + size.height / 2}
                textAnchor="middle"
                dominantBaseline="central"
                fill={textColor}
                fontWeight={textWeight}
                className={props.textClassName}
            >
                {text}
            </text>
        </g>
    );
}
