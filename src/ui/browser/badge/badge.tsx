import type { ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import './badge.css';

/** A short word about something, beside its name. */
export const Badge = ({ isGood, isWarning, children }: { isGood?: boolean; isWarning?: boolean; children: ReactNode }) => (
    <span className={classNames('badge', isGood && 'badge-good', isWarning && 'badge-warning')}>{children}</span>
);

interface CountBadgeProps {
    count: number;
    look?: 'good' | 'warning' | 'danger';
    /** What is counted, unless something beside it says so. */
    title?: string;
    /** Without any there is no badge. */
    hideZero?: boolean;
}

/** How many there are. */
export const CountBadge = ({ count, look, title, hideZero }: CountBadgeProps) =>
    hideZero && count === 0 ? null : (
        <span className={classNames('badge badge-count', look && `badge-${look}`)} title={title}>
            {count}
        </span>
    );

/** A red dot where the user should look. The title says why, unless something beside it does. */
export const AttentionMark = ({ title }: { title?: string }) => (
    <span className="attention-mark" title={title} {...(title ? { role: 'img', 'aria-label': title } : { 'aria-hidden': true })} />
);

/** Instruments and connections name plain colours, of which some can hardly be seen in one of the themes. */
const THEME_COLORS: Record<string, string> = { green: 'var(--success)', red: 'var(--danger)' };

/** How something is doing, such as a connection, at a glance. The label says so, unless something beside it does. */
export const StateMark = ({ color, label }: { color: string; label?: string }) => (
    <span className="state-mark" style={{ background: THEME_COLORS[color] ?? color }} {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })} />
);
