// What projects consist of, for programs that open them without a window.
import '../../actions/common/actions-part.ts';
import '../../changes/common/changes-part.ts';
import '../../gui-lite/common/gui-lite-part.ts';
import '../../lvgl-widgets/common/lvgl-widgets-part.ts';
import { provideExtensionWriter } from '../../instrument/common/extension/instrument-package.ts';
import { provideLvglConverter } from '../../assets/common/fonts/lvgl/convert.ts';
import '../../widgets/common/widgets-part.ts';
import './extensions-of-projects.ts';

// There is no worker here, and nothing that would have to wait.
provideLvglConverter(async conversion => (await import('../../assets/node/fonts/convert-lvgl-font.ts')).convertHere(conversion));
provideExtensionWriter(async file => (await import('../../instrument/node/extension/build-instrument-extension.ts')).buildInstrumentExtension(file));
