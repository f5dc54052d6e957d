import type { MouseEvent } from 'react';
import { Button } from '../action/button.tsx';

/** Opens something over the page (a dialog, a menu, a toast). The pictures of the gallery show what it opened. */
export const Opener = ({ text, onClick }: { text: string; onClick: (event: MouseEvent) => void }) => (
    <span data-opens={text}>
        <Button onClick={onClick}>{text}</Button>
    </span>
);
