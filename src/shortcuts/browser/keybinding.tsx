/*
 * Renders a keybinding as kbd labels, by splitting the formatted text at ' + ' and putting that
 * separator back between the parts.
 */
import { formatKeybinding } from '../../ui/browser/property/keybinding-property.tsx';
import './shortcuts.css';

/** A key combination, each key on a label of its own. */
export function Keybinding({ keybinding }: { keybinding: string }) {
    // An empty keybinding renders nothing, not an empty label.
    if (!keybinding) return null;
    return (
        <span className="keybinding">
            {formatKeybinding(keybinding)
                .split(' + ')
                .map((key, index) => (
                    <span key={index}>
                        {index > 0 && ' + '}
                        <kbd>{key}</kbd>
                    </span>
                ))}
        </span>
    );
}
