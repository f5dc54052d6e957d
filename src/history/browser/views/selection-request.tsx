/*
 * Shows a bar with a message or the number of chosen items, a confirm button and Cancel, for as
 * long as the app store holds a selection request. The outer component only reads the request, so
 * the inner one, with its window key listener, mounts when a request appears and unmounts when it
 * is gone. Confirming runs the request's own handler, while Cancel and Escape both pass undefined
 * to the store.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { isWithinReach } from '../../../ui/browser/popover/modality.ts';
import type { HistoryAppStore, SelectHistoryItemsSpecification } from '../model/history-owner.ts';
import './selection-request.css';

/** Above the list while the owner asks the user to choose items. */
export const SelectionRequest = observer(function SelectionRequest({ appStore }: { appStore: HistoryAppStore }) {
    const request = appStore.selectHistoryItemsSpecification;
    return request && <Request appStore={appStore} request={request} />;
});

const Request = observer(function Request({ appStore, request }: { appStore: HistoryAppStore; request: SelectHistoryItemsSpecification }) {
    const bar = useRef<HTMLDivElement>(null);
    // The key listener below keeps this function from the render in which the effect last ran.
    // That stays correct because it uses nothing but `appStore`, the effect's dependency.
    const cancel = () => appStore.selectHistoryItems(undefined);
    useEffect(() => {
        // Wherever the focus is: the button that began this is gone. What has a use for the key itself comes first.
        const onKeyDown = (event: KeyboardEvent) => {
            if (event.key !== 'Escape' || event.defaultPrevented || !isWithinReach(bar.current!)) return;
            event.preventDefault();
            cancel();
        };
        window.addEventListener('keydown', onKeyDown);
        return () => window.removeEventListener('keydown', onKeyDown);
    }, [appStore]);
    // With 0 chosen the request's message shows, with 1 the count alone, and from 2 on the confirm
    // button too.
    const count = appStore.selectedHistoryItems.size;
    return (
        <div ref={bar} className="selection-request">
            <span role="status">
                {count > 0 ? (
                    `${count} selected`
                ) : (
                    <>
                        {request.loading && <Loader size={24} />} {request.message}
                    </>
                )}
            </span>
            <Toolbar>
                {count > 1 && (
                    <Button size="small" color={request.alertDanger ? 'danger' : 'primary'} title={request.okButtonTitle} onClick={() => request.onOk()}>
                        {request.okButtonText}
                    </Button>
                )}
                <Button size="small" title="Cancel" onClick={cancel}>
                    Cancel
                </Button>
            </Toolbar>
        </div>
    );
});
