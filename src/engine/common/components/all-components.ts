/* Loading this module gives the engine its own components. A new one is a file here and a line below. */
import './call-action.ts';
import './compare.ts';
import './constant.ts';
import './counter.ts';
import './delay.ts';
import './end.ts';
import './error.ts';
import './evaluate.ts';
import './input.ts';
import './log.ts';
import './loop.ts';
import './output.ts';
import './set-variable.ts';
import './sort-array.ts';
import './start.ts';
import './switch.ts';
import './watch.ts';
