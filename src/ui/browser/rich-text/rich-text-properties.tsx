import { PropertyEnclosure } from '../property/property-list.tsx';
import { RichTextEditor } from './rich-text-editor.tsx';
import { RichTextView } from './rich-text-view.tsx';

/** A note in a property list, to be read and copied. */
export const StaticRichTextProperty = ({ value }: { value: string }) => (
    <PropertyEnclosure>
        <td colSpan={2}>
            <RichTextView value={value} />
        </td>
    </PropertyEnclosure>
);

export interface RichTextPropertyProps {
    name?: string | undefined;
    value: string;
    onChange: (note: string) => void;
    errors?: readonly string[] | undefined;
}

/** A note in a property list, to be written. */
export const RichTextProperty = ({ name, value, onChange, errors }: RichTextPropertyProps) => (
    <PropertyEnclosure errors={errors}>
        {name && <td className="rich-text-label">{name}</td>}
        <td colSpan={name ? 1 : 2}>
            <RichTextEditor value={value} onChange={onChange} label={name} style={{ height: 200 }} />
        </td>
    </PropertyEnclosure>
);
