export { PrintViewHost } from './print-view-host'
