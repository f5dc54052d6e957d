import { observer } from 'mobx-react-lite';
import { createContext, type CSSProperties, type ReactNode, useContext } from 'react';
import { classNames } from '../class-names.ts';
import { Icon } from '../icon/icon.tsx';
import { FoldStates } from './fold-states.ts';
import './property-form.css';

export interface PropertyFormProps {
    /** Low rows and small text, for panels. */
    dense?: boolean | undefined;
    /** Pixels of the names; less where the form is narrow. */
    labelWidth?: number | undefined;
    className?: string | undefined;
    /** Property lists and sections, in any order and depth. */
    children?: ReactNode;
}

/**
 * Property lists and sections whose editors all begin at the same place. Long names are cut. It takes the width that it is
 * given; 240 pixels are enough.
 */
export const PropertyForm = ({ dense, labelWidth = 114, className, children }: PropertyFormProps) => (
    <div className={classNames('property-form', dense && 'property-form-dense', className)}>
        <div style={{ '--names': `min(${labelWidth}px, 40cqi)` } as CSSProperties}>{children}</div>
    </div>
);

const Depth = createContext(0);

const sectionFolds = new FoldStates('property-sections');

export interface PropertySectionProps {
    /** Without a title the section has no header and can't be folded. */
    title?: ReactNode;
    /** Under which it is remembered whether the section is folded. */
    id?: string | undefined;
    /** Where that is remembered; all sections share one place unless a view has its own. */
    folds?: FoldStates | undefined;
    /** Folded until the user has changed that. */
    startsFolded?: boolean | undefined;
    /** Whatever is remembered, as while something is looked for in the section. */
    isKeptOpen?: boolean | undefined;
    /** At the end of the header, such as buttons. */
    headerEnd?: ReactNode;
    className?: string | undefined;
    /** Property lists, further sections, or any other view. Not drawn while the section is folded. */
    children?: ReactNode;
}

/** Rows that belong together, under a header that folds them. */
export const PropertySection = observer(function PropertySection(props: PropertySectionProps) {
    const { title, id = typeof title === 'string' ? title : '', folds = sectionFolds, startsFolded, isKeptOpen, headerEnd, className, children } = props;
    const depth = useContext(Depth);
    const isOpen = title === undefined || isKeptOpen || !folds.isFolded(id, startsFolded);
    return (
        <section className={classNames('property-section', className)} style={{ '--depth': depth } as CSSProperties}>
            {title !== undefined && (
                <div className="property-section-header">
                    <button type="button" aria-expanded={isOpen} onClick={() => folds.toggle(id, startsFolded)}>
                        <Icon icon={isOpen ? 'material:keyboard_arrow_down' : 'material:keyboard_arrow_right'} size={16} />
                        <span>{title}</span>
                    </button>
                    {headerEnd}
                </div>
            )}
            {isOpen && (
                <div className="property-section-body">
                    <Depth value={depth + 1}>{children}</Depth>
                </div>
            )}
        </section>
    );
});
