import { provideLiteModule } from '../common/module/lite-module.ts';
import '../common/run/lite-runtime.ts';
import './page-ground.tsx';

// Only those who work with lite projects load it.
provideLiteModule(async () => (await import('../../../resources/qel-gui-lite/qel-gui-lite.wasm')).default);
