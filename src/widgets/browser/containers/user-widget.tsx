/*
 * Draws a widget whose content is another page: first its own styled ground, then the page that
 * getUserWidgetPage finds for this context. ShownPage leaves the page out if there is none or if
 * it would stand inside itself.
 */
import { observer } from 'mobx-react-lite';
import { StyleGround } from '../../../pages/browser/canvas/style-ground.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { UserWidgetWidget } from '../../common/containers/user-widget.ts';
import { ShownPage } from './shown-page.tsx';

const UserWidget = observer(function UserWidget({ children, ...props }: ComponentViewProps<UserWidgetWidget>) {
    const { component: widget, width, height } = props;
    return (
        <>
            <StyleGround object={widget} style={widget.style} width={width} height={height} />
            <ShownPage {...props} page={widget.getUserWidgetPage(props.flowContext)} />
            {children}
        </>
    );
});
registerView(UserWidgetWidget, UserWidget);
