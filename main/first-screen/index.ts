export { handleFirstScreenAsks } from './channels'
export { FirstScreenWindow } from './first-screen-window'
export { SiteWindows } from './site-windows'
