import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { HistoryAppStore } from '../model/history-owner.ts';
import './selection-request.css';

/** Above the list while the owner asks the user to choose items. */
export const SelectionRequest = observer(function SelectionRequest({ appStore }: { appStore: HistoryAppStore }) {
    const request = appStore.selectHistoryItemsSpecification;
    if (!request) return null;
    const count = appStore.selectedHistoryItems.size;
    return (
        <div className="selection-request">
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
                <Button size="small" title="Cancel" onClick={() => appStore.selectHistoryItems(undefined)}>
                    Cancel
                </Button>
            </Toolbar>
        </div>
    );
});
