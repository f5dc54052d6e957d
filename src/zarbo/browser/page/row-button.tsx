/*
 * Gives the rows of lists and scripts a small button that is coloured and tinted when its action
 * is recommended.
 */
import { Button } from '../../../ui/browser/action/button.tsx';

interface RowButtonProps {
    text: string;
    title?: string;
    /** It should be done. */
    isRecommended?: boolean;
    disabled?: boolean;
    /**
     * May return a promise, which is dropped, so the callee has to handle failures itself.
     */
    onClick: () => unknown;
}

export const RowButton = ({ text, isRecommended, onClick, ...button }: RowButtonProps) => (
    <Button size="small" color={isRecommended ? 'primary' : 'secondary'} className={isRecommended ? 'button-tinted' : undefined} onClick={() => void onClick()} {...button}>
        {text}
    </Button>
);
