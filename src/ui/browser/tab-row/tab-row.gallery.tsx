import { useState } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { type RowTab, TabsView } from './tabs-view.tsx';

const first = [
    { id: 'home', title: 'Home', icon: 'material:home', fixed: true },
    { id: 'history', title: 'History', icon: 'material:history' },
    { id: 'supply', title: 'Bench supply with a long name', icon: 'material:straighten', window: true },
    { id: 'page', title: 'Preview', icon: 'svg:page', preview: true },
    { id: 'project', title: 'Loading', icon: 'svg:pages', loading: true, path: true }
];

function Tabs({ count }: { count: number }) {
    const [tabs, setTabs] = useState(Array.from({ length: count }, (_, index) => ({ ...first[index % 5], id: `${index}`, fixed: index === 0 })));
    const [active, activate] = useState('2');
    const close = (tab: (typeof tabs)[number]) => {
        const others = tabs.filter(each => each !== tab);
        setTabs(others);
        if (tab.id === active) activate(others[Math.min(tabs.indexOf(tab), others.length - 1)]!.id);
    };
    const rowTabs = tabs.map(
        (tab): RowTab => ({
            id: tab.id,
            title: tab.title,
            icon: tab.icon!,
            active: tab.id === active,
            permanent: !tab.preview,
            dragDisabled: tab.fixed,
            loading: tab.loading === true,
            makeActive: () => activate(tab.id),
            ...(!tab.fixed && { close: () => close(tab) }),
            ...(tab.window && { openInWindow: () => {} }),
            ...(tab.path && { copyProjectPath: () => {} })
        })
    );
    const moveTab = (from: number, to: number) => {
        const moved = tabs.toSpliced(from, 1);
        setTabs(moved.toSpliced(to, 0, tabs[from]!));
    };
    return (
        <div style={{ display: 'flex' }}>
            <TabsView tabs={rowTabs} moveTab={moveTab} />
        </div>
    );
}

addToGallery({
    title: 'Tab rows',
    states: {
        'Active, preview, loading, not closable': () => <Tabs count={5} />,
        'More than fit': () => <Tabs count={18} />
    }
});
