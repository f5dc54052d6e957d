import { LabelledRow } from './property-list.tsx';

export interface StaticPropertyProps {
    name: string;
    value: string;
    /** "StaticPropertyValueWrap" lets a long value wrap inside a frame. */
    className?: string | undefined;
}

/** A value that can be read and copied. */
export function StaticProperty({ name, value, className }: StaticPropertyProps) {
    return (
        <LabelledRow name={name} className={className}>
            <div className="property-static" title={value}>
                {value}
            </div>
        </LabelledRow>
    );
}
