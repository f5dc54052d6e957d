export { version as brivonVersion } from '../../../package.json';
