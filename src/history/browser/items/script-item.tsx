/*
 * Shows one script run as a history row: a small table with its name, type, parameters and result.
 * Loading the module registers the row type at its end, so the import alone makes such rows known
 * to the history. The item parses its stored message, and the observer component joins that with
 * the mirrored record of running scripts, looked up by row id, to tell a run that still goes on
 * from one that broke off.
 */
import { observer } from 'mobx-react-lite';
import { runningScriptsMirror } from '../../../instrument/common/running-scripts.ts';
import { mirror } from '../../../platform/browser/messages/main-process.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { HistoryItem } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { type ItemViewProps, ItemWithIcon } from './item-head.tsx';
import './script-item.css';

const running = mirror(runningScriptsMirror);

interface ScriptMessage {
    /** The shortcut. */
    name: string;
    type: 'SCPI' | 'Command' | 'JavaScript' | 'MicroPython';
    done: boolean;
    parameters?: unknown;
    /**
     * Counts only once `done` is set; absent or empty, it means success.
     */
    error?: string;
}

/** One run of a shortcut's script; its row is written anew as the run proceeds. */
export class ScriptHistoryItem extends HistoryItem {
    get scriptMessage(): ScriptMessage {
        // Text that isn't valid JSON throws here, and so in the rendering that reads it.
        return JSON.parse(this.message);
    }

    override getListItemElement(appStore: HistoryAppStore) {
        return <ScriptHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const ScriptHistoryItemComponent = observer(function ScriptHistoryItemComponent(props: ItemViewProps<ScriptHistoryItem>) {
    // A finished run without an error leaves `result` undefined and reads "Success"; with one, the
    // error is shown. An unfinished run has no result row while its id is among the running ones,
    // and reads "Aborted" otherwise.
    const { name, type, done, parameters, error } = props.historyItem.scriptMessage;
    // Its window was closed, or the application has ended before it.
    const result = done ? error : running[props.historyItem.id] ? undefined : 'Aborted';
    return (
        <ItemWithIcon {...props} icon="material:slideshow">
            <table className="script-item selectable">
                <tbody>
                    <tr>
                        <th scope="row">Name</th>
                        <td>{name}</td>
                    </tr>
                    <tr>
                        <th scope="row">Type</th>
                        <td>{type}</td>
                    </tr>
                    {parameters ? (
                        <tr>
                            <th scope="row">Parameters</th>
                            <td>
                                <pre>{JSON.stringify(parameters)}</pre>
                            </td>
                        </tr>
                    ) : null}
                    {(done || result) && (
                        <tr>
                            <th scope="row">Result:</th>
                            <td className={result ? 'script-item-error' : undefined}>
                                {result && <Icon icon="material:error" size={16} />}
                                {result || 'Success'}
                            </td>
                        </tr>
                    )}
                </tbody>
            </table>
        </ItemWithIcon>
    );
});

registerHistoryItem({ accepts: ['instrument/script'], create: (...row) => new ScriptHistoryItem(...row) });
