/*
 * Puts a "Notes" section into the gallery with one stored note in a read-only field and in an
 * editor, a single sentence in the bare view, and an editor that starts empty. What is typed goes
 * through React state into a hidden output element, which is where the tests read the stored text.
 * Those tests look sections up by the state names and compare the note's contents, so changes here
 * can break them.
 */
import { useState } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { PropertyList } from '../property/property-list.tsx';
import { RichTextProperty, StaticRichTextProperty } from './rich-text-properties.tsx';
import { RichTextView } from './rich-text-view.tsx';

/**
 * Held in the address itself, so that the note shows a picture without a request.
 */
const picture = 'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR4nGNgYPj/HwADAgH/p6FUpQAAAABJRU5ErkJggg==';

/**
 * The format of a line belongs to the line break that ends it: "Measure" becomes a list item
 * through the '\n' after it. Cells with the same table value form one row, here two rows of two.
 */
const note = JSON.stringify([
    { insert: 'Ripple at full load' },
    { insert: '\n', attributes: { header: 2 } },
    { insert: 'The output was ' },
    { insert: '12 mV', attributes: { bold: true } },
    { insert: ' peak to peak, see the ' },
    { insert: 'data sheet', attributes: { link: 'https://example.com/sheet' } },
    { insert: ' and ' },
    { insert: 'this', attributes: { link: 'javascript:alert(1)' } },
    { insert: '.\nWarm up' },
    { insert: '\n', attributes: { list: 'ordered' } },
    { insert: 'Measure' },
    { insert: '\n', attributes: { list: 'ordered' } },
    { insert: 'twice' },
    { insert: '\n', attributes: { list: 'bullet', indent: 1 } },
    { insert: 'As the manual says' },
    { insert: '\n', attributes: { blockquote: true } },
    { insert: 'MEAS:VOLT:AC?' },
    { insert: '\n', attributes: { 'code-block': true } },
    { insert: 'Load' },
    { insert: '\n', attributes: { table: '1' } },
    { insert: 'Ripple' },
    { insert: '\n', attributes: { table: '1' } },
    { insert: '2 A' },
    { insert: '\n', attributes: { table: '2' } },
    { insert: '12 mV' },
    { insert: '\n', attributes: { table: '2' } },
    { insert: { image: picture }, attributes: { width: '8' } },
    { insert: { formula: 'U = R I' } },
    { insert: '\n' },
    { insert: { video: 'https://example.com/video' } }
]);

/**
 * The property gives only the first value; after that the state holds the text.
 */
function Editable({ value: first }: { value: string }) {
    const [value, setValue] = useState(first);
    return (
        <>
            <PropertyList>
                <RichTextProperty name="Note" value={value} onChange={setValue} />
            </PropertyList>
            <output hidden>{value}</output>
        </>
    );
}

addToGallery({
    title: 'Notes',
    states: {
        'Read-only': () => (
            <PropertyList>
                <StaticRichTextProperty value={note} />
            </PropertyList>
        ),
        'A comment of a data log': () => <RichTextView value='[{"insert":"Recorded at 5 V"}]' />,
        'Being written': () => <Editable value={note} />,
        'New': () => <Editable value="" />
    }
});
