import type { ReactNode } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { Splitter, type SplitterProps } from './splitter.tsx';

const pane = (text: string): ReactNode => <div style={{ padding: 'var(--space-3)' }}>{text}</div>;

const Area = (props: Omit<SplitterProps, 'children'> & { panes: string[] }) => (
    <div style={{ display: 'flex', height: 130, maxWidth: 700, border: '1px solid var(--border)' }}>
        <Splitter {...props}>{props.panes.map(pane)}</Splitter>
    </div>
);

addToGallery({
    title: 'Splitters',
    states: {
        'A list beside the rest': () => <Area type="horizontal" sizes="240px|100%" persistId="gallery/splitter" panes={['240 px', 'The rest']} />,
        'One above the other': () => <Area type="vertical" sizes="50%|50%" panes={['Half', 'Half']} />,
        'A collapsed pane between two others': () => <Area type="horizontal" sizes="50%|90px!|50%" panes={['Left', 'Collapsed', 'Right']} />,
        'Not resizeable': () => <Area type="horizontal" sizes="30%|70%" resizeable={false} panes={['30 %', '70 %']} />
    }
});
