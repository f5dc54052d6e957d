import type { ReactNode } from 'react';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import './start-page.css';

/** One piece of the start page. */
export const Section = ({ title, titleControls, children }: { title: string; titleControls?: ReactNode; children?: ReactNode }) => (
    <section aria-label={title} className="start-section">
        <header>
            <h2 title={title}>{title}</h2>
            {titleControls}
        </header>
        {children}
    </section>
);

/** Stands where a section is being read. */
export const SectionLoader = () => (
    <div className="start-section-loader">
        <Loader size={20} />
    </div>
);
