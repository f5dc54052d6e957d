export { makeDerivedClassInfo } from './class-info.ts';
