import type { ReactNode } from 'react';
import { Button } from '../action/button.tsx';
import { classNames } from '../class-names.ts';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import './empty-state.css';

export interface EmptyStateProps {
    icon?: IconDescription | undefined;
    /** Given where a whole page is empty. */
    title?: string | undefined;
    /** What would be here, and how it comes here. */
    text: ReactNode;
    /** Up to two ways on. On a page the first one is the one that most want. */
    buttons?: readonly { text: string; onClick: () => void }[] | undefined;
}

/** What lists, trees and panels show while they have nothing: a sentence, or more than that. */
export type Empty = string | EmptyStateProps;

export function EmptyState({ icon, title, text, buttons }: EmptyStateProps) {
    const isPage = title !== undefined;
    return (
        <div className={classNames('empty-state', isPage && 'empty-state-page')}>
            {icon && <Icon icon={icon} size={isPage ? 72 : 24} />}
            {isPage && <h2>{title}</h2>}
            <p>{text}</p>
            {buttons && (
                <div className="empty-state-buttons">
                    {buttons.map(({ text, onClick }, index) => (
                        <Button key={text} color={isPage && index === 0 ? 'primary' : undefined} size={isPage ? 'large' : 'small'} onClick={onClick}>
                            {text}
                        </Button>
                    ))}
                </div>
            )}
        </div>
    );
}

export const showEmpty = (empty: Empty | undefined): ReactNode => empty && <EmptyState {...(typeof empty === 'string' ? { text: empty } : empty)} />;

/** For a list in which a search finds nothing: the text may still stand there from another time. */
export const nothingCalled = (searchText: string, showAll: () => void): EmptyStateProps => ({
    text: `Nothing here is called "${searchText.trim()}".`,
    buttons: [{ text: 'Show all', onClick: showAll }]
});
