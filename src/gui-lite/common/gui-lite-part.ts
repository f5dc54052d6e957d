import '../../actions/common/actions-part.ts';
import '../../widgets/common/widgets-part.ts';
import { provideLiteBuild } from '../../build/common/lite-sections.ts';

/** Whoever opens projects loads this first: what builds lite projects comes with the first build of one. */
provideLiteBuild(async () => (await import('./build-lite.ts')).buildLiteSections);
