export { AppWindows } from './app-windows'
export { formOf } from './forms'
export type { AppWindowsHost } from './host'
